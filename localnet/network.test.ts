import { appendFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, expect, test } from "vitest";
import { startNetwork, type Network, type NetworkOptions } from "./network";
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

test("what people did is there again after a restart", async () => {
  const memory = mkdtempSync(join(tmpdir(), "corvella-"));
  try {
    let now = 1_767_000_000;
    const options = { memory, clock: () => now };
    const picture = Buffer.from("\x89PNG...", "latin1");
    const before = await open(options);
    const ann = new Visitor(before.proxy, "Ann");
    before.world.chain.give(ann.address, 700);
    now += 60;
    before.world.chain.mine(3);
    const form = new URLSearchParams({ image: picture.toString("base64") });
    const upload = await fetch(before.pictures.uploads, { method: "POST", body: form });
    const { data } = (await upload.json()) as { data: { ident: string; link: string } };
    expect(await (await fetch(data.link)).text()).toBe(picture.toString());
    const coins = before.world.chain.unspent([ann.address]);
    const { height } = before.world.chain;
    await before.close();

    appendFileSync(join(memory, "world.jsonl"), '\n[1767000061,"gi');
    now += 86_400;
    const { world, pictures } = await open(options);
    expect(world.chain.height).toBe(height);
    expect(coins).toHaveLength(1);
    expect(world.chain.unspent([ann.address])).toEqual(coins);
    expect(world.clock()).toBe(now);
    expect((await fetch(pictures.address + data.ident)).headers.get("content-type")).toBe("image/png");
    world.chain.mine();
    expect((await open(options)).world.chain.height).toBe(height + 1);
  } finally {
    rmSync(memory, { recursive: true });
  }
});

test("what is no picture is not taken, and nothing else is given out", async () => {
  const { pictures } = await open();
  const file = Buffer.from("<script>").toString("base64");
  const upload = await fetch(pictures.uploads, { method: "POST", body: new URLSearchParams({ file, api_key: "any" }) });
  expect(await upload.json()).toEqual({ success: false });
  expect((await fetch(`${pictures.address}cat.svg`)).headers.get("content-type")).toBe("image/svg+xml");
  expect((await fetch(`${pictures.address}..%2Fnetwork.ts`)).status).toBe(404);
});
