/** What only the phone's shell can do, with its plugins played by `fake-phone.ts`. */
import { readFile } from "node:fs/promises";
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { transformWithOxc } from "vite";
import type { Network } from "../localnet/network";
import { atRest, openPage } from "./browser";
import type { FakePhone } from "./fake-phone";
import { filmsIn, openNetwork, personCalled } from "./network";

declare const phone: FakePhone;

let network: Network;
let page: Page;

beforeEach(async () => {
  network = await openNetwork("product");
  const { code } = await transformWithOxc(await readFile("tests/fake-phone.ts", "utf8"), "fake-phone.ts");
  page = await openPage("about:blank", { touch: true });
  // No store looks after it
  const begin = `const phone = new FakePhone(); phone.answers["packages.installer"] = "";`;
  const shell = `${code.replaceAll(/^export /gm, "")}; ${begin} Object.assign(globalThis, { phone, corvellaShell: phone });`;
  await page.addInitScript(`{ ${shell} }`);
});
afterEach(async () => {
  await page.close();
  await network.close();
});

test("a newer release is offered, fetched and installed", async () => {
  const { releases } = network.hosts;
  const { version } = releases;
  releases.version = "9.1.0";
  try {
    await page.goto(network.address);
    await page.getByRole("button", { name: "Install now" }).click();
    await page.getByRole("button", { name: "Downloaded", exact: true }).waitFor();
    const calls = await page.evaluate(() =>
      phone.calls().filter((call) => /^packages\.(?:download|install)\(/.test(call)),
    );
    expect(calls).toEqual([expect.stringContaining("/files/corvella.apk"), "packages.install()"]);
  } finally {
    releases.version = version;
  }
});

test("pictures from the library and the camera stand in a post", async () => {
  const gallery = await openGallery("Low water #river, #harbour ");
  await gallery.getByRole("button", { name: "Picture 2", exact: true }).click();
  await gallery.getByRole("button", { name: "Camera", exact: true }).click();
  await gallery.getByRole("button", { name: "Take a picture" }).click();
  await gallery.getByRole("button", { name: "Use this picture" }).click();
  await gallery.getByRole("button", { name: "Use selected" }).click();
  await gallery.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Remove picture 2" }).waitFor();
  await page.getByRole("button", { name: "Post", exact: true }).click();
  const post = page.locator(".feed article").filter({ hasText: "Low water" });
  await expect.poll(() => post.locator("img:not(.avatar *)").count()).toBeGreaterThan(1);
});

test("marked pictures stay marked when somebody lets the application see more of them", async () => {
  await page.addInitScript(() => {
    phone.answers["photoLibrary.request"] = "limited";
    phone.answers["photoLibrary.read"] = Array.from({ length: 300 }, (_, place) => ({ id: String(place) }));
  });
  const gallery = await openGallery("Low water");
  await gallery.getByRole("button", { name: "Picture 2", exact: true }).click();
  // Much further down than what shows at first
  for (const number of [40, 80, 120, 160])
    await gallery.getByRole("button", { name: `Picture ${number}`, exact: true }).scrollIntoViewIfNeeded();
  await gallery.getByRole("button", { name: "Picture 170", exact: true }).click();
  await gallery.getByRole("button", { name: "Select more photos" }).click();
  await gallery.getByRole("button", { name: "Use selected" }).click();
  await gallery.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Remove picture 2" }).waitFor();
});

test("a film on the full screen has the phone to itself, and gives it back also when it is taken away", async () => {
  const told: string[] = [];
  const hears = async (...calls: readonly string[]) => {
    const heard = async () => (told.push(...(await page.evaluate(() => phone.calls()))), told);
    await expect.poll(heard).toEqual(expect.arrayContaining([...calls]));
    told.length = 0;
  };
  const fill = async () => {
    await page.getByRole("button", { name: "Full screen", exact: true }).press("Enter");
    await hears("orientation.unlock()", "statusBar.hide()", "keepAwake.on()");
  };
  const given = ['orientation.lock("portrait")', "statusBar.show()", "keepAwake.off()"];
  await page.goto(network.address);
  await page.locator('a[href*="video=1"]').filter({ visible: true }).first().click();
  await page.waitForURL(/video=1/);
  await page.getByRole("button", { name: "Play the video" }).nth(2).click();
  await page.locator("video").evaluate((video: HTMLVideoElement) => (video.loop = true));
  const position = await atRest(() => page.evaluate(() => scrollY));
  await fill();
  // As a phone that turns does
  await page.evaluate(() => scrollBy(0, 50));
  await page.getByRole("button", { name: "Leave full screen" }).press("Enter");
  await hears(...given);
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(position);

  await fill();
  await page.goBack();
  await hears(...given);
  await expect.poll(() => atRest(() => page.evaluate(() => scrollY))).toBe(0);
});

test("the system's small picture shows the film and nothing else", async () => {
  await page.goto(network.address);
  await page.getByRole("link", { name: "Video", exact: true }).first().click();
  await page.locator(`[data-film="${filmsIn(network)[0]?.txid}"]`).click();
  const isPlaying = (film: Locator) =>
    expect.poll(() => film.evaluate((video: HTMLVideoElement) => !video.paused && video.currentTime > 0)).toBe(true);
  await isPlaying(page.locator("video"));
  await page.getByRole("button", { name: "Small window" }).press("Enter");
  const small = page.getByRole("dialog", { name: "Small window" });
  const film = small.locator("video");
  await isPlaying(film);
  await page.evaluate(() => {
    document.dispatchEvent(new Event("pause"));
    phone.say("pictureInPicture.onChange", "true");
  });
  const size = { width: 260, height: 146 };
  await page.setViewportSize(size);
  await expect.poll(() => film.boundingBox()).toEqual({ x: 0, y: 0, ...size });
  expect(await small.getByRole("button").count()).toBe(0);
  await page.evaluate(() => phone.say("pictureInPicture.onChange", "false"));
  await page.setViewportSize({ width: 390, height: 844 });
  await small.getByRole("button", { name: "Open in full" }).waitFor();
  expect((await film.boundingBox())?.width).toBeLessThan(size.width);
  expect(await page.evaluate(() => visualViewport?.scale)).toBe(1);
});

/** For a new post with these words. */
async function openGallery(words: string): Promise<Locator> {
  await page.goto(network.address);
  await page.locator("#navigationWrapper").getByText("Sign in").click();
  await page.getByLabel("Your Private Login Key").fill(personCalled("Nora Vance", network).phrase ?? "");
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.locator("#navigationWrapper").getByRole("button", { name: "New post" }).click();
  await page.getByRole("textbox", { name: "What's new?" }).fill(words);
  await page.getByRole("button", { name: "Add pictures" }).first().click();
  return page.getByRole("dialog", { name: "Image gallery" });
}
