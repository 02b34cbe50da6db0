import { expect, test } from "vitest";
import { openPage } from "./browser";
import type { LongListPage } from "./pages/long-list";

declare const page: LongListPage;

test("readers find their place in a kept list, also where the browser tells late what was near before", async () => {
  const tab = await openPage("long-list");
  expect(await tab.evaluate(() => page.restore("entry14", -120))).toEqual([-120, -120]);
});
