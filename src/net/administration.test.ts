import { expect, test } from "vitest";
import { startNetwork } from "../../localnet/network";
import type { Fault } from "../../localnet/proxy/faults";
import { Visitor } from "../../localnet/proxy/visitor";
import { CodedError, codeOf } from "../base/coded-error";
import { Administration, Refused } from "./administration";
import { NetworkFailure } from "./failures";
import { createSystem16 } from "./system16";
import { makeHost, startApi } from "./testing";

const SECRET = "5ecret";
const network = await startNetwork({ nodes: 1 });
const { proxy } = network;
const ann = new Visitor(proxy, "Ann");
const signer = { signedIn: () => true, signature: (context: string) => ann.sign(context ? { context } : {}) };

async function administer(): Promise<Administration> {
  proxy.memory.change({ admins: [ann.address] });
  const host = makeHost({
    proxies: [proxy.record()],
    signer,
    system16: (one) => createSystem16(one, undefined, signer),
  });
  const server = (await startApi(host)).get.current();
  if (!server) throw new Error("There is one");
  return new Administration(server);
}

const admins = () => proxy.memory.now.admins;
const add = (server: Administration) => server.command("set.admins.add", { address: "ben" });

test("what somebody commands is done, and what the server says of itself can be read", async () => {
  const server = await administer();
  await add(server);
  expect(await server.report()).toMatchObject({ admins: [ann.address, "ben"], https: { isListening: true } });
  expect(server.isAdministrator(ann.address, await server.report())).toBe(true);
  expect(server.isAdministrator("", await server.report())).toBe(false);
  expect(await server.settings()).toMatchObject({ isOn: true, https: proxy.port, wss: proxy.port, tor: "neveruse" });
  expect(await server.recall()).toBe(true);
  expect(server.history.length).toBeGreaterThan(900);
  expect(await server.forks()).toMatchObject({ commonHeight: network.world.chain.height });
  expect(await server.pushFigures()).toContainEqual({ name: "devices registered", value: "0" });
});

test.each<[string, Fault, object]>([
  ["a word", { refuse: "<b>Not now</b>\n" }, { code: "<b>Not now</b>\n", words: "<b>Not now</b>" }],
  ["a node's code", { refuse: -5 }, { code: -5, words: "Refused with -5" }],
  ["whoever isn't believed", { refuse: 401 }, { code: 401 }],
  ["a closed dialog", { refuse: "cancel" }, { code: "cancel" }],
])("a no is a no: %s", async (_, fault, refused) => {
  const server = await administer();
  proxy.faults.next("set.admins.add", fault);
  const error = await add(server).catch((thrown: unknown) => thrown);
  expect(error).toBeInstanceOf(Refused);
  expect(error).toMatchObject(refused);
  expect(admins()).toEqual([ann.address]);
});

test.each<[string, Fault]>([
  ["lost", { lose: true }],
  ["a page", { garbage: true }],
  ["an empty error", { status: 502 }],
  ["the proxy's node was silent", { refuse: 408 }],
])("what nobody can read is neither a yes nor a no, and nothing is sent twice: %s", async (_, fault) => {
  const server = await administer();
  proxy.faults.next("set.admins.add", { ...fault, accept: true });
  const error = await add(server).catch((thrown: unknown) => thrown);
  expect(error).not.toBeInstanceOf(Refused);
  expect(error instanceof NetworkFailure || error instanceof CodedError).toBe(true);
  expect(admins()).toEqual([ann.address, "ben"]);
  proxy.faults.next("info", fault);
  expect(await server.report().catch((thrown: unknown) => thrown)).not.toBeInstanceOf(Refused);
});

test("a server that says nothing of itself, or no address, has failed", async () => {
  const server = await administer();
  proxy.faults.next(["info", "get.settings"], { data: {} }, 2);
  expect(await server.report().catch(codeOf)).toBe("network");
  expect(await server.settings().catch(codeOf)).toBe("network");
  for (const data of ["1".repeat(34), { address: ann.address }, `${ann.address}\n`]) {
    proxy.faults.next("set.node.wallet.getnewaddress", { data });
    expect(await server.depositAddress().catch(codeOf)).toBe("address");
  }
  proxy.faults.next("set.node.wallet.getnewaddress", { data: ann.address });
  expect(await server.depositAddress()).toBe(ann.address);
});

test("a secret that the server repeats in its error ends there", async () => {
  const server = await administer();
  const commands = [
    () => server.command("set.wallet.setkey", { key: "registration", privatekey: SECRET }),
    () => {
      proxy.faults.next("set.translateapi.settings", { refuse: `Wrong key ${SECRET}` });
      return server.command("set.translateapi.settings", { api: "a", key: SECRET });
    },
  ];
  for (const command of commands) {
    const error = (await command().catch((thrown: unknown) => thrown)) as Error;
    expect(error).toBeInstanceOf(Refused);
    const all = Object.getOwnPropertyNames(error).map((name) => String(Reflect.get(error, name)));
    expect([error.cause, all.join()]).toEqual([undefined, expect.not.stringContaining(SECRET)]);
  }
});
