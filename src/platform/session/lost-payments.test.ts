// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { COIN, units } from "../../base/amounts";
import { Transaction } from "../../payloads/transfer";
import { LOST_BY_NODES, LOST_FOR_GOOD } from "../../queue/refusals";

test("whoever has sent coins hears once that the network has lost them, how many, and for whom", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const notes = vi.spyOn(app.widgets, "sitemessage");
  const receiver = person("Marta Lindqvist").address;
  const payload = Transaction.to([{ address: receiver, amount: units(2 * COIN) }], [app.user.address.value], {});
  const outcome = await app.sdk.orders.pay({ id: "gift", payload });
  expect(outcome.status).toBe("sent");
  const act = app.Actions.getActionById(outcome.actionId ?? "");
  // Until it has been looked for everywhere it may still turn up
  for (const refusal of [LOST_BY_NODES, LOST_FOR_GOOD, LOST_FOR_GOOD]) act?.refuse(refusal);
  await expect.poll(() => notes.mock.calls.length).toBe(1);
  expect(notes.mock.calls[0]?.[0]).toMatch(/^2(\.0+)? ZELT, Marta Lindqvist: /);
});
