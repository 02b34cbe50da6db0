// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { COIN, units } from "../../base/amounts";
import { bytesToHex } from "../../base/hex-bytes";
import { Transaction } from "../../payloads/transfer";
import { LOST_BY_NODES, LOST_FOR_GOOD } from "../../queue/refusals";
import { bringMissedNews, bringNews } from "./late-news";

test("whoever has sent coins hears once that the network has lost them, also when they come back from another account", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const notes = vi.spyOn(app.widgets, "sitemessage");
  const [nora, marta] = [person("Nora Vance"), person("Marta Lindqvist")];
  const receiver = marta.address;
  const goOnAs = async (one: typeof nora) => expect(await app.user.changeTo(bytesToHex(one.privateKey))).toBe(1);
  const pay = async (id: string, coins: number) => {
    const payload = Transaction.to([{ address: receiver, amount: units(coins * COIN) }], [nora.address], {});
    const outcome = await app.sdk.orders.pay({ id, payload });
    expect(outcome.status).toBe("sent");
    return app.Actions.getActionById(outcome.actionId ?? "");
  };
  // Until it has been looked for everywhere it may still turn up
  const lose = (act: Awaited<ReturnType<typeof pay>>) => {
    for (const refusal of [LOST_BY_NODES, LOST_FOR_GOOD, LOST_FOR_GOOD]) act?.refuse(refusal);
  };
  const [gift, another] = [await pay("gift", 2), await pay("another", 3)];
  lose(gift);
  await expect.poll(() => notes.mock.calls.length).toBe(1);
  expect(notes.mock.calls[0]?.[0]).toMatch(/^2(\.0+)? ZELT, Marta Lindqvist: /);

  await goOnAs(marta);
  lose(another);
  await expect.poll(() => JSON.stringify(app.settings.get("latenews"))).toContain(receiver);
  await bringMissedNews(app);
  expect(notes).toHaveBeenCalledOnce();
  await goOnAs(nora);
  // They leave again before the names are there
  const texts = vi.spyOn(app.localization, "more").mockImplementationOnce(() => goOnAs(marta));
  await bringMissedNews(app);
  expect(texts).toHaveBeenCalled();
  expect(notes).toHaveBeenCalledOnce();
  await goOnAs(nora);
  for (const _ of [1, 2]) await bringMissedNews(app);
  expect(notes.mock.calls.slice(1).map(([note]) => String(note))).toEqual([expect.stringMatching(/^3.* ZELT, Marta/)]);

  // With the account goes what waits for it
  await goOnAs(marta);
  await bringNews(app, { id: "post", author: nora.address, text: "postGivenBack" });
  expect(app.settings.get("latenews")).not.toEqual({});
  app.settings.clear(nora.address);
  expect(app.settings.get("latenews")).toEqual({});
});
