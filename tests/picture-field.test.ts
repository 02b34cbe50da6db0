/** Pictures on their way from a phone to the network: small, upright, without a trace of their place, each by itself. */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { beforeEach, expect, test } from "vitest";
import { joined } from "../localnet/hosts";
import { startNetwork, type Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { openPage, takeProblems, type PageOptions } from "./browser";

let network: Network;
beforeEach(async () => {
  network = await startNetwork();
  return () => network.close();
});

/** What a camera writes before its picture: its make, which way it was held and where. */
function cameraWords(orientation: number): Buffer {
  const directory = Buffer.from("II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0", "latin1");
  const words = Buffer.from(`${String.fromCharCode(orientation)}\0\0\0\0\0\0\0GPS 52.5163 N 13.3777 E`, "latin1");
  const exif = Buffer.concat([Buffer.from("Exif\0\0"), directory, words]);
  return Buffer.concat([Buffer.from([0xff, 0xe1, 0, exif.length + 2]), exif]);
}

async function photograph(page: Page, width: number, height: number, orientation: number): Promise<Buffer> {
  const data = await page.evaluate(
    async (size) => window.pictureTools.toDataURL(await window.pictureTools.photograph(...size)),
    [width, height] as const,
  );
  const plain = Buffer.from(data.slice(data.indexOf(",") + 1), "base64");
  return Buffer.concat([plain.subarray(0, 2), cameraWords(orientation), plain.subarray(2)]);
}

async function openGallery(options?: PageOptions): Promise<Page> {
  const page = await openPage("picture-field", options);
  await page.waitForFunction(() => "pictureTools" in window);
  return page;
}

async function open(options?: PageOptions, values?: readonly string[]): Promise<Page> {
  const page = await openGallery(options);
  const { pictures, gallery, video } = network.hosts;
  const configuration = joined([pictures, gallery, video].map((host) => host.configuration));
  await page.evaluate((given) => window.pictureTools.open(...given), [configuration, video.host, values] as const);
  return page;
}

async function choose(page: Page, pictures: readonly Buffer[], name = "photo.JPG"): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: /Add pictures|Drop pictures/ }).click();
  await (await chooser).setFiles(pictures.map((buffer) => ({ name, mimeType: "image/jpeg", buffer })));
}

const settled = (page: Page) => page.evaluate(() => window.pictureTools.fields.get("Post")?.settled() ?? []);

/** What everybody gets to see at an address: its size, what was left above, and the bytes themselves. */
async function seen(page: Page, address: string) {
  const bytes = Buffer.from(await (await fetch(address)).arrayBuffer());
  const look = await page.evaluate(async (src) => {
    const picture = await createImageBitmap(await (await fetch(src)).blob(), { imageOrientation: "none" });
    const context = new OffscreenCanvas(picture.width, picture.height).getContext("2d");
    context?.drawImage(picture, 0, 0);
    const isRed = (x: number) => {
      const [red = 0, green = 0] = context?.getImageData(x, 20, 1, 1).data ?? [];
      return red > 200 && green < 60;
    };
    return { size: `${picture.width} x ${picture.height}`, corner: [20, picture.width - 20].map(isRed) };
  }, address);
  return { ...look, bytes };
}

test("photographs of a phone come out upright, small and without their place", async () => {
  const page = await open();
  const held = await photograph(page, 4032, 3024, 6);
  await choose(page, [held, held, held]);
  const addresses = await settled(page);
  expect(addresses).toHaveLength(3);
  expect(addresses.every((address) => address.startsWith(`http://${network.hosts.video.host}/images/`))).toBe(true);
  const { bytes, ...look } = await seen(page, addresses[0] ?? "");
  expect(look).toEqual({ size: "1536 x 2048", corner: [false, true] });
  expect(bytes.includes("GPS")).toBe(false);
  expect(bytes.length).toBeLessThan(held.length);
  await page.getByText("All pictures are uploaded").waitFor({ state: "attached" });
});

