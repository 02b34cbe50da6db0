import { expect, onTestFinished, test } from "vitest";
import { WebSocket } from "ws";
import { needNodes } from "../nodes/testing";
import { NetworkNode } from "./node";
import { Nodes } from "./nodes";
import { startSmallWorld } from "./small-world";

test("an open node answers whoever knows its address, and tells of blocks", async (context) => {
  needNodes(context);
  const world = startSmallWorld({ clock: () => 1_767_000_000 });
  const nodes = [0, 1].map((place) => new NetworkNode(place, 50_000));
  await Promise.all(nodes.map((node) => node.open(world, new Nodes(nodes))));
  onTestFinished(async () => {
    await Promise.all(nodes.map((node) => node.close()));
  });
  const [first, second] = nodes as [NetworkNode, NetworkNode];
  const ask = async (path: string, method: string, params: readonly unknown[] = []) => {
    const body = JSON.stringify({ jsonrpc: "2.0", method, params, id: 7 });
    const answer = await fetch(`http://${first.host}:38081/${path}/`, { method: "POST", body });
    return { status: answer.status, ...((await answer.json()) as object) };
  };
  expect(await ask("public", "getnodeinfo")).toMatchObject({
    status: 200,
    id: 7,
    result: { lastblock: { height: 3_900_000 } },
  });
  expect(await ask("public", "getpeerinfo")).toMatchObject({ result: nodes.map(({ key }) => ({ addr: key })) });
  expect(await ask("public", "sendrawtransaction", ["00"])).toMatchObject({ status: 500, error: { code: -32_601 } });

  first.faults?.next("getnodeinfo", { refuse: -28 });
  expect(await ask("public", "getnodeinfo")).toMatchObject({ error: { code: -28 } });

  const ear = new WebSocket(`ws://${second.host}:8087/ws`);
  const news = new Promise((resolve) => ear.once("message", (data: Buffer) => resolve(JSON.parse(data.toString()))));
  await new Promise((resolve) => ear.once("open", resolve));
  ear.send(JSON.stringify({ addr: "somebody", nonce: "0", signature: "0", pubkey: "0" }));
  const mining = setInterval(() => world.chain.mine(), 50);
  expect(await news).toMatchObject({ msg: "new block", blockhash: expect.any(String), time: 1_767_000_000 });
  clearInterval(mining);
});
