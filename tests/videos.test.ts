/** Videos on their way to the network's servers, over lines that break. */
import { createHash, randomBytes } from "node:crypto";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import type { Page } from "playwright-core";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import { holdRequests, smallPicture, started, takeProblems, type PageOptions } from "./browser";
import { confirmSent, openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

async function openAsNora(options?: PageOptions): Promise<Page> {
  const page = await openAs("Nora Vance", network, "page404", options);
  // A line that comes back ends the pause before the next try
  await page.addInitScript(() => setInterval(() => window.dispatchEvent(new Event("online")), 100));
  return page;
}

async function add(page: Page, what = "Add a video"): Promise<void> {
  await page.goto(`${network.address}share`);
  await page.getByRole("button", { name: "Add a video" }).click();
  await page.getByRole("menuitem", { name: what }).click();
}

const UPLOADS = "api/v1/videos/upload-resumable";

test("an upload whose line breaks ten times and whose page is reloaded is one whole video, with its link in the post", async () => {
  const { video } = network.hosts;
  const buffer = randomBytes(9_000_000);
  const folder = mkdtempSync(join(tmpdir(), "film-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const film = join(folder, "low-tide.final.mp4");
  writeFileSync(film, buffer);
  const before = video.studio.videos.length;
  const asked = video.requests.get(UPLOADS) ?? 0;
  const page = await openAsNora();
  await add(page);
  // Half of the pieces arrive, and only their answers are lost
  video.faults.next(UPLOADS, { late: 1 }, 3);
  for (const accept of [true, false, true]) video.faults.next(UPLOADS, { lose: true, accept });
  video.faults.next(UPLOADS, { late: 1 });
  video.faults.next(UPLOADS, { late: 60_000, lose: true, accept: true });
  await page.locator(".upload-video-file").setInputFiles(film);
  await page.getByText(/^(?:2|4)\d\.\d%$/).waitFor();
  await expect.poll(() => (video.requests.get(UPLOADS) ?? 0) - asked).toBe(8);

  await page.reload();
  for (const accept of [false, true, false, true, false, true]) video.faults.next(UPLOADS, { lose: true, accept });
  await add(page);
  await page.getByText("“low-tide.final.mp4” hasn't arrived yet").waitFor();
  await page.locator(".upload-video-file").setInputFiles(film);
  await page.getByRole("button", { name: "Remove the link" }).waitFor();
  const made = video.studio.videos.slice(before);
  const sha256 = createHash("sha256").update(buffer).digest("hex");
  expect(made.map(({ file }) => file)).toEqual([
    { title: basename(film), size: buffer.length, isAudio: false, sha256 },
  ]);
  const draft = await page.evaluate(() => JSON.stringify(localStorage));
  expect(draft).toContain(`peertube://${video.host}/${made[0]?.record.uuid}`);
  expect(draft).not.toContain("resumable_");

  // Its server is done with it, so the post can go, and nothing waits for one any more
  video.studio.preparing = 0;
  const waiting = () => page.evaluate(() => localStorage.getItem("unpostedVideos"));
  expect(await waiting()).toContain(made[0]?.record.uuid);
  await page.getByRole("textbox", { name: "Caption" }).fill("Low tide at five");
  await page.getByRole("textbox", { name: "What's new?" }).fill("The whole harbour in four minutes #river ");
  await page.getByRole("button", { name: "Post", exact: true }).click();
  await expect.poll(() => network.proxy.requests.get("rpc/sendrawtransactionwithmessage")).toBe(1);
  expect(made[0]?.record).toMatchObject({ name: "Low tide at five" });
  await confirmSent(network);
  await expect.poll(waiting).not.toContain(made[0]?.record.uuid);
  takeProblems(page);
});

test("a video takes the place of pictures only where its writer wants it, also of those that came while it was uploaded", async () => {
  const page = await openAsNora();
  await page.goto(`${network.address}share`);
  const addPicture = async (name: string) => {
    const chooser = page.waitForEvent("filechooser");
    await page.getByRole("button", { name: "Add pictures" }).first().click();
    await (await chooser).setFiles(smallPicture(name));
  };
  const pictures = page.locator(".write-pictures .thumb");
  const answer = (question: string, name: string) =>
    page.getByRole("alertdialog").filter({ hasText: question }).getByRole("button", { name }).click();
  await addPicture("fog.png");
  await expect.poll(() => pictures.count()).toBe(1);
  await page.getByRole("button", { name: "Add a video" }).click();
  await page.getByRole("menuitem", { name: "Add a video" }).click();
  await answer("The images attached to the post will be deleted", "Yes");
  const release = await holdRequests(page, /upload-resumable/);
  await page
    .locator(".upload-video-file")
    .setInputFiles({ name: "tide.mp4", mimeType: "video/mp4", buffer: randomBytes(100_000) });
  await page.getByRole("button", { name: "Cancel the upload" }).waitFor();
  // This only puts the window aside
  await page.keyboard.press("Escape");
  await addPicture("ferry.png");
  await expect.poll(() => pictures.count()).toBe(2);
  release();
  await answer("Your video is ready", "No");
  expect(await pictures.count()).toBe(2);
  await page.reload();
  await expect.poll(() => pictures.count()).toBe(2);
  takeProblems(page);
});

test("a video takes the place of a link that stays in the words; what was wrong isn't said once it is right", async () => {
  const page = await openAsNora();
  await page.goto(`${network.address}share`);
  const words = page.getByRole("textbox", { name: "What's new?" });
  await words.fill("More of it at https://films.example/tide #river ");
  await page.locator(".link-card").waitFor();
  await page.getByRole("button", { name: "Add a video" }).click();
  await page.getByRole("menuitem", { name: "Add a video" }).click();
  await page
    .locator(".upload-video-file")
    .setInputFiles({ name: "tide.mp4", mimeType: "video/mp4", buffer: randomBytes(100_000) });
  await page.locator(".link-card").waitFor({ state: "detached" });
  expect(await words.inputValue()).toContain("https://films.example/tide");

  await page.getByRole("textbox", { name: "Caption" }).fill("The tide");
  await page.getByText("Publish later").click();
  await page.getByRole("button", { name: "Post", exact: true }).click();
  const problem = page.getByText("Please select the date and time");
  await problem.waitFor();
  await page.getByText("Publish later").click();
  await problem.waitFor({ state: "detached" });
});

test("a film that still comes from elsewhere keeps no composer closed, and one word goes with it", async () => {
  const { video } = network.hosts;
  const { preparing } = video.studio;
  video.studio.preparing = 60_000;
  onTestFinished(() => void (video.studio.preparing = preparing));
  const page = await openAsNora();
  await add(page);
  await page.getByRole("button", { name: "Import a video from a link" }).click();
  await page.getByRole("dialog").getByRole("textbox").fill("https://films.example/tide.mp4");
  await page.getByRole("button", { name: "Import" }).click();
  await page.getByRole("button", { name: "Remove the link" }).waitFor();
  await page.reload();
  await page.getByRole("textbox", { name: "Caption" }).fill("\u{1f30a}\u{1f30a}");
  await page.getByRole("textbox", { name: "What's new?" }).fill("ok");
  await page.getByPlaceholder(/tags/).fill("river");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Post", exact: true }).click();
  await page.getByText("as soon as the uploaded resources are processed").waitFor();
  await page.goto(`${network.address}author?address=${video.studio.videos.at(-1)?.author.address}`);
  await page
    .locator("article, .card, .post")
    .filter({ hasText: "will soon be sent" })
    .getByText("ok")
    .first()
    .waitFor();
});

test("a file that has gone meanwhile isn't waited for", async () => {
  const folder = mkdtempSync(join(tmpdir(), "film-"));
  const film = join(folder, "gone.mp4");
  writeFileSync(film, randomBytes(9_000_000));
  const page = await openAsNora();
  await add(page);
  const release = await holdRequests(page, /upload-resumable/);
  await page.locator(".upload-video-file").setInputFiles(film);
  await page.getByText(/^\d\.\d%$/).waitFor();
  rmSync(folder, { recursive: true });
  release();
  await page.getByRole("alert").filter({ hasText: "Please choose a video" }).waitFor();
  takeProblems(page);
});

test("a refused account sees why, and can try again; a stream's key is covered until somebody wants to see it", async () => {
  const { video } = network.hosts;
  const page = await openAsNora({ touch: true });
  video.faults.next("api/v1/users/blockChainAuth", { status: 403 });
  await add(page);
  await page.getByRole("heading", { name: "We can't reach the video server" }).waitFor();
  await page.getByRole("button", { name: "Try again" }).click();
  await page.getByText("Upload limit for today").first().waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();

  await page.getByRole("button", { name: "Add a video" }).click();
  await page.getByRole("menuitem", { name: "Add a live stream" }).click();
  const key = page.getByLabel("Stream key", { exact: true });
  expect(await key.getAttribute("type")).toBe("password");
  const { streamKey = "", record } = video.studio.videos.at(-1) ?? {};
  expect(await page.content()).not.toContain(streamKey);
  await page.getByRole("button", { name: "Show the key" }).click();
  await expect.poll(() => key.getAttribute("type")).toBe("text");
  expect(await key.inputValue()).toBe(streamKey);
  await page.getByRole("button", { name: "Go on with the post" }).click();
  await page.getByRole("button", { name: "Remove the link" }).waitFor();
  const stored = await page.evaluate(() => JSON.stringify(localStorage));
  expect(stored).toContain(`${record?.uuid}/stream`);
  expect(stored).not.toContain(streamKey);
});

test("a film that arrives while another window forgets one that is posted isn't forgotten", async () => {
  const [posted, arrived] = ["peertube://films.example/fog", "peertube://films.example/tide"] as const;
  const page = await openAsNora();
  const other = await page.context().newPage();
  await other.goto(`${network.address}page404`);
  await started(other);
  await page.evaluate((film) => window.app.sdk.videos.uploaded(film, true), posted);
  await other.waitForFunction(() => localStorage.getItem("unpostedVideos"));
  const forgetting = other.evaluate(async (film) => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (key === "unpostedVideos") {
        setItem.call(this, "busy", "yes");
        for (const end = Date.now() + 1000; Date.now() < end;);
      }
      setItem.call(this, key, value);
    };
    await window.app.sdk.videos.forgetUnposted(film);
  }, posted);
  await page.waitForFunction(() => localStorage.getItem("busy"));
  await page.evaluate((film) => window.app.sdk.videos.uploaded(film, true), arrived);
  await forgetting;
  await expect.poll(() => page.evaluate(() => window.app.sdk.videos.unposted())).toEqual([arrived]);
});
