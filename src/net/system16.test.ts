import { expect, test, vi } from "vitest";
import { joinedChannels } from "../../desktop/testing";
import type { Proxy16 } from "./proxy";
import { createSystem16 } from "./system16";

const stranger = { signedIn: () => false, signature: vi.fn() };
const signature = { nonce: "n", signature: "s" } as never;
const member = { signedIn: () => true, signature: async () => signature };

test("the desktop's own proxy is asked by channels: answers find their questions, and its words about itself arrive", async () => {
  const { page, process } = joinedChannels();
  const asked = new Map<unknown, { readonly id: string; readonly data?: object }>();
  process.listen("proxy-message", (message) => {
    const question = message as { readonly id: string; readonly path?: string; readonly action?: string };
    asked.set(question.path ?? question.action, question);
  });
  const bridge = createSystem16(undefined, page, member);
  bridge.listen();

  const calls = [bridge.rpc("getnodeinfo", [1], {}), bridge.fetch("info", {}), bridge.request("get.settings", {})];
  await vi.waitFor(() => expect(asked.size).toBe(3), 30_000);
  // Signatures wait for the node's time, which only this answer tells
  expect(asked.get("/rpc/*")?.data).toEqual({ method: "getnodeinfo", parameters: [1], options: {} });
  expect([asked.get("/info")?.data, asked.get("get.settings")?.data]).toEqual([{ signature }, { signature }]);
  process.send("proxy-message", { id: "of another bridge", data: 0 });
  process.send("proxy-message", { id: asked.get("get.settings")?.id, data: 3, error: { code: 401 } });
  process.send("proxy-message", { id: asked.get("/info")?.id, data: 2 });
  process.send("proxy-message", { id: asked.get("/rpc/*")?.id, data: 1 });
  expect(await Promise.all(calls.slice(0, 2))).toEqual([1, 2]);
  await expect(calls[2]).rejects.toMatchObject({ code: 401 });

  const ticks = vi.fn();
  bridge.clbks.tick.set("test", ticks);
  process.send("proxy-message-tick", { settings: { on: true }, state: 1 });
  process.send("proxy-message-tick", { data: { settings: { on: true }, state: 2 } });
  process.send("proxy-message-tick", { settings: { on: false }, state: 2 });
  await vi.waitFor(() => expect(ticks).toHaveBeenCalledTimes(3), 30_000);
  expect(ticks.mock.calls).toEqual([
    [{ on: true }, 1, true],
    [{ on: true }, 2, false],
    [{ on: false }, 2, true],
  ]);

  const heard = vi.fn();
  bridge.wssdummy.listen(heard);
  bridge.wssdummy.send('{"action":"subscribe"}');
  await vi.waitFor(
    () => expect(asked.get(undefined)).toMatchObject({ wss: true, data: '{"action":"subscribe"}' }),
    30_000,
  );
  process.send("wssdummy", "a block");
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith("a block"), 30_000);
  bridge.stop();
});

test("what a silent process is asked fails after its time", async () => {
  // Else it would come when the clock has run
  await import("./desktop-bridge");
  vi.useFakeTimers();
  const bridge = createSystem16(undefined, joinedChannels().page, stranger);
  const times = [];
  const start = Date.now();
  for (const method of ["getnodeinfo", "sendrawtransactionwithmessage"])
    times.push(bridge.rpc(method, [], {}).catch(({ code }: { code: number }) => [code, Date.now() - start]));
  await vi.advanceTimersByTimeAsync(200_000);
  vi.useRealTimers();
  expect(await Promise.all(times)).toEqual([
    [2000, 30_000],
    [2000, 120_000],
  ]);
});

test("other proxies are administered by their signed path, and have no channels", async () => {
  const fetchauth = vi.fn(async () => ({ done: true }));
  const bridge = createSystem16({ fetchauth } as unknown as Proxy16, undefined, member);
  expect(await bridge.request("node.update", { all: "all" })).toEqual({ done: true });
  expect(fetchauth).toHaveBeenCalledWith(
    "manage",
    { action: "node.update", data: { all: "all" } },
    { timeout: 1_800_000 },
  );
  await expect(bridge.rpc("getnodeinfo", [], {})).rejects.toThrow(Error);
});
