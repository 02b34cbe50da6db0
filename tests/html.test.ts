import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage } from "./browser";

test("words and addresses from strangers stay words", async () => {
  const page = await openPage("html");
  const hrefs = await page
    .locator("a")
    .evaluateAll((links) => links.map((link) => [link.id, link.getAttribute("href")]));
  expect(Object.fromEntries(hrefs)).toEqual({
    script: null,
    half: null,
    post: "post?s=1",
    site: "https://example.org/a",
  });
  expect(await page.locator("#here img").count()).toBe(0);
  expect(await page.locator("#markup b").textContent()).toBe("Ours");
  expect(await page.locator("#markup").textContent()).toContain("<img");
  const pieces = page.locator("#pieces li");
  expect(await pieces.allTextContents()).toEqual(["one", expect.stringContaining("<img"), "three"]);
  expect(await pieces.last().getAttribute("title")).toBe("three");
  expect(await page.title()).toBe("Templates");
  await expectAccessible(page);
});

test("words change also where a browser has translated them", async () => {
  const page = await openPage("html");
  const button = page.locator("#left");
  for (const words of ["3 left", "2 left", "no left"]) {
    expect(await button.textContent()).toBe(words);
    await button.evaluate((el) => {
      for (const text of [...el.childNodes].filter((node) => node instanceof Text)) {
        const translated = document.createElement("font");
        translated.textContent = text.data;
        text.replaceWith(translated);
      }
    });
    await button.click();
  }
});
