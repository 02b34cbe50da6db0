import { appendFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, expect, test } from "vitest";
import type { Hosts } from "./hosts";
import type { FeedRecord, UnspentRecord } from "../src/net/wire/records";
import { startNetwork, type Network, type NetworkOptions } from "./network";
import { SEEDS, type Character } from "./nodes/cast";
import { needNodes } from "./nodes/testing";
import type { NetworkNode } from "./proxy/node";
import { Visitor } from "./proxy/visitor";

const opened: Network[] = [];
const open = async (options?: NetworkOptions) => {
  const network = await startNetwork(options);
  opened.push(network);
  return network;
};
afterEach(async () => {
  for (const network of opened.splice(0)) await network.close();
});

const PNG = Buffer.from("\x89PNG...", "latin1");
type Answer = Partial<Record<string, string>> & { readonly data?: Partial<Record<string, string>> };
const post = async (url: string, body: FormData | URLSearchParams, authorization = "") =>
  (await fetch(url, { method: "POST", body, headers: { authorization } })).json().catch(() => ({})) as Promise<Answer>;

/** Each host takes pictures in its own way. All answer the picture's address, or nothing. */
const uploads = [
  async ({ pictures: { configuration } }: Hosts, picture: Buffer, key?: string) => {
    const { upload = "", pictures, key: right = "" } = configuration.pictureHosts?.own ?? {};
    const form = { file: picture.toString("base64"), api_key: key ?? right };
    const { data } = await post(upload, new URLSearchParams(form));
    return data?.["ident"] && pictures + data["ident"];
  },
  async ({ gallery: { configuration } }: Hosts, picture: Buffer, key?: string) => {
    const { api, clientId } = configuration.pictureHosts?.other ?? {};
    const form = new URLSearchParams({ image: picture.toString("base64") });
    return (await post(`${api}image`, form, `Client-ID ${key ?? clientId}`)).data?.["link"];
  },
  async ({ video: { host, configuration } }: Hosts, picture: Buffer, password?: string) => {
    const api = `http://${host}/api/v1/`;
    const client = (await (await fetch(`${api}oauth-clients/local`)).json()) as Record<string, string>;
    const account = { ...configuration.peertubeCreds, ...(password && { password }) };
    const proof = new URLSearchParams({ grant_type: "password", ...account, ...client });
    const form = new FormData();
    form.set("imagefile", new Blob([Uint8Array.from(picture)], { type: "image/png" }));
    const { access_token: token } = await post(`${api}users/token`, proof);
    return (await post(`${api}images/upload`, form, `Bearer ${token}`))["url"];
  },
] as const;

test("several proxies with several nodes share one chain; a dead proxy comes back at its address", async () => {
  const { proxies, nodes, world, payments } = await open({ proxies: 2, nodes: 3 });
  const [first, second] = proxies.map((proxy) => new Visitor(proxy, "Ann"));
  if (!first || !second) throw new Error("Two were wanted");
  expect(nodes).toHaveLength(3);
  world.chain.give(first.address, 100);
  world.chain.mine();
  const coins = ["txunspent", [first.address], 1, 9_999_999] as const;
  const { body } = await first.call(...coins);
  expect(body).toMatchObject({ data: [{ amount: 0.000001 }] });
  expect(await second.call(...coins)).toMatchObject({ body });
  expect(payments.get(first.address)).toBe(1);

  await proxies[0]?.close();
  await expect(first.ask("ping")).rejects.toThrow("fetch failed");
  await proxies[0]?.listen();
  expect(await first.ask("ping")).toMatchObject({ status: 200 });
});

test("an address that is none ends its own connection only", async () => {
  const { address } = await open();
  await expect(fetch(`${address}%`)).rejects.toThrow("fetch failed");
  expect((await fetch(`${address}config.js`)).status).toBe(200);
});

