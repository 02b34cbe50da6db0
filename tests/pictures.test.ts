import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { expectAccessible } from "./accessible";
import { openPage, type PageOptions } from "./browser";

const COLOURS: Readonly<Record<string, string>> = { red: "#f00", green: "#0a0", blue: "#00f", maxresdefault: "#000" };

/** The page with a host of small pictures, and the requests that reached it. */
async function open(options?: PageOptions): Promise<{ page: Page; asked: string[] }> {
  const page = await openPage("pictures", options);
  const asked: string[] = [];
  await page.route(/\/(made|vi)\//, async (route) => {
    const { pathname } = new URL(route.request().url());
    asked.push(pathname);
    const colour = COLOURS[/(\w+)\.(?:png|jpg)$/.exec(pathname)?.[1] ?? ""];
    if (!colour) return route.fulfill({ status: 404, body: "No picture" });
    const body = `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><path fill="${colour}" d="M0 0h40v20H0z"/></svg>`;
    return route.fulfill({ contentType: "image/svg+xml", headers: { "cache-control": "max-age=60" }, body });
  });
  return { page, asked };
}

test("an address is loaded once and shown wherever it is asked for", async () => {
  const { page, asked } = await open();
  const load = () =>
    page.evaluate(async () => {
      await window.picturesPage.bgImagesCl(window.picturesPage.lazy);
      return Object.fromEntries(
        [...window.picturesPage.lazy.children].map((el) => [
          el.id,
          [el.getAttribute("image"), el.getAttribute("imageloaded"), getComputedStyle(el).backgroundImage],
        ]),
      );
    });
  const address = (name: string) => `url("${new URL(name, page.url()).href}")`;
  expect(await load()).toEqual({
    template: ["*", "true", address("/made/blue.png")],
    first: ["*", "true", address("/made/red.png")],
    second: ["*", "true", address("/made/red.png")],
    hostile: ["*", "true", address("/made/green.png?%22),url(%22/made/stolen.png")],
    script: ["*", null, "none"],
    missing: ["*", null, "none"],
    none: ["*", "true", "none"],
  });
  expect(asked.toSorted()).toEqual(["/made/blue.png", "/made/green.png", "/made/missing.png", "/made/red.png"]);

  // Another picture in the same place: a known one is there before anything is loaded, a failed one is not tried again
  const again = await page.evaluate(() =>
    ["/made/red.png", "/made/missing.png", "/made/new.png"].map((name) => {
      window.picturesPage.show(name);
      const [el] = window.picturesPage.lazy.children;
      return [el?.getAttribute("image"), el && getComputedStyle(el).backgroundImage];
    }),
  );
  expect(again).toEqual([
    ["*", address("/made/red.png")],
    ["*", "none"],
    ["/made/new.png", "none"],
  ]);
  await page.evaluate(() => {
    window.picturesPage.forgetFailedPictures();
    window.picturesPage.show("/made/missing.png");
  });
  await load();
  expect(asked.filter((name) => name === "/made/missing.png")).toHaveLength(2);

  await page.evaluate(() => window.picturesPage.show("https://www.youtube.com/embed/film?rel=0"));
  expect((await load())["template"]?.[2]).toBe('url("https://img.youtube.com/vi/film/maxresdefault.jpg")');
});

test("pictures change their size, format and colours", async () => {
  const { page } = await open();
  const made = await page.evaluate(async () => {
    const { half, measure, ...parts } = window.picturesPage;
    const wide = half(4000, 3000, "red");
    const small = half(1000, 500, "red");
    const files = ["photo.png", "photo.webp", "photo.final.png", undefined].map((name) => ({ base64: small, name }));
    const [kept, ...converted] = await Promise.all(files.map(parts.imagetojpegifneed));
    return {
      shrunk: await measure(await parts.resize(wide, 1920, 1080)),
      unchanged: (await parts.resize(small, 1080, 1080)) === small,
      covering: await measure(await parts.resizeFit(small, 80, 80, "png")),
      again: await measure(await parts.resizeNew(small, 1080, 1080)),
      thin: await measure(await parts.resizeNew(half(3000, 1, "red"), 100, 100, "png")),
      gray: await Promise.all(
        ["red", "lime", "blue"].map(async (colour) => measure(await parts.grayscaleImage(half(8, 8, colour)))),
      ),
      kept: kept?.base64 === small && kept.name,
      names: converted.map(({ name }) => name),
      types: (await parts.convertimages([small, "/made/green.png"])).map((data) => data.slice(0, 15)),
    };
  });
  const white = "255,255,255,255";
  expect(made).toMatchObject({
    shrunk: { size: "1440 x 1080", left: "254,0,0,255", right: white },
    unchanged: true,
    covering: { size: "160 x 80", left: "255,0,0,255", right: "0,0,0,0" },
    again: { size: "1000 x 500", right: white },
    thin: { size: "100 x 1" },
    gray: [{ left: white }, { left: "85,85,85,255" }, { left: "85,85,85,255" }],
    kept: "photo.png",
    names: ["photo.jpg", "photo.jpg", expect.stringMatching(/^[\da-f-]{36}\.jpg$/)],
    types: ["data:image/jpeg", "data:image/jpeg"],
  });
});

