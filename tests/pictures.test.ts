import { readFile } from "node:fs/promises";
import { GIFEncoder } from "gifenc";
import { decompressFrames, parseGIF } from "gifuct-js";
import type { Page, Route } from "playwright-core";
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

test("a picture that the former network breaks off after the new one is there is asked for again", async () => {
  const { page } = await open();
  const [first] = await Promise.all([
    new Promise<Route>((resolve) => void page.route("**/made/red.png?late", resolve, { times: 1 })),
    page.evaluate(() => document.body.append(Object.assign(new Image(), { id: "late", src: "/made/red.png?late" }))),
  ]);
  await page.evaluate(() => window.picturesPage.forgetFailedPictures());
  await first.abort();
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>("#late")?.naturalWidth);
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

test("faces get round corners; one that can't be had leaves its place empty", async () => {
  const { page } = await open();
  const found = await page.evaluate(async () => {
    const { drawRoundedImage, half } = window.picturesPage;
    const corners = async (...shape: [number | number[], number, number]) => {
      const picture = new Image();
      picture.src = await drawRoundedImage(half(300, 200, "red"), ...shape);
      await picture.decode();
      const { width, height } = picture;
      const context = Object.assign(document.createElement("canvas"), { width, height }).getContext("2d");
      context?.drawImage(picture, 0, 0);
      const solid = (x: number, y: number) => context?.getImageData(x, y, 1, 1).data[3] === 255;
      // The picture is red on its left half only, so its middle square is as well
      return [`${width} x ${height}`, solid(1, 1), solid(1, height - 2), solid(width / 2 - 2, height / 2)];
    };
    return {
      circle: await corners(100, 200, 200),
      differing: await corners([40, 0, 0, 0], 100, 100),
      missing: await drawRoundedImage("/made/missing.png", 100, 200, 200),
      script: await drawRoundedImage("javascript:alert(1)", 100, 200, 200),
    };
  });
  expect(found).toEqual({
    circle: ["200 x 200", false, false, true],
    differing: ["100 x 100", false, true, true],
    missing: "",
    script: "",
  });
});

test("a moving picture becomes small with all its frames, its pace and its holes", async () => {
  const { page } = await open();
  // 40 x 30: red, then a blue patch of 10 x 10 in its middle, then nothing but a green line on its left
  const gif = GIFEncoder();
  const colours = { transparent: true, transparentIndex: 3 };
  const palette = [
    [255, 0, 0],
    [0, 0, 255],
    [0, 255, 0],
    [0, 0, 0],
  ];
  const frame = (colour: (x: number, y: number) => number) =>
    Uint8Array.from({ length: 1200 }, (_, place) => colour(place % 40, Math.floor(place / 40)));
  const blue = (x: number, y: number) => (x >= 15 && x < 25 && y >= 10 && y < 20 ? 1 : 3);
  gif.writeFrame(
    frame(() => 0),
    40,
    30,
    { palette, delay: 120, dispose: 1, ...colours },
  );
  gif.writeFrame(frame(blue), 40, 30, { palette, delay: 300, dispose: 2, ...colours });
  gif.writeFrame(
    frame((x) => (x < 20 ? 2 : 3)),
    40,
    30,
    { palette, delay: 50, dispose: 1, ...colours },
  );
  gif.finish();
  const data = `data:image/gif;base64,${Buffer.from(gif.bytes()).toString("base64")}`;
  const made = await page.evaluate((src) => window.picturesPage.resizeGif(src, { width: 15, height: 15 }), data);
  const read = parseGIF(Uint8Array.from(Buffer.from(made.slice(made.indexOf(",") + 1), "base64")).buffer);
  const frames = decompressFrames(read, true).map(({ delay, dims, patch }) => {
    const at = (x: number, y: number) => String(patch.slice((y * 15 + x) * 4, (y * 15 + x) * 4 + 4));
    return [delay, `${dims.width} x ${dims.height}`, at(1, 1), at(7, 7), at(13, 13)];
  });
  const [red, blueDot, green, none] = ["255,0,0,255", "0,0,255,255", "0,255,0,255", "0,0,0,0"];
  expect(frames).toEqual([
    [120, "15 x 15", red, red, red],
    [300, "15 x 15", red, blueDot, red],
    [50, "15 x 15", green, expect.any(String), none],
  ]);
  const broken = page.evaluate(() =>
    window.picturesPage.resizeGif("data:image/gif;base64,R0lG", { width: 5, height: 5 }),
  );
  await expect(broken).rejects.toThrow("picture");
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