test("open nodes stand in the configuration, pages reach them through the relay, and some tell of a world of their own", async (context) => {
  needNodes(context);
  const { address, nodes, hosts, world } = await open({ openNodes: true });
  const configuration = await (await fetch(`${address}config.js`)).text();
  expect(configuration).toContain(`"localNodeCorsRelay":"${hosts.relay.address}"`);
  expect(configuration.split(/"host":"127\./)).toHaveLength(SEEDS.length + 1);
  const ask = async (
    node: Pick<NetworkNode, "host" | "port"> | undefined,
    method: string,
    params: readonly unknown[] = [],
  ) => {
    const headers = { "x-node-host": String(node?.host), "x-node-port": String(node?.port) };
    const body = JSON.stringify({ method, params });
    const answer = await fetch(`${hosts.relay.address}/public/${method}`, { method: "POST", headers, body });
    return answer.ok ? ((await answer.json()) as { readonly result: unknown }).result : answer.status;
  };
  const rich = world.people[0]?.address;
  const told = async (character: Character) => {
    const node = nodes.find((one) => one.character === character);
    if (!node) throw new Error(`Nobody is ${character}`);
    const feed = (await ask(node, "gethistoricalstrip", [0, "", 1, "", [], [], [], [], []])) as FeedRecord;
    const coins = (await ask(node, "txunspent", [[rich], 1, 9_999_999])) as readonly UnspentRecord[];
    const blocks = (await ask(node, "getlastblocks", [3])) as readonly { readonly height: number }[];
    return {
      post: feed.contents[0]?.txid,
      coin: coins[0]?.txid,
      ahead: (blocks[2]?.height ?? 0) + 2 - world.chain.height,
    };
  };
  const truth = await told("well");
  expect(truth).toMatchObject({ ahead: 0, post: expect.stringMatching(/^\w{64}$/), coin: expect.any(String) });
  for (const [character, ahead, hasOwnCoins] of [
    ["lagging", -300, false],
    ["lying", 5000, true],
    ["forked", 0, true],
  ] as const) {
    const other = await told(character);
    expect(other.post).not.toBe(truth.post);
    expect([other.ahead, other.coin !== truth.coin]).toEqual([ahead, hasOwnCoins]);
  }
  expect(await ask(nodes[SEEDS.indexOf("dead")], "getnodeinfo")).toBe(502);
  // Nobody reaches other machines through the relay
  expect(await ask({ host: "192.168.0.1", port: 38_081 }, "getnodeinfo")).toBe(404);
});

test("what people did is there again after a restart", async () => {
  const memory = mkdtempSync(join(tmpdir(), "corvella-"));
  try {
    let now = 1_767_000_000;
    const options = { memory, clock: () => now };
    const before = await open(options);
    const ann = new Visitor(before.proxy, "Ann");
    before.world.chain.give(ann.address, 700);
    now += 60;
    before.world.chain.mine(3);
    const shown = [];
    for (const upload of uploads) shown.push(await upload(before.hosts, PNG));
    const coins = before.world.chain.unspent([ann.address]);
    const { height } = before.world.chain;
    await before.close();

    appendFileSync(join(memory, "world.jsonl"), '\n[1767000061,"gi');
    now += 86_400;
    const { world, hosts } = await open(options);
    expect(world.chain.height).toBe(height);
    expect(coins).toHaveLength(1);
    expect(world.chain.unspent([ann.address])).toEqual(coins);
    expect(world.clock()).toBe(now);
    for (const [place, host] of [hosts.pictures, hosts.gallery, hosts.video].entries()) {
      const { pathname } = new URL(shown[place] ?? "");
      const picture = await fetch(`http://localhost:${host.port}${pathname}`);
      expect(picture.headers.get("content-type")).toBe("image/png");
      expect(await picture.text()).toBe(PNG.toString());
    }
    world.chain.mine();
    expect((await open(options)).world.chain.height).toBe(height + 1);
  } finally {
    rmSync(memory, { recursive: true });
  }
});

test("what is no picture is not taken, nor anything without the right key; nothing else is given out", async () => {
  const { hosts } = await open();
  for (const upload of uploads) {
    expect(await upload(hosts, Buffer.from("<script>"))).toBeUndefined();
    expect(await upload(hosts, PNG, "wrong")).toBeUndefined();
  }
  const { address } = hosts.pictures;
  expect((await fetch(`${address}cat.svg`)).headers.get("content-type")).toBe("image/svg+xml");
  expect((await fetch(`${address}..%2Fnetwork.ts`)).status).toBe(404);
});