test("what cannot be fetched or drawn fails with a code", async () => {
  const { page } = await open();
  const codes = await page.evaluate(() =>
    Promise.all(
      ["/made/missing.png", "data:image/png;base64,AAAA", "data:image/svg+xml,<svg"].map((src) =>
        window.picturesPage.resize(src, 10, 10).then(
          () => "no failure",
          (error: { code?: unknown }) => error.code,
        ),
      ),
    ),
  );
  expect(codes).toEqual([404, "picture", "picture"]);
});

test.each([{ touch: false }, { touch: true }])(
  "markers follow the row and lead to its pictures: %o",
  async (options) => {
    const { page } = await open(options);
    const row = page.getByRole("group", { name: "Pictures" });
    const active = page.locator(".carousel_markers .active");
    await expect.poll(() => active.getAttribute("aria-label")).toBe("1 / 3");
    await row.evaluate((el) => (el.scrollLeft = el.clientWidth));
    await expect.poll(() => active.getAttribute("aria-label")).toBe("2 / 3");
    await row.evaluate((el) => (el.scrollLeft += el.clientWidth / 2));
    await page.getByRole("button", { name: "3 / 3" }).click();
    await expect.poll(() => active.getAttribute("aria-label")).toBe("3 / 3");
    const [place, third] = [await row.boundingBox(), await row.locator("> *").nth(2).boundingBox()];
    expect(third?.x).toBeCloseTo(place?.x ?? Number.NaN, 0);
    await expectAccessible(page);
    await page.evaluate(() => window.picturesPage.markers.destroy());
    expect(await page.locator(".carousel_markers").count()).toBe(0);
  },
);

test("a click pauses the bar", async () => {
  const { page } = await open();
  const bar = page.getByRole("button", { name: "Saving the video" });
  await bar.click();
  expect(await bar.getAttribute("data-loading")).toBe("false");
  await bar.click();
  expect(await bar.getAttribute("data-loading")).toBe("true");
});

test("files arrive whole under their name", async () => {
  const { page } = await open();
  const [table] = await Promise.all([
    page.waitForEvent("download"),
    page.evaluate(() => window.picturesPage.p_saveAs({ file: "a,b\n#1,50 %\n", format: "CSV" })),
  ]);
  expect(table.suggestedFilename()).toBe("unknown.csv");
  expect(await readFile(await table.path(), "utf8")).toBe("a,b\n#1,50 %\n");
  const [picture] = await Promise.all([
    page.waitForEvent("download"),
    page.evaluate(() => window.picturesPage.saveBase64File("dot", "data:image/png;base64,AAH/", "image/png")),
  ]);
  expect(picture.suggestedFilename()).toBe("dot.png");
  expect([...(await readFile(await picture.path()))]).toEqual([0, 1, 255]);
});

test("texts reach the clipboard, also where the page may only copy what is selected", async () => {
  const { page } = await open({ permissions: ["clipboard-read", "clipboard-write"] });
  const copied = (refuse: boolean) =>
    page.evaluate(async (without) => {
      if (without) navigator.clipboard.writeText = () => Promise.reject(new Error("Refused"));
      const el = document.createElement("p");
      el.textContent = " visible ";
      if (without) el.setAttribute("text", "hidden");
      return [await window.picturesPage.copyText(el), await navigator.clipboard.readText()];
    }, refuse);
  expect(await copied(false)).toEqual([true, "visible"]);
  await page.getByRole("button", { name: "Saving the video" }).click();
  expect(await copied(true)).toEqual([true, "hidden"]);
  expect(await page.locator("textarea").count()).toBe(0);
});

test("the caret goes where the person writes on", async () => {
  const { page } = await open();
  await page.evaluate(() => {
    const field = document.createElement("p");
    field.contentEditable = "true";
    field.append("Marta!");
    document.body.append(field);
    field.focus();
    window.picturesPage.ecaretPosition(field, 0, 5);
  });
  await page.keyboard.type(", hello");
  expect(await page.locator("[contenteditable]").textContent()).toBe("Marta, hello!");
});
