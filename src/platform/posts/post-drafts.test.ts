// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../../base/scope";
import { ModuleSettings } from "../../frame/module-settings";
import { openDeviceStorage } from "../../page/device-storage";
import { fingerprint } from "../../payloads/digest";
import { pComment } from "../../payloads/shown-comment";
import { Drafts } from "./comment-drafts";
import { orderOf, PostDrafts } from "./post-drafts";

/** The device's store of pictures, which may take its time. */
const pictures = vi.hoisted(() => ({ kept: Promise.resolve(), stored: [] as string[] }));
vi.mock("../../page/kept-pictures", () => ({
  keepPictures: () => pictures.kept,
  keptPictures: () => Promise.resolve(pictures.stored),
  keepFiles: () => Promise.resolve(),
}));

const memory = new Map<string, string>();
const place = {
  getItem: (key: string) => memory.get(key) ?? null,
  setItem: (key: string, value: string) => void memory.set(key, value),
} as Storage;

/** As another window has them. */
const settingsOfWindow = () =>
  new ModuleSettings(
    "corvella",
    openDeviceStorage(() => place),
  );
const draftsOf = (author: string) => new PostDrafts(settingsOfWindow(), author);
const post = (message: string) => ({ message, txidRepost: "", images: [] });

beforeEach(() => memory.clear());

test("a refused post comes back once, after what its writer is at", async () => {
  const drafts = draftsOf("nora");
  const words = () => draftsOf("nora").get()?.["message"];
  // Refused at once, it stands where it was written
  await drafts.put(post("one #river "));
  expect([drafts.giveBack(post("one #river"), "act 1"), words()]).toEqual([false, "one #river "]);
  drafts.drop();
  // Each start hears of it again
  expect([drafts.giveBack(post("one #river"), "act 1"), words()]).toEqual([false, undefined]);

  await drafts.put(post("two"));
  expect([drafts.giveBack(post("three"), "act 2"), words()]).toEqual([true, "two"]);
  expect(draftsOf("nora").giveBack(post("three"), "act 2")).toBe(false);
  drafts.drop();
  expect(words()).toBe("three");
  drafts.drop();
  expect(words()).toBe(undefined);

  // Many a post has no words but in its title or its poll
  const titles = { ...post(""), caption: "Ferry film", poll: { list: ["Yes", "No"] } };
  await drafts.put(post("four"));
  expect(drafts.giveBack(titles, "act 4")).toBe(true);
  drafts.drop();
  expect(draftsOf("nora").get()).toMatchObject(titles);
  drafts.drop();

  // Whoever has deleted all letters writes nothing
  await drafts.put(post(""));
  expect([drafts.giveBack(post("four"), "act 3"), words()]).toEqual([true, "four"]);
});

test("two accounts in two windows have a draft each, also after one of them has sent", async () => {
  await draftsOf("nora").put(post("Nora's"));
  expect(draftsOf("wren").get()).toBe(undefined);
  await draftsOf("wren").put(post("Wren's"));
  draftsOf("nora").drop();
  expect([draftsOf("nora").get(), draftsOf("wren").get()?.["message"]]).toEqual([undefined, "Wren's"]);
});

test("what came back while somebody began to write comes after that", async () => {
  const writer = draftsOf("nora");
  await writer.load();
  draftsOf("nora").giveBack(post("Refused"), "act 1");
  await writer.put(post("N"));
  await writer.put(post("New"));
  expect(draftsOf("nora").get()?.["message"]).toBe("New");
  writer.drop();
  expect(draftsOf("nora").get()?.["message"]).toBe("Refused");
});

test("whatever another window reads while words come back, they are there", async () => {
  const drafts = draftsOf("nora");
  await drafts.put(post("Sent"));
  drafts.giveBack(post("Refused"), "act 1");
  const write = vi.spyOn(place, "setItem");
  drafts.drop();
  drafts.drop();
  drafts.giveBack(post("Refused"), "act 2");
  expect(write.mock.calls.map(([, text]) => text.includes('"Refused"'))).toEqual([true, false, true]);
  write.mockRestore();
});

