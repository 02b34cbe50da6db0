import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";
import { close, listen } from "../../desktop/listening";
import { FIRST_WALLET } from "../chain/wallets";
import { startNetwork, type Network, type NetworkOptions } from "../network";
import type { ProxyServer } from "./server";
import { Visitor } from "./visitor";

const COIN = 100_000_000;
const open = async (options?: NetworkOptions): Promise<Network> => {
  const network = await startNetwork(options);
  onTestFinished(() => network.close());
  return network;
};
/** Somebody who may administer it. */
const administratorOf = (proxy: ProxyServer) => {
  const ann = new Visitor(proxy, "Ann");
  proxy.memory.change({ admins: [ann.address] });
  return ann;
};
const manage = async (person: Visitor, action: string, data: object = {}) => {
  const { status, body } = await person.prove("manage", { action, data });
  return status === 200 ? (body as { readonly data: unknown }).data : body;
};
const infoOf = async (person: Visitor) =>
  ((await person.ask("info")).body as { data: { info: Record<string, unknown> } }).data.info;

test("only administrators give commands; what they change is there after a restart, and of secrets nothing is kept", async () => {
  const memory = mkdtempSync(join(tmpdir(), "corvella-"));
  onTestFinished(() => rmSync(memory, { recursive: true }));
  const first = await open({ memory });
  const ann = administratorOf(first.proxy);
  const ben = new Visitor(first.proxy, "Ben");
  const refused = { status: 403, body: { error: "noadmin" } };
  for (const path of ["manage", "heapdump", "nodes/addfromtemp", "notifications/stats"]) {
    expect(await ben.prove(path, { action: "get.settings", data: {} })).toEqual(refused);
    expect(await ben.ask(path)).toEqual(refused);
  }

  const secret = "never to be read again";
  const ssl = { cert: secret, key: secret, passphrase: secret, name: "cert.pem" };
  const settings = { domain: "one.example", torenabled3: "auto", customObfs4: ["obfs4 a"], ssl };
  const firebase = { id: "some.app", key: secret };
  expect(await manage(ann, "set.server.settings", { settings: { ...settings, firebase } })).toEqual({});
  await manage(ann, "set.translateapi.settings", { api: "quickwords", key: secret });
  await manage(ann, "bots.addlist", { addresses: ["a", "b", "a"] });
  await manage(ann, "bots.remove", { address: "a" });
  await manage(ann, "set.admins.add", { address: ben.address });
  await first.close();

  const { proxy } = await open({ memory });
  const carl = new Visitor(proxy, "Ben");
  expect(await manage(carl, "get.settings")).toMatchObject({
    server: { enabled: true, domain: "one.example" },
    tor: { enabled3: "auto", customObfs4: ["obfs4 a"] },
    firebase: { id: "some.app" },
  });
  expect(await manage(carl, "bots.get")).toEqual({ bots: ["b"] });
  expect(await infoOf(carl)).toMatchObject({
    admins: [ann.address, ben.address],
    tor: { enabled3: "auto" },
    translateapi: { meta: { api: "quickwords" } },
  });
  expect(readFileSync(join(memory, "proxies/1.json"), "utf8")).not.toContain(secret);
});

test("new ports are open before the answer has left, and everybody hears of them; the old ones close", async () => {
  const { proxy, unlisted, address } = await open({ unlisted: true });
  if (!unlisted) throw new Error("It was wanted");
  const ann = administratorOf(proxy);
  const ear = await ann.listen();
  await ear.next();
  const { port: old } = proxy;
  const taken = { ports: { https: String(unlisted.port) } };
  expect(await manage(ann, "set.server.settings", { settings: taken })).toEqual({
    error: expect.stringContaining("EADDRINUSE"),
  });
  expect(proxy.port).toBe(old);

  // The test has to name free ports
  const [first, https, wss] = [await freePort(), await freePort(), await freePort()];
  await manage(ann, "set.server.settings", { settings: { ports: { https: first } } });
  const ports = { https: first, wss: old };
  expect(await ear.next()).toEqual({ type: "proxy-settings-changed", data: { ports, enabled: true } });
  proxy.faults.next("set.server.settings", { lose: true, accept: true });
  await expect(
    manage(ann, "set.server.settings", { settings: { ports: { https, wss: String(wss) } } }),
  ).rejects.toThrow("fetch failed");
  expect(proxy.record()).toMatchObject({ port: https, wss });
  expect(await ann.ask("ping")).toMatchObject({ status: 200 });
  expect(await ear.next()).toEqual({ type: "proxy-settings-changed", data: { ports: { https, wss }, enabled: true } });
  await ear.closed;
  await expect(fetch(`http://localhost:${old}/ping`)).rejects.toThrow("fetch failed");
  expect(await (await fetch(`${address}config.js`)).text()).toContain(`"port":${https},"wss":${wss}`);

  await manage(ann, "set.server.settings", { settings: { enabled: false } });
  await expect.poll(() => ann.ask("ping").catch(String)).toContain("fetch failed");
  await proxy.listen();
  expect(await ann.ask("ping")).toMatchObject({ status: 200 });
});

