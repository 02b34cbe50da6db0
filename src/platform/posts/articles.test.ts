// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import type { Application } from "../../frame/application";
import { openDeviceStorage, type DeviceStorage } from "../../page/device-storage";
import { record } from "../../payloads/reading";
import { Share } from "../../payloads/share";
import type { Outcome } from "../../queue/orders";
import { idAfter, timeAfter, type ArticleDraft } from "./article-draft";
import { isNewsOf } from "./article-notes";
import ArticlesService from "./articles.service";
import { giveBackArticles } from "./refused-posts";

test("an article is a draft again once the network has refused it, though the page went in that moment, and no other", async () => {
  const acts: Readonly<Record<string, { outcome: Outcome; act?: string }>> = {
    sent: { outcome: { status: "sent", txid: "1", actionId: "sent" } },
    "on its way": { outcome: { status: "unclear", actionId: "on its way" }, act: "relay" },
    refused: { outcome: { status: "refused", code: 5, actionId: "refused" } },
    "lost by the nodes": { outcome: { status: "unclear", actionId: "lost by the nodes" }, act: "rejected" },
  };
  const told: unknown[] = [];
  const app = {
    user: { address: { value: "nora" } },
    deviceStorage: openDeviceStorage(() => localStorage),
    localization: { key: "en", e: (key: string) => key, more: () => Promise.resolve() },
    widgets: { sitemessage: (words: unknown) => told.push(words) },
    Actions: { getActionById: (id: string) => (acts[id]?.act ? { status: acts[id].act } : null) },
    sdk: {
      orders: {
        findAll: (start: string) =>
          Promise.resolve(
            new Map(
              Object.entries(acts).flatMap(([id, { outcome }]) =>
                `article-${id}`.startsWith(start) ? [[`article-${id}`, outcome] as const] : [],
              ),
            ),
          ),
      },
    },
  };
  const articles = new ArticlesService(app as unknown as Application);
  Object.assign(app.sdk, { articles });
  for (const id of Object.keys(acts)) {
    const content = { blocks: [{ type: "paragraph", data: { text: "The ferryman waits" } }] };
    await articles.note({ ...(await articles.empty()), id, caption: { value: id }, content, txid: id });
  }
  expect((await articles.getlist()).map(({ id }) => id)).toEqual(["refused", "lost by the nodes"]);

  // The queue forgets it after a day
  for (const _ of [1, 2]) await giveBackArticles(app as unknown as Application);
  expect((await articles.getbyid("refused"))?.txid).toBe(undefined);
  expect(told).toEqual(["articleGivenBack"]);
});

test("an article that went out with other words after a refusal stays published", async () => {
  const acts = new Map<string, Outcome>([
    ["article-1-first", { status: "refused", code: 5, actionId: "article-1-first.1-a" }],
    ["article-1-second", { status: "sent", txid: "2", actionId: "article-1-second.1-b" }],
  ]);
  const app = {
    user: { address: { value: "ines" } },
    deviceStorage: openDeviceStorage(() => localStorage),
    Actions: { getActionById: () => null },
    sdk: { orders: { findAll: () => Promise.resolve(acts) } },
    localization: { key: "en" },
  };
  const articles = new ArticlesService(app as unknown as Application);
  await articles.note({ ...(await articles.empty()), id: "1", txid: "2" });
  expect(await articles.giveback("article-1-first.1-a")).toBe(false);
  expect((await articles.getbyid("1"))?.txid).toBe("2");
});

test("what two windows have made of one published article is there twice: where it is changed, and among the drafts", async () => {
  const app = { user: { address: { value: "wren" } }, localization: { key: "en" } };
  const sdk = { orders: { findAll: () => Promise.resolve(new Map()) } };
  const windowOf = () =>
    new ArticlesService({
      ...app,
      sdk,
      deviceStorage: openDeviceStorage(() => localStorage),
    } as unknown as Application);
  const [here, there] = [windowOf(), windowOf()];
  const change = { ...(await here.empty()), id: "1", editing: "1", caption: { value: "Here" }, time: "1" };
  await there.note({ ...change, caption: { value: "There" }, time: "2" });
  expect(await here.noteagain(change)).toBe(false);
  await here.note({ ...change, id: "2" });
  expect((await here.getlist()).map(({ caption }) => caption.value)).toEqual(["Here"]);
  expect((await here.getbyid("1"))?.caption.value).toBe("There");
});

