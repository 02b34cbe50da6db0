import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage } from "./browser";

test.each([{ theme: "" }, { theme: "black", touch: true }] as const)(
  "comes up when it may, and goes: %o",
  async (look) => {
    const page = await openPage("shadow-popup", { ...look, reducedMotion: "reduce" });
    await page.evaluate(() => void window.popupTools.open("usual"));
    const popup = page.getByRole("dialog", { name: "Get the desktop app" });
    await popup.waitFor();
    // Its usual styles come with its code: asked for by themselves, they would be so at every visit
    expect(
      await page.evaluate(() => performance.getEntriesByType("resource").filter(({ name }) => name.includes("?t="))),
    ).toEqual([]);
    await expectAccessible(page);
    expect(await page.locator("#now").getAttribute("class")).toBe("button btn-primary");
    await page.getByRole("button", { name: "Not now" }).click();
    await popup.waitFor({ state: "hidden" });
  },
);

test("its styles stay inside, tags give way to their values, and a later change takes the place of an earlier one", async () => {
  const page = await openPage("shadow-popup");
  const found = await page.evaluate(async () => {
    const popup = window.popupTools.open("own");
    while (!popup.popup) await new Promise((resolve) => setTimeout(resolve, 5));
    const isAbsent = popup.holder === undefined;
    const end = async () => {
      while (popup.popup?.matches(".loading, .transition")) await new Promise((resolve) => setTimeout(resolve, 5));
    };
    popup.show();
    await end();
    let ends = 0;
    popup.transition("a", "", () => (ends += 1));
    popup.transition("b", "", () => (ends += 10));
    await end();
    const { color } = getComputedStyle(popup.popup);
    return { isAbsent, ends, color, text: popup.popup.textContent, classes: popup.popup.className };
  });
  expect(found).toEqual({
    isAbsent: true,
    ends: 10,
    color: "rgb(1, 2, 3)",
    // The first tag takes the whole text, and what stands for it is no markup
    text: "<b>Words</b>Nora",
    classes: "visible a b",
  });
  expect(await page.getByRole("heading", { name: "Shadow popups" }).isVisible()).toBe(true);
  expect(await page.evaluate(() => window.popupTools.log)).toContain("end");
});

test("one from an address can look, but not act", async () => {
  const page = await openPage("shadow-popup");
  const record = {
    title: `<img src="/x" onerror="window.stolen = 1"><h2>Hello</h2><script>window.stolen = 2</script>`,
    buttons: {
      go: {
        type: "a",
        text: "Go",
        attributes: { href: "javascript:stolen=3", onclick: "stolen=4", class: "btn-primary" },
      },
      run: { type: "script", text: "stolen=5" },
    },
    fonts: [`"); * { display: none } @import url("`],
  };
  await page.route("**/made/popup.json", (route) => route.fulfill({ json: record }));
  const markup = await page.evaluate(async () => {
    const popup = window.popupTools.open("fetched");
    while (!popup.popup) await new Promise((resolve) => setTimeout(resolve, 5));
    popup.show();
    return popup.popup.innerHTML;
  });
  await page.getByText("Go", { exact: true }).click();
  expect(markup).not.toMatch(/onerror|onclick|<script|javascript:/);
  expect(await page.evaluate(() => "stolen" in window)).toBe(false);
  expect(await page.getByRole("heading", { name: "Shadow popups" }).isVisible()).toBe(true);
});