test("its own node is installed, breaks off, learns the chain, and keeps real coins", async () => {
  const { proxy, world } = await open();
  const ann = administratorOf(proxy);
  const node = async () => (await infoOf(ann))["nodeControl"] as { readonly state: object };
  const broken = manage(ann, "node.install");
  await expect.poll(node).toMatchObject({ hasbin: false, hold: "install" });
  expect(await manage(ann, "node.breakInstall")).toEqual({});
  expect(await broken).toEqual({ error: "broken" });
  const installed = manage(ann, "node.install");
  await expect.poll(node).toMatchObject({ hold: "install" });
  proxy.ownNode.hurry();
  expect(await installed).toEqual({});
  await manage(ann, "set.node.enabled", { enabled: true });
  expect(await node()).toMatchObject({ hasbin: true, state: { hasUpdate: true, status: "synchronization" } });
  proxy.ownNode.hurry();
  expect((await node()).state).toMatchObject({ status: "running", wallet: { balance: "0.00000000" } });

  expect(await manage(ann, "set.node.importWallet")).toEqual({ error: { cancel: true } });
  const address = String(await manage(ann, "set.node.wallet.getnewaddress"));
  world.chain.give(address, 5 * COIN);
  expect((await node()).state).toMatchObject({ wallet: { unconfirmed_balance: 5 } });
  world.chain.mine();
  const send = (amount: number, to = ann.address) =>
    manage(ann, "set.node.wallet.sendtoaddress", { address: to, amount });
  expect(await send(6)).toMatchObject({ error: { code: -6 } });
  expect(await send(1, "nobody")).toMatchObject({ error: { code: -5 } });
  expect(await send(2)).toMatch(/^\w{64}$/);
  world.chain.mine();
  expect(world.chain.unspent([ann.address])).toMatchObject([{ amount: 2 }]);

  expect(await manage(ann, "set.node.dumpWallet")).toEqual({ filename: expect.stringContaining(".dat") });
  const removed = manage(ann, "node.delete", { all: true });
  await expect.poll(node).toMatchObject({ hold: "remove" });
  proxy.ownNode.hurry();
  await removed;
  const again = manage(ann, "node.install");
  await expect.poll(node).toMatchObject({ hold: "install" });
  proxy.ownNode.hurry();
  await again;
  await manage(ann, "set.node.enabled", { enabled: true });
  expect((await node()).state).toMatchObject({ wallet: { balance: "0.00000000" } });
  await manage(ann, "set.node.importWallet");
  expect((await node()).state).toMatchObject({ wallet: { balance: "3.00000000" } });
});

test("newcomers are paid once, whichever proxy they ask and whatever is pressed there", async () => {
  const { proxies, world } = await open({ proxies: 2 });
  const [first, second] = proxies.map(administratorOf);
  if (!first || !second) throw new Error("Two were wanted");
  const getCoins = async (ann: Visitor) => {
    const { id, result } = ((await ann.prove("captcha", { captcha: null })).body as { data: Record<string, string> })
      .data;
    await ann.prove("makecaptcha", { captcha: id, text: result, angles: null });
    return (await ann.prove("free/balance", { address: ann.address, captcha: id, key: "registration" })).status;
  };
  const wallet = async () => ((await infoOf(first))["wallet"] as { addresses: object }).addresses;
  const key = "registration";
  await manage(first, "set.wallet.removeKey", { key });
  expect(await wallet()).toMatchObject({ [key]: { ready: false } });
  expect(await getCoins(first)).toBe(403);
  expect(await manage(first, "set.wallet.setkey", { key, privatekey: "no key" })).toMatchObject({
    error: { code: -5 },
  });
  await manage(first, "set.wallet.setkey", { key, privatekey: FIRST_WALLET.key });
  await manage(first, "set.wallet.apply", { key });
  expect(await wallet()).toMatchObject({ [key]: { ready: true, unspents: 200, queue: 0 } });

  expect(await getCoins(first)).toBe(200);
  expect(await wallet()).toMatchObject({ [key]: { unspents: 199, queue: 1 } });
  await first.prove("wallet/clearexecuting");
  expect([await getCoins(first), await getCoins(second)]).toEqual([403, 403]);
  world.chain.mine();
  expect(await wallet()).toMatchObject({ [key]: { balance: "1999.00000000", queue: 0 } });
});

