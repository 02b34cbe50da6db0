// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { COIN, units } from "../../base/amounts";
import { bytesToHex } from "../../base/hex-bytes";
import { Transaction } from "../../payloads/transfer";
import { LOST_BY_NODES, LOST_FOR_GOOD } from "../../queue/refusals";
import { bringMissedNews } from "./late-news";

test("whoever has sent coins hears once that the network has lost them, also when they come back from another account", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const notes = vi.spyOn(app.widgets, "sitemessage");
  const { address: receiver, phrase = "" } = person("Marta Lindqvist");
  const lose = async (id: string, coins: number, before = async () => {}) => {
    const payload = Transaction.to([{ address: receiver, amount: units(coins * COIN) }], [app.user.address.value], {});
    const outcome = await app.sdk.orders.pay({ id, payload });
    expect(outcome.status).toBe("sent");
    const act = app.Actions.getActionById(outcome.actionId ?? "");
    await before();
    // Until it has been looked for everywhere it may still turn up
    for (const refusal of [LOST_BY_NODES, LOST_FOR_GOOD, LOST_FOR_GOOD]) act?.refuse(refusal);
  };
  await lose("gift", 2);
  await expect.poll(() => notes.mock.calls.length).toBe(1);
  expect(notes.mock.calls[0]?.[0]).toMatch(/^2(\.0+)? ZELT, Marta Lindqvist: /);

  await lose("another", 3, () => app.user.changeTo(phrase).then(() => {}));
  await bringMissedNews(app);
  expect(notes).toHaveBeenCalledOnce();
  await app.user.changeTo(bytesToHex(person("Nora Vance").privateKey));
  for (const _ of [1, 2]) await bringMissedNews(app);
  expect(notes.mock.calls.slice(1).map(([note]) => String(note))).toEqual([expect.stringMatching(/^3.* ZELT, Marta/)]);
});
