/** The picture editor in the application: what people save is what they saw, in the size of the original. */
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { PictureEditorOptions } from "../src/components/imageGalleryEdit/options";
import { changeAnswers, openPage, type PageOptions, started } from "./browser";
import { openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;
beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

/** Asks for pictures to be edited that are redder to the right and greener below. */
async function open(
  more: Omit<PictureEditorOptions, "images">,
  options?: PageOptions,
  prepare: (page: Page) => Promise<unknown> = async () => {},
): Promise<Page> {
  const page = await openPage("about:blank", options);
  await prepare(page);
  await page.addInitScript(() => (window.hasRealScreens = true));
  await page.goto(`${network.address}page404`);
  await started(page);
  await page.evaluate(async (given) => {
    const canvas = document.createElement("canvas");
    Object.assign(canvas, { width: 1500, height: 1000 });
    const context = canvas.getContext("2d");
    for (const [colour, right, down] of [["#f00", 1500, 0] as const, ["#0f0", 0, 1000] as const]) {
      const gradient = context?.createLinearGradient(0, 0, right, down);
      gradient?.addColorStop(0, "#000");
      gradient?.addColorStop(1, colour);
      Object.assign(context ?? {}, { globalCompositeOperation: "lighter", fillStyle: gradient });
      context?.fillRect(0, 0, 1500, 1000);
    }
    const original = canvas.toDataURL("image/jpeg", 1);
    const images = [0, 1].map((index) => ({ original, index }));
    const answer = window.app.nav.api.ask("imageGalleryEdit", { images, ...given });
    Object.assign(window, { answer: answer.then((pictures) => ({ pictures, original })) });
  }, more);
  await page.locator(".crop-picture canvas").waitFor();
  return page;
}

/** The colours of two opposite corners: of the picture on the page, or of one from the answer with its size. */
const shown = (page: Page) => page.locator(".crop-picture canvas").evaluate(cornersOf);
const answered = (page: Page) =>
  page.evaluate(async () => {
    const { pictures, original } = await (Reflect.get(window, "answer") as Promise<{
      pictures?: readonly { original: string }[];
      original: string;
    }>);
    return pictures?.map((picture) => (picture.original === original ? "unchanged" : picture.original));
  });
async function pictureOf(page: Page, data = "") {
  const picture = await page.evaluateHandle(async (src) => {
    const image = new Image();
    image.src = src;
    await image.decode();
    return image;
  }, data);
  const size = await picture.evaluate(({ width, height }) => [width, height]);
  return { size, corners: await picture.evaluate(cornersOf) };
}

function cornersOf(picture: Element): number[] {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width: 100, height: 100 });
  const context = canvas.getContext("2d");
  context?.drawImage(picture as HTMLCanvasElement, 0, 0, 100, 100);
  return [0, 99].flatMap((place) => [...(context?.getImageData(place, place, 1, 1).data ?? [])]);
}

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();

test("a crop of a crop with a filter is saved as it was seen; what is cancelled is not", async () => {
  const page = await open({});
  const before = await shown(page);
  await press(page, "Filters");
  for (let round = 0; round < 2; round++) {
    await press(page, "Crop");
    const grip = await page.locator(".crop-grip").first().boundingBox();
    if (!grip) throw new Error("The frame has no grip");
    await page.mouse.move(grip.x + 22, grip.y + 22);
    await page.mouse.down();
    await page.mouse.move(grip.x + 222, grip.y + 122, { steps: 4 });
    await page.mouse.up();
    const last = await shown(page);
    await press(page, "Crop to this");
    await expect.poll(() => shown(page)).not.toEqual(last);
  }
  const plain = await shown(page);
  await press(page, "Sunrise");
  await expect.poll(() => shown(page)).not.toEqual(plain);
  const seen = await shown(page);
  await press(page, "Save");
  await press(page, "Next picture");
  await expect.poll(() => shown(page)).toEqual(before);
  await press(page, "Love");
  await press(page, "Cancel");
  await press(page, "Done");

  const [first, second] = (await answered(page)) ?? [];
  expect(second).toBe("unchanged");
  const { size, corners } = await pictureOf(page, first);
  expect(size[0]).toBeGreaterThan(500);
  const furthest = Math.max(...corners.map((value, place) => Math.abs(value - (seen[place] ?? 0))));
  expect(furthest).toBeLessThan(6);
});