test("a picture that takes long to be stored takes neither the place of newer words nor brings back what was sent", async () => {
  const [here, there] = [draftsOf("nora"), draftsOf("nora")];
  const putSlowly = async (meanwhile: () => unknown) => {
    let arrive = () => {};
    pictures.kept = new Promise((resolve) => (arrive = resolve));
    const keeping = here.put({ ...post("Look"), images: ["data:image/png,1"] });
    await there.load();
    await meanwhile();
    arrive();
    await keeping;
  };
  await putSlowly(() => there.put(post("Look at this")));
  expect(there.get()).toMatchObject({ message: "Look at this", images: [expect.stringContaining("kept:")] });
  await putSlowly(() => there.drop());
  expect(there.get()).toBe(undefined);
});

test("a refused post is known by its order, though its links were sent in another form", async () => {
  const drafts = draftsOf("nora");
  const draft = { ...post("See https://corvella.example/post?s=1"), order: "7" };
  await drafts.put(draft);
  expect(drafts.giveBack(post("See corvella://post?s=1"), `${orderOf(draft)}.1-first`)).toBe(false);
  drafts.drop();
  expect(drafts.get()).toBe(undefined);
});

test("a refused comment without words comes back once, beside what was written since", async () => {
  const images = ["https://pictures.corvella.example/1.jpg"];
  const refused = pComment.from({ postid: "1", msgparsed: { message: "", images } });
  const drafts = () => new Drafts(settingsOfWindow(), "nora", "1");
  await drafts().put("new", { words: "Later", images: [], coins: 0, order: "1", about: "" });
  // All windows hear of it
  for (const isNews of [true, false]) expect(await drafts().takeBack(refused, (words) => words)).toBe(isNews);
  expect(drafts().get("new")).toMatchObject({ words: "Later", images });
});

test("a page that the browser had put aside hears what was written meanwhile", async () => {
  const here = draftsOf("nora");
  await here.put(post("Old"));
  const scope = new Scope();
  const news = vi.fn();
  here.hear(() => "", here, scope, news);
  const comeBack = () => window.dispatchEvent(Object.assign(new Event("pageshow"), { persisted: true }));
  comeBack();
  expect(news).not.toHaveBeenCalled();
  memory.set("corvellashare", JSON.stringify({ currentShare_v1: { ...post("New"), address: "nora" } }));
  comeBack();
  expect(news).toHaveBeenCalledWith(false);
  scope.close();
});

test("words that are refused while the device is full are written down once there is room, though no field shows them", async () => {
  vi.useFakeTimers();
  const settings = settingsOfWindow();
  const [nora, wren] = [new PostDrafts(settings, "nora"), new PostDrafts(settings, "wren")];
  await nora.put(post("one"));
  const setItem = vi.spyOn(place, "setItem").mockImplementation(() => {
    throw new Error("full");
  });
  nora.giveBack(post("two"), "act 1");
  wren.giveBack(post("three"), "act 2");
  await vi.advanceTimersByTimeAsync(20_000);
  setItem.mockRestore();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(draftsOf("wren").get()).toMatchObject(post("three"));
  draftsOf("nora").drop();
  expect(draftsOf("nora").get()).toMatchObject(post("two"));
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test("pictures of drafts from earlier versions are found", async () => {
  const [known, stranger] = ["data:image/png;base64,AAAA", "data:image/png;base64,BBBB"];
  const images = [`kept:${fingerprint(known)}`, "https://pictures.example/1.png"];
  settingsOfWindow().set("share", "currentShare_v1", { ...post("Look"), images, address: "nora" });
  pictures.stored = [stranger, known];
  expect(await draftsOf("nora").load()).toMatchObject({ message: "Look", images: [known, images[1]] });
  pictures.stored = [];
});