test("an article without room waits for its author, whoever is signed in meanwhile", async () => {
  vi.useFakeTimers();
  const memory = new Map<string, string>();
  let isFull = true;
  const place = {
    getItem: (key: string) => memory.get(key) ?? null,
    removeItem: (key: string) => void memory.delete(key),
    setItem(key: string, value: string) {
      if (isFull) throw new Error("full");
      memory.set(key, value);
    },
  } as unknown as Storage;
  const address = { value: "ayla" };
  const app = { user: { address }, deviceStorage: openDeviceStorage(() => place), localization: { key: "en" } };
  const articles = new ArticlesService(app as unknown as Application);
  const draft = { ...(await articles.empty()), time: "1" };
  await expect(articles.note(draft)).rejects.toThrow("notkept");
  void articles.hold(draft, "ayla");
  address.value = "bram";
  isFull = false;
  await vi.advanceTimersByTimeAsync(20_000);
  expect([...memory.keys()]).toEqual([]);
  address.value = "ayla";
  await vi.advanceTimersByTimeAsync(10_000);
  expect([...memory.keys()]).toEqual([`aylaarticle ${draft.id}`]);
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test.each([
  ["the letter it shows", { whole: "1", last: "3" }, { last: "3" }, false],
  ["an earlier letter, heard late", { whole: "1", last: "3" }, { last: "2" }, false],
  ["an earlier letter of one in the list", { last: "3" }, { last: "2" }, false],
  ["an earlier whole", { whole: "3" }, { whole: "2" }, false],
  ["a later letter", { whole: "1", last: "4" }, { last: "4" }, true],
  ["an earlier letter, while a later one is there", { whole: "1", last: "5" }, { last: "4" }, true],
  ["a later whole, while the letters before it are still there", { whole: "4", last: "3" }, { whole: "4" }, true],
])("a window that shows an article of time 3 hears of %s", async (_, stored, told, isNews) => {
  localStorage.clear();
  const noted = (time: string) => JSON.stringify({ since: "1", time });
  const keyOf = (part: string) => `noraarticle 7${part === "last" ? " last" : ""}`;
  for (const [part, time] of Object.entries(stored)) localStorage.setItem(keyOf(part), noted(time));
  const [[part, time] = ["", ""]] = Object.entries(told);
  const event = { key: keyOf(part), newValue: noted(time), storageArea: localStorage } as unknown as StorageEvent;
  const app = { localization: { key: "en" }, user: { address: { value: "nora" } } } as unknown as Application;
  const draft = { ...(await new ArticlesService(app).empty()), id: "7", time: "3" };
  expect(isNewsOf(event, draft)).toBe(isNews);
});

test("whoever changes a published article finds all they wrote, whatever was published meanwhile", async () => {
  localStorage.clear();
  const articles = new ArticlesService({
    user: { address: { value: "wren" } },
    localization: { key: "en" },
    sdk: { orders: { findAll: () => Promise.resolve(new Map()) }, imageUploader: {} },
    Actions: { addActionAndSendIfCan: () => Promise.resolve({ id: "act" }) },
    deviceStorage: openDeviceStorage(() => localStorage),
  } as unknown as Application);
  const contentOf = (...texts: string[]) => ({
    version: "1",
    blocks: texts.map((text) => ({ type: "paragraph", data: { text } })),
  });
  const published = (text: string) => {
    const post = new Share("en");
    post.import({ caption: "Ferries", message: JSON.stringify(contentOf(text)), tags: ["river"] });
    post.aliasid = "1";
    return post;
  };
  const now = () => new Date().toISOString();
  const change = { ...(await articles.toedit(published("Old"))), content: contentOf("New"), time: now() };
  await articles.note(change);
  await articles.publish(change, "wren");

  // The nodes don't show the change yet
  const again = await articles.toedit(published("Old"));
  expect(again).toMatchObject({ content: contentOf("New") });
  expect(again.txid).toBe(undefined);
  await articles.note({ ...again, content: contentOf("Newer"), time: now() });
  // It was changed elsewhere
  expect(await articles.toedit(published("Of the phone"))).toMatchObject({ content: contentOf("Of the phone") });
  expect(await articles.toedit(published("Of the phone again"))).toMatchObject({
    content: contentOf("Of the phone again"),
  });
  expect((await articles.getlist()).map(({ content }) => content)).toEqual([contentOf("Newer")]);
});

test("a letter in a part that another window has just removed comes last", async () => {
  localStorage.clear();
  const windowOf = () =>
    new ArticlesService({
      user: { address: { value: "wren" } },
      localization: { key: "en" },
      deviceStorage: openDeviceStorage(() => localStorage),
    } as unknown as Application);
  const [here, there] = [windowOf(), windowOf()];
  const [one, two, more] = ["One", "Two", "Two more"].map((text) => ({ type: "paragraph", data: { text } }) as const);
  if (!one || !two || !more) throw new Error("No parts");
  const draft = { ...(await here.empty()), id: "1" };
  await here.note({ ...draft, content: { blocks: [one, one, two] }, time: "1" });
  await there.note({ ...draft, content: { blocks: [one] }, time: "2" });
  await here.note({ ...draft, content: { blocks: [one, one, more] }, time: "3" });
  expect((await there.getbyid("1"))?.content?.blocks).toEqual([one, more]);
});

type Write = (words: string) => ArticleDraft;

/** Two windows with one article, which the first publishes. */
async function publishBeside(
  during: { sending?: (write: Write) => void; settingApart?: (write: Write) => void },
  hasWritten = false,
) {
  localStorage.clear();
  const outcomes = new Map<string, Outcome>();
  const orders = {
    find: (id: string) => Promise.resolve(outcomes.get(id)),
    findAll: (start: string) => Promise.resolve(new Map([...outcomes].filter(([id]) => id.startsWith(start)))),
    pay({ id }: { readonly id: string }) {
      during.sending?.(write);
      outcomes.set(id, { status: "sent", txid: "1", actionId: id });
      return Promise.resolve(outcomes.get(id));
    },
  };
  const storage = openDeviceStorage(() => localStorage);
  const setItem = (key: string, value: string) => {
    if (key.startsWith("wrenarticle ") && !key.includes(first.id)) during.settingApart?.(write);
    return storage.setItem(key, value);
  };
  const windowOf = (deviceStorage: DeviceStorage) =>
    new ArticlesService({
      user: { address: { value: "wren" } },
      localization: { key: "en" },
      sdk: { orders, imageUploader: {} },
      Actions: { getActionById: () => null },
      deviceStorage,
    } as unknown as Application);
  const here = windowOf(Object.create(storage, { setItem: { value: setItem } }) as DeviceStorage);
  const there = windowOf(storage);
  const withWords = (draft: ArticleDraft, words: string) => ({
    ...draft,
    content: { blocks: [{ type: "paragraph", data: { text: words } }] },
    time: timeAfter(draft),
  });
  const first = withWords({ ...(await here.empty()), caption: { value: "Ferries" } }, "Sent");
  let last = first;
  const write: Write = (words) => {
    last = withWords(last, words);
    void there.note(last);
    return last;
  };
  await here.note(first);
  await here.save(first);
  // From then on it notes single letters
  if (hasWritten) await there.note(first);
  const published = await here.publish(first, "wren");
  const read = async () => (await here.getlist()).map(({ content }) => record(content?.blocks?.[0]?.data)["text"]);
  return { there, write, read, ownId: idAfter({ ...first, time: published }), forget: () => outcomes.clear() };
}

test("what another window writes while an article is being published is a draft, to the last letter", async () => {
  const letters = ["b", "c"];
  const settingApart = (write: Write) => letters.length > 0 && write(`Sent, a${letters.shift()}`);
  const { read, forget } = await publishBeside({ sending: (write) => write("Sent, a"), settingApart });
  expect(await read()).toEqual(["Sent, ac"]);
  forget();
  expect(await read()).toEqual(["Sent, ac"]);
});

test.each([
  ["all it shows", false],
  ["single letters", true],
])(
  "a window that notes %s and hasn't heard that its article is published loses nothing, and doesn't undo that",
  async (_, hasWritten) => {
    const { there, write, read, ownId, forget } = await publishBeside({}, hasWritten);
    const letter = write("Sent, a");
    await there.save(letter);
    // That window may go at once
    expect(await read()).toEqual(["Sent, a"]);
    await there.note({ ...letter, id: ownId });
    await there.forgetlate(letter);
    forget();
    expect(await read()).toEqual(["Sent, a"]);
  },
);