test("a day of statistics, a fork, and candidates that can be admitted", async () => {
  const { proxy, nodes } = await open({ nodes: ["well", "well", "forked", "dead"] });
  const ann = administratorOf(proxy);
  const { stats } = ((await ann.ask("stats")).body as { data: { stats: { time: string; info: never }[] } }).data;
  const rates = stats.map(({ info }) => (info as { server: { middle: { rate: number } } }).server.middle.rate);
  expect(stats.length).toBeGreaterThan(900);
  expect(Date.parse(`${stats[0]?.time.replace(" ", "T")}Z`)).toBeCloseTo(Date.now() - 86_400_000, -5);
  expect(Math.max(...rates)).toBeGreaterThan(2 * Math.min(...rates));

  const { chain } = (
    (await ann.ask("nodes/chain")).body as { data: { chain: { chains: object; commonchain: object[] } } }
  ).data;
  const tips = Object.values(chain.chains).map((links: readonly object[]) => JSON.stringify(links.at(-1)));
  expect([tips.length, new Set(tips).size]).toEqual([3, 2]);

  const manager = async () => (await infoOf(ann))["nodeManager"] as { nodes: object; tmp: object };
  const [key = ""] = Object.keys((await manager()).tmp);
  await ann.prove("nodes/addfromtemp", { keynode: key });
  expect(Object.keys((await manager()).nodes)).toEqual([...nodes.map((node) => node.key), key]);
  expect(await ann.ask("nodes/select", { fixed: key })).toMatchObject({ body: { data: { node: { key } } } });
});

test("on somebody's own computer everybody who is signed in administers it, by a line that no page gets", async () => {
  const { ownProxy, address } = await open({ ownProxy: true });
  if (!ownProxy) throw new Error("It was wanted");
  const place = new URL("/own-proxy", address).href.replace("http", "ws");
  const page = new WebSocket(place, { origin: "https://evil.example" });
  await new Promise((resolve) => page.once("error", resolve));
  const line = new WebSocket(place);
  await new Promise((resolve) => line.once("open", resolve));
  const heard: (readonly [channel: string, message: { readonly id?: string }])[] = [];
  line.on("message", (text: Buffer) => heard.push(JSON.parse(text.toString()) as never));
  const ask = async (question: object) => {
    const id = String(Math.random());
    line.send(JSON.stringify({ ...question, id }));
    await expect.poll(() => heard.find(([, message]) => message.id === id)).toBeDefined();
    return heard.find(([, message]) => message.id === id)?.[1];
  };
  expect(await ask({ action: "get.settings", data: {} })).toMatchObject({ data: { server: { enabled: false } } });
  expect(await ask({ action: "bots.get", data: {} })).toMatchObject({ error: "noadmin" });
  const signature = new Visitor(ownProxy, "Ann").sign();
  const settings = { torenabled3: "always" };
  const command = { path: "/manage", data: { action: "set.server.settings", data: { settings }, signature } };
  expect(await ask(command)).toMatchObject({ data: {} });
  await expect.poll(() => JSON.stringify(heard)).toMatch(/"proxy-message-tick",{"data":{"settings":.*"always"/);
  expect(await ask({ path: "/rpc/*", data: { method: "getnodeinfo", parameters: [] } })).toMatchObject({
    data: { chain: "main" },
  });
  ownProxy.faults.next("bots.get", { refuse: "later" });
  expect(await ask({ action: "bots.get", data: { signature } })).toMatchObject({ error: "later" });
});

async function freePort(): Promise<number> {
  const server = createServer();
  const port = await listen(server, 0);
  await close(server);
  return port;
}
