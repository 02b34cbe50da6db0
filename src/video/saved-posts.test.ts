// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../app/testing";
import type { OwnFile, OwnFiles } from "../page/shell";
import { pShare } from "../payloads/shown-post";
import { pictureAddress } from "../ui/pictures";
import { SavedPosts } from "./saved-posts";

/** The phone's folder for the application. */
class FakeFiles implements OwnFiles {
  readonly files = new Map<string, string>();
  isBroken = false;

  async list(folder: string): Promise<readonly OwnFile[]> {
    const paths = [...this.files.keys()].filter((path) => path.startsWith(`${folder}/`));
    const names = new Set(paths.map((path) => path.slice(folder.length + 1).split("/")[0] ?? ""));
    return [...names].map((name) => ({
      name,
      isFolder: !this.files.has(`${folder}/${name}`),
      url: `file:///${folder}/${name}`,
    }));
  }

  async read(path: string): Promise<string> {
    const words = this.files.get(path);
    if (words === undefined) throw new Error("No such file");
    return words;
  }

  async load(path: string): Promise<Blob> {
    return new Blob([await this.read(path)]);
  }

  async write(path: string, words: string): Promise<void> {
    this.files.set(path, words);
  }

  async download(address: string, path: string, progress?: (done: number) => void): Promise<string> {
    progress?.(0.5);
    this.files.set(path, address);
    if (this.isBroken && progress) throw new Error("The line is gone");
    return `file:///${path}`;
  }

  async remove(folder: string): Promise<void> {
    for (const path of this.files.keys()) if (path.startsWith(`${folder}/`)) this.files.delete(path);
  }
}

type App = Awaited<ReturnType<typeof testApplication>>["app"];

async function firstPost(app: App, type?: "video" | "audio"): Promise<pShare> {
  const { posts } = await app.sdk.node.shares.historical({ count: 30, ...(type && { type }) });
  const post = posts.find(({ url }) => !type || url.startsWith("peertube://localhost"));
  if (!post) throw new Error("There is no such post");
  return post;
}

test("a saved post can be read after a reload, whoever is signed in; one for which there is no room is refused", async () => {
  const { app, close } = await testApplication({ as: "Nora Vance" });
  const post = await firstPost(app);
  const { localshares } = app.sdk;
  await localshares.saveShare(post, { hasMedia: false });
  await expect(localshares.saveShare(post)).rejects.toMatchObject({ code: "Saved" });
  const large = pShare.from({ ...post.export(), txid: "f00", m: "x".repeat(2_000_000) });
  await expect(localshares.saveShare(large)).rejects.toMatchObject({ code: "storage" });
  expect(await localshares.status("f00")).toBe("cansave");
  close();

  const { app: next, network } = await testApplication();
  network.proxy.faults.next("getrawtransactionwithmessagebyid", { refuse: -32603 }, 9);
  await expect(next.zsdk.share.load(post.txid)).rejects.toMatchObject({ code: -32603 });
  expect((await next.sdk.node.shares.getbyid(post.txid)).map(({ txid }) => txid)).toEqual([post.txid]);
  const txids = await next.sdk.localshares.getShareIds();
  const { posts } = await next.sdk.node.shares.getsavedbyids({ txids });
  expect(posts.map(({ txid, message, caption }) => [txid, message, caption])).toEqual([
    [post.txid, post.message, post.caption],
  ]);
  expect(next.zsdk.userInfo.getShortForm(post.address).name).not.toBe("");
  await next.sdk.localshares.deleteShare(post.txid);
  expect(Object.keys(localStorage).filter((key) => key.startsWith("saved2_"))).toEqual([]);
});

test("what one tab has saved stays when another one fails to save the same post", async () => {
  const { app } = await testApplication();
  const post = await firstPost(app);
  const other = new SavedPosts(app, new Map());
  await other.init();
  await app.sdk.localshares.saveShare(post, { hasMedia: false });
  const large = pShare.from({ ...post.export(), m: "x".repeat(2_000_000) });
  await expect(other.saveShare(large, { hasMedia: false })).rejects.toMatchObject({ code: "storage" });
  expect((await app.sdk.localshares.getShare(post.txid))?.id).toBe(post.txid);
});

