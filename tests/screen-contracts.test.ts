/** What a screen can rely on when it draws itself again, answers whoever asked, and embeds others. */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { openPage } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

for (const [name, way] of [
  ["a window", { touch: false }],
  ["a sheet", { touch: true }],
  ["a popover", { touch: false, inTooltip: true }],
  ["a popover's sheet", { touch: true, inTooltip: true }],
] as const)
  test(`a question in ${name}: typed words stay while it draws itself again, and it answers once`, async () => {
    const page = await openPage(network.address, { touch: way.touch });
    await page.locator("#popover").waitFor();
    const ask = (inTooltip: boolean) =>
      page.evaluate((popover) => {
        const el = document.querySelector<HTMLElement>("#popover") ?? document.body;
        const captcha = { id: "1", done: false, img: "" };
        const question = { captcha, proxyOptions: { proxy: "" }, getcapcha: () => Promise.resolve(captcha) };
        const asked = window.app.nav.api.ask("captcha", question, popover ? { inTooltip: true, el } : {});
        Object.assign(window, { asked });
      }, inTooltip);
    const answer = () => page.evaluate(() => (window as unknown as { asked: Promise<unknown> }).asked);
    await ask("inTooltip" in way);
    const list = page.getByRole("listitem");
    await expect.poll(() => list.allTextContents()).toEqual(["First", "Second"]);
    const field = page.getByLabel("Solution");
    await field.fill("half a wo");
    for (const step of ["2", "3"]) {
      await page.getByRole("button", { name: "Next" }).evaluate((button: HTMLElement) => button.click());
      await expect.poll(() => page.locator("#step").textContent()).toBe(step);
    }
    await page.keyboard.type("rd");
    expect(await field.inputValue()).toBe("half a word");
    // The place of the list has left the page, and the list with it
    await expect.poll(() => list.count()).toBe(0);
    expect(await page.locator("body").getAttribute("data-threads")).toBe("closed");
    await page.getByRole("button", { name: "Done" }).click();
    expect(await answer()).toEqual({ id: "step 3", done: true });
    await expect.poll(() => field.count()).toBe(0);

    await ask("inTooltip" in way);
    await field.waitFor();
    await page.keyboard.press("Escape");
    expect(await answer()).toBeUndefined();
  });
