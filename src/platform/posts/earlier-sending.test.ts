// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { Scope } from "../../base/scope";
import type { Outcome } from "../../queue/orders";
import { EarlierSending } from "./earlier-sending";

test("what may still be going out holds its writer until it is out", async () => {
  let tell: (outcome: Outcome | undefined) => void = () => {};
  const orders = {
    follow: (_id: string, listener: typeof tell) => {
      tell = listener;
      tell({ status: "unclear", actionId: "1" });
      return Promise.resolve();
    },
  };
  const writer = { order: () => "first-1", isSending: () => false, gone: vi.fn(), changed: () => {} };
  const earlier = new EarlierSending({ orders }, writer, new Scope());
  await earlier.look();
  expect(earlier.isHeld).toBe(true);
  tell({ status: "sent", txid: "1", actionId: "1" });
  expect([earlier.isHeld, writer.gone.mock.calls]).toEqual([false, [["first-1"]]]);
});