test.for(["video", "audio"] as const)(
  "a phone keeps a post's %s, and nothing of one that was cut off",
  async (type) => {
    const ownFiles = new FakeFiles();
    const { app } = await testApplication({ shell: { kind: "phone", plugins: { ownFiles } } });
    const post = await firstPost(app, type);
    const { localshares } = app.sdk;
    const { uuid, streamingPlaylists } = await localshares.details(post);
    const resolutionId = streamingPlaylists?.[0]?.files?.[0]?.resolution.id ?? 0;
    ownFiles.isBroken = true;
    await expect(localshares.saveShare(post, { resolutionId })).rejects.toThrow("The line is gone");
    expect([ownFiles.files.size, await localshares.status(post.txid)]).toEqual([0, "cansave"]);

    ownFiles.isBroken = false;
    const states: string[] = [];
    localshares.changed.set("test", (_, state) => states.push(state));
    await localshares.saveShare(post, { resolutionId });
    await expect.poll(() => states).toEqual(["saving", "saved"]);
    const src = `file:///posts/${post.txid}/videos/${uuid}/${resolutionId}.mp4`;
    expect(await localshares.film(post.txid, uuid)).toMatchObject({ localVideo: { src } });
    expect(await localshares.film(post.txid, "another")).toBeUndefined();
  },
);

test("pictures that don't come keep their addresses, unless nobody answers; an article's own aren't its post's", async () => {
  const ownFiles = new FakeFiles();
  const { app, network } = await testApplication({ shell: { kind: "phone", plugins: { ownFiles } } });
  const { localshares } = app.sdk;
  const { posts } = await app.sdk.node.shares.historical({ count: 30 });
  const [cover = "", inside = ""] = posts.flatMap(({ images }) => images);
  const gone = cover.replace(/\/[^/]*$/, "/gone.png");
  const drawing = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'/>";
  const image = (url: string) => ({ type: "image", data: { file: { url: encodeURIComponent(url) } } });
  const article = pShare.from({
    ...posts[0]?.export(),
    txid: "f00",
    u: "",
    i: [cover, drawing],
    s: { v: "a", version: 2 },
    m: { version: 2, blocks: [cover, inside, gone].map(image) },
  });
  const { faults } = network.proxy;
  faults.next("getnodeinfo", { refuse: 500 }, 99);
  await expect(localshares.saveShare(article)).rejects.toMatchObject({ code: "network" });
  expect([...ownFiles.files]).toEqual([]);
  faults.forget();
  await localshares.saveShare(article);
  const kept = await localshares.getShare("f00");
  expect(kept?.share["i"]).toEqual([cover, drawing]);
  expect(pictureAddress(drawing)).toBe("");
  expect([cover, inside, gone].map((address) => pictureAddress(address).slice(0, 5))).toEqual([
    "data:",
    "data:",
    gone.slice(0, 5),
  ]);
});

test("what a phone's application has left half written is gone at its next start", async () => {
  const ownFiles = new FakeFiles();
  const { app, close } = await testApplication({ shell: { kind: "phone", plugins: { ownFiles } } });
  const post = await firstPost(app);
  await app.sdk.localshares.saveShare(post);
  const whole = [...ownFiles.files.keys()];
  close();
  ownFiles.files.set("posts/film/videos/a/720.mp4", "half");
  ownFiles.files.set("posts/words/share.json", '{"id": "words", "sha');
  const { app: next } = await testApplication({ shell: { kind: "phone", plugins: { ownFiles } } });
  expect(await next.sdk.localshares.getShareIds()).toEqual([post.txid]);
  expect([...ownFiles.files.keys()]).toEqual(whole);
});