test("another host takes what one has refused; when none does, each picture can be tried again by itself", async () => {
  const page = await open();
  const { pictures, gallery, video } = network.hosts;
  const small = await photograph(page, 400, 300, 1);
  const different = (mark: number) => Buffer.concat([small, Buffer.from([mark])]);
  video.faults.next("api/v1/images/upload", { status: 500 }, 9);
  pictures.faults.next("up", { refuse: "Full" }, 3);
  gallery.faults.next("3/image", { lose: true }, 2);
  await choose(page, [different(1), different(2), different(3)]);
  const first = await settled(page);
  expect(first.map((value) => value.slice(0, 5)).toSorted()).toEqual(["data:", "data:", "http:"]);
  await page.getByText("2 pictures weren't uploaded").waitFor();
  const again = page.getByRole("button", { name: /Upload picture \d again/ });
  await again.first().click();
  await page.getByText("One picture wasn't uploaded").waitFor();
  await again.click();
  await page.getByText("All pictures are uploaded").waitFor({ state: "attached" });
  expect((await settled(page)).every((value) => value.startsWith("http:"))).toBe(true);
  const reports = await page.evaluate(() => window.pictureTools.reports);
  expect(new Set(reports)).toEqual(
    new Set([
      "IMG_PEERTUBE_UPLOAD_FAILED",
      "IMG_UP1_UPLOAD_FAILED",
      "IMG_IMGUR_UPLOAD_FAILED",
      "IMG_IMGUR_UPLOAD_SUCCESS",
    ]),
  );
  // Connections that were lost
  takeProblems(page);
});

test("the network's own host takes a picture and lets people see how far it is, or takes it as a plain form", async () => {
  const page = await openGallery();
  const small = await photograph(page, 400, 300, 1);
  const { pictures } = network.hosts;
  const { own } = pictures.configuration.pictureHosts ?? {};
  if (!own) throw new Error("It has none");
  const upload = (to: string) =>
    page.evaluate((host) => window.pictureTools.open({ pictureHosts: { own: host } }, "localhost:1"), {
      ...own,
      upload: to,
    });
  pictures.faults.next("up", { late: 1000 });
  await upload(own.upload);
  // It looks in each frame, as the progress doesn't stand for long
  const progress = page.waitForFunction(() => document.querySelector("[role=progressbar]")?.ariaLabel);
  await choose(page, [small]);
  expect(await (await progress).jsonValue()).toBe("Upload of picture 1");
  expect(await settled(page)).toEqual([expect.stringContaining(own.pictures)]);

  // The browser may not ask it first
  const plain = createServer(({ method }, response) => {
    response.writeHead(method === "POST" ? 200 : 405, { "access-control-allow-origin": "*" });
    response.end(JSON.stringify({ success: true, data: { ident: "plain.jpg" } }));
  });
  await new Promise<void>((resolve) => plain.listen(0, resolve));
  await upload(`http://localhost:${(plain.address() as AddressInfo).port}/up`);
  await choose(page, [small]);
  expect(await settled(page)).toEqual([`${own.pictures}plain.jpg`]);
  plain.close();
  takeProblems(page);
});

test("who waits for hosts that never answer hears of it, and can try again", async () => {
  const page = await open();
  const { pictures, gallery, video } = network.hosts;
  const small = await photograph(page, 400, 300, 1);
  video.faults.next("api/v1/users/token", { late: 600_000 });
  pictures.faults.next("up", { refuse: "Full" });
  gallery.faults.next("3/image", { refuse: "Full" });
  await page.clock.install();
  await choose(page, [small]);
  await expect.poll(() => video.requests.get("api/v1/users/token")).toBe(1);
  await page.clock.runFor(41_000);
  await page.getByRole("button", { name: "Upload picture 1 again" }).click();
  await page.getByText("All pictures are uploaded").waitFor({ state: "attached" });
});

