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

test.each(["a part of the page", "a window"])("what changes while %s opens is shown in it, once", async (place) => {
  const page = await openPage(network.address);
  await page.locator("#popover").waitFor();
  await page.evaluate(async (inWnd) => {
    const news = new Map<string, (name: string) => void>();
    const add = (name: string) => news.forEach((listener) => listener(name));
    // As soon as the screen has read what it shows, and long before it stands
    const hear = news.set.bind(news);
    news.set = (key, listener) => {
      queueMicrotask(() => add("Theo"));
      return hear(key, listener);
    };
    const el = document.createElement("div");
    document.querySelector("h1")?.after(el);
    const essenseData = { addresses: ["Nora"], news };
    const { close } = await window.app.nav.api.load({
      id: "diagnosticsPage",
      essenseData,
      ...(inWnd ? { inWnd } : { el }),
    });
    add("Marta");
    Object.assign(window, { close, heard: () => news.size });
  }, place === "a window");
  await expect.poll(() => page.getByRole("listitem").allTextContents()).toEqual(["Nora", "Theo", "Marta"]);
  const left = await page.evaluate(() => {
    const { close, heard } = window as unknown as { close: () => void; heard: () => number };
    close();
    return heard();
  });
  expect(left).toBe(0);
});