test("who closes the window keeps what was saved, and loses what was only tried", async () => {
  const page = await open({});
  const before = await shown(page);
  await press(page, "Filters");
  await press(page, "Love");
  await press(page, "Save");
  await press(page, "Next picture");
  await expect.poll(() => shown(page)).toEqual(before);
  await press(page, "Love");
  await page.getByRole("button", { name: "Save", exact: true }).waitFor();
  await press(page, "Close");
  const [first, second] = (await answered(page)) ?? [];
  expect([first?.slice(0, 5), second]).toEqual(["data:", "unchanged"]);
});

test("a post's pictures are edited in one go, beginning with the pressed one; the arrows lose no edit", async () => {
  const page = await openAs("Nora Vance", network);
  await page.getByRole("button", { name: "What's new?" }).click();
  const photographs = await page.evaluate(() =>
    [400, 500, 600].map((width) => {
      const canvas = Object.assign(document.createElement("canvas"), { width, height: 300 });
      return canvas.toDataURL("image/jpeg").split(",")[1] ?? "";
    }),
  );
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Add pictures" }).first().click();
  await (
    await chooser
  ).setFiles(
    photographs.map((bytes) => ({ name: "a.jpg", mimeType: "image/jpeg", buffer: Buffer.from(bytes, "base64") })),
  );
  await page.getByRole("button", { name: "Edit picture 3" }).waitFor();
  await press(page, "Edit picture 3");
  const editor = page.getByRole("dialog", { name: "Picture editor" });
  for (const place of [3, 1]) {
    await editor.getByRole("img", { name: `Picture ${place}` }).waitFor();
    await press(page, "Crop");
    await press(page, "Crop to this");
    await press(page, "Next picture");
  }
  await editor.getByRole("img", { name: "Picture 2" }).waitFor();
  await press(page, "Done");
  await editor.waitFor({ state: "detached" });
  await page.getByRole("textbox", { name: "What's new?" }).fill("Three of the harbour #river ");
  await press(page, "Post");
  const pictures = page.locator(".feed article", { hasText: "Three of the harbour" }).locator(".pictures img");
  const sizes = () => pictures.evaluateAll((all: HTMLImageElement[]) => all.map(({ naturalWidth }) => naturalWidth));
  await expect.poll(sizes).toEqual([360, 500, 540]);
  const address = (await pictures.first().getAttribute("src")) ?? "";
  expect((await fetch(address)).headers.get("content-type")).toBe("image/jpeg");
});

test("a face is cropped to its square with one press on a phone, also by keys", async () => {
  const page = await open({ apply: true, crop: { aspectRatio: 1, style: "round apply" } }, { touch: true });
  await page.getByRole("application").focus();
  for (let step = 0; step < 20; step++) await page.keyboard.press("ArrowLeft");
  await press(page, "Done");
  const [first] = (await answered(page)) ?? [];
  const { size, corners } = await pictureOf(page, first);
  expect(size).toEqual([900, 900]);
  // From the left edge
  expect(corners[0]).toBeLessThan(6);
});

test("where the browser answers noise for what is drawn, a face stays whole", async () => {
  const noise = `OffscreenCanvasRenderingContext2D.prototype.getImageData = (x, y, width, height) =>
    new ImageData(new Uint8ClampedArray(4 * width * height).fill(200), width, height);`;
  const page = await open({ apply: true, crop: { aspectRatio: 1, style: "apply" } }, {}, (one) =>
    changeAnswers(one, /picture-worker/, (script) => noise + script),
  );
  await press(page, "Done");
  expect(await answered(page)).toEqual(["unchanged", "unchanged"]);
});
