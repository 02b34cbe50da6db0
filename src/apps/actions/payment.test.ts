// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { COIN, units } from "../../base/amounts";
import { isOnItsWay } from "../acts";
import { call } from "../testing";

test("coins go where the person has read that they go, once for each answer, and only that app sees the act", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const [wren, priya] = ["Wren Okafor", "Priya Raman"].map((name) => person(name).address);
  const before = network.payments.get(wren ?? "") ?? 0;
  const recievers = [
    { address: wren, amount: 0.1 + 0.2, donate: 5 },
    { address: priya, amount: "1" },
  ];
  const { answer, questions } = await call(app, "payment", { recievers, feemode: "exclude", message: "Game 7" });
  const receivers = [
    { address: wren, amount: 0.3 * COIN },
    { address: priya, amount: COIN },
  ];
  expect(questions).toEqual([{ payment: { receivers, feemode: "exclude", message: "Game 7" } }]);
  const { id, transaction } = answer as { id: string; transaction: string };
  expect(network.payments.get(wren ?? "")).toBe(before + 1);
  expect(answer).toMatchObject({ settings: { application: "chess.example" } });
  expect(transaction).toMatch(/^[\da-f]{64}$/);
  expect((await call(app, "getaction", { id })).answer).toMatchObject({ id, transaction });
  const other = await app.sdk.orders.pay({
    id: "own",
    payload: (app.Actions.getActionById(id) ?? { object: null }).object!,
  });
  const { actionId } = other as { actionId: string };
  expect((await call(app, "getaction", { id: actionId })).answer).toBeNull();
  expect((await call(app, "getactions")).answer).toHaveLength(1);
});

test("until a block has a payment, the same one is known to be on its way", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Wren Okafor");
  const isKnown = (amount: number, id = "chess.example") => {
    const receivers = [{ address, amount: units(amount * COIN) }];
    return isOnItsWay(app, id, { receivers, feemode: "exclude", message: "" });
  };
  expect(await isKnown(2)).toBe(false);
  const paid = call(app, "payment", { recievers: [{ address, amount: 2 }], feemode: "exclude", message: "Game 7" });
  await vi.waitUntil(() => isKnown(2));
  const { id } = (await paid).answer as { id: string };
  expect(await Promise.all([isKnown(2), isKnown(3), isKnown(2, "go.example")])).toEqual([true, false, false]);
  app.Actions.getActionById(id)?.setCompleted();
  expect(await isKnown(2)).toBe(false);
});

test("an endless amount is none, and that is seen at once", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const recievers = [{ address: person("Wren Okafor").address, amount: `${"1".repeat(300_000)}x` }];
  const before = performance.now();
  await expect(call(app, "payment", { recievers, feemode: "exclude" })).rejects.toThrow("parameters:missing:recievers");
  expect(performance.now() - before).toBeLessThan(2000);
});

test("nobody goes through more receivers than a window can show", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const recievers = Array.from({ length: 501 }, () => ({ address: person("Wren Okafor").address, amount: 1 }));
  await expect(call(app, "payment", { recievers, feemode: "exclude" })).rejects.toThrow("recievers:max:500");
});

test.each([
  [{ recievers: [] }, "recievers"],
  [{ recievers: [{ address: "me", amount: 1 }] }, "recievers"],
  [{ recievers: [{ amount: 0 }] }, "recievers"],
  [{ recievers: [{ amount: -1 }] }, "recievers"],
  [{ recievers: [{ amount: "0x10" }] }, "recievers"],
  [{ recievers: [{ amount: 1e-9 }] }, "recievers"],
  [{ recievers: [{ amount: 2e7 }, { amount: 2e7 }] }, "recievers"],
  [{ feemode: "free" }, "feemode"],
])("nobody is asked about a payment that can't be shown: %o", async (data, missing) => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Wren Okafor");
  const { recievers = [{ amount: 1 }], feemode = "exclude" } = data as { recievers?: object[]; feemode?: string };
  const wish = { recievers: recievers.map((one) => ({ address, ...one })), feemode };
  await expect(call(app, "payment", wish)).rejects.toMatchObject({ code: `parameters:missing:${missing}` });
});