test("a draft goes on after a reload, and what is taken out leaves no upload behind", async () => {
  const page = await open();
  const small = await photograph(page, 400, 300, 1);
  const { video } = network.hosts;
  video.faults.next("api/v1/images/upload", { late: 60_000 });
  await choose(page, [small]);
  await page.getByRole("progressbar", { name: "Upload of picture 1" }).waitFor();
  const kept = await page.evaluate(() => window.pictureTools.fields.get("Post")?.values ?? []);
  expect(kept).toEqual([expect.stringMatching(/^data:image\/jpeg;base64,/)]);
  await page.getByRole("button", { name: "Remove picture 1" }).click();
  expect(await settled(page)).toEqual([]);
  expect(await page.evaluate(() => document.activeElement?.textContent?.trim())).toBe(
    "Drop pictures here or choose some",
  );

  const later = await open({}, ["http://localhost/a.png", ...kept, ...kept]);
  expect(await later.evaluate(() => window.pictureTools.fields.get("Post")?.values.length)).toBe(3);
  const address: unknown = expect.stringMatching(/^http:.+\.jpg$/);
  expect(await settled(later)).toEqual(["http://localhost/a.png", address, address]);
});

test("pictures come by paste and drop, words stay words, and other files are refused with a reason", async () => {
  const page = await open();
  const count = () => page.getByRole("button", { name: /Remove picture/ }).count();
  const field = page.getByRole("group", { name: "Post" });
  const hand = (kind: "paste" | "drop", name: string, text = "") =>
    field.evaluate(
      async (el, [type, fileName, words]) => {
        const data = new DataTransfer();
        const picture = await window.pictureTools.photograph(40, 30, "image/png");
        data.items.add(new File([picture], fileName, { type: fileName.endsWith("txt") ? "text/plain" : "image/png" }));
        if (words) data.setData("text/plain", words);
        const about = { bubbles: true, cancelable: true };
        const event =
          type === "paste"
            ? new ClipboardEvent(type, { ...about, clipboardData: data })
            : new DragEvent(type, { ...about, dataTransfer: data });
        return !el.dispatchEvent(event);
      },
      [kind, name, text] as const,
    );
  expect([await hand("paste", "image.png"), await hand("drop", "IMAGE.PNG")]).toEqual([true, true]);
  expect(await hand("paste", "table.png", "1 2 3")).toBe(false);
  await expect.poll(count).toBe(2);
  expect(await hand("drop", "words.txt")).toBe(true);
  await page.getByText("Invalid picture format. Only png and jpeg are allowed").waitFor();
  await choose(page, [Buffer.from("no picture")], "broken.jpg");
  await page.getByText("We can't read the picture broken.jpg").waitFor();
  await choose(
    page,
    Array.from({ length: 9 }, () => Buffer.from("GIF8")),
    "many.gif",
  );
  await page.getByText("You are allowed a maximum of 10 images").waitFor();
  await expect.poll(count).toBe(2);
});

test("a picture that needs a shape of its own meets the editor first; until the new one is ready the old one stays", async () => {
  const page = await openGallery();
  const found = await page.evaluate(async () => {
    const { add, photograph: take, toDataURL } = window.pictureTools;
    const [old, cropped] = [await toDataURL(await take(30, 10)), await toDataURL(await take(20, 20))];
    const answers = [undefined, cropped];
    const field = add("Face", { single: true, editFirst: true, edit: () => Promise.resolve(answers.shift()) }, [old]);
    const widths: number[] = [];
    for (const width of [40, 50]) {
      field.add([new File([await take(width, 10)], "face.png")]);
      const [value = ""] = await field.settled();
      const picture = await createImageBitmap(await (await fetch(value)).blob());
      widths.push(field.values.length, picture.width);
    }
    return widths;
  });
  expect(found).toEqual([1, 30, 1, 20]);
});

test.each([
  { theme: "" },
  { theme: "gray" },
  { theme: "black", touch: true },
  { theme: "", touch: true, viewport: { width: 320, height: 640 } },
] as const)("every state shuts nobody out and fits: %o", async (look) => {
  const page = await openGallery({ ...look, reducedMotion: "reduce" });
  await page.evaluate(() => window.pictureTools.showAll());
  await expectAccessible(page);
});
