// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { bytesToHex } from "../../base/hex-bytes";
import type { Application } from "../../frame/application";
import { ModuleSettings } from "../../frame/module-settings";
import { openDeviceStorage } from "../../page/device-storage";
import { picturesIn } from "../../payloads/article-document";
import { Share } from "../../payloads/share";
import type { Outcome } from "../../queue/orders";
import { timeAfter, type ArticleDraft } from "./article-draft";
import ArticlesService from "./articles.service";
import { giveBackArticles } from "./refused-posts";

const contentOf = (...texts: readonly string[]) => ({
  version: "1",
  blocks: texts.map((text) => ({ type: "paragraph", data: { text } })),
});

test("an article is a draft again once the network has refused it, though the page went in that moment, and no other", async () => {
  const acts: Readonly<Record<string, { outcome: Outcome; act?: string }>> = {
    sent: { outcome: { status: "sent", txid: "1", actionId: "sent" } },
    "on its way": { outcome: { status: "unclear", actionId: "on its way" }, act: "relay" },
    refused: { outcome: { status: "refused", code: 5, actionId: "refused" } },
    "lost by the nodes": { outcome: { status: "unclear", actionId: "lost by the nodes" }, act: "rejected" },
  };
  const told: unknown[] = [];
  const app = {
    user: { address: { value: "nora" }, isItMe: () => true },
    deviceStorage: openDeviceStorage(() => localStorage),
    settings: new ModuleSettings(
      "test",
      openDeviceStorage(() => localStorage),
    ),
    localization: { key: "en", e: (key: string) => key, more: () => Promise.resolve() },
    widgets: { sitemessage: (words: unknown) => told.push(words) },
    Actions: {
      getActionById: (id: string) =>
        acts[id]?.act ? { rejected: acts[id].act === "rejected" ? "actions_rejectedFromNodes" : null } : null,
    },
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

test("an article is among the drafts as soon as there is anything in it, and no earlier", async () => {
  localStorage.clear();
  const articles = new ArticlesService({
    user: { address: { value: "nora" } },
    deviceStorage: openDeviceStorage(() => localStorage),
    localization: { key: "en" },
    sdk: { orders: { findAll: () => Promise.resolve(new Map()) } },
  } as unknown as Application);
  const begun = { title: { caption: { value: "A" } }, words: { content: contentOf("A") }, cover: { cover: "/a.png" } };
  const parts = { ...begun, topic: { tags: ["river"] }, nothing: {} };
  for (const [id, part] of Object.entries(parts)) await articles.note({ ...(await articles.empty()), id, ...part });
  expect((await articles.getlist()).map(({ id }) => id).toSorted()).toEqual(["cover", "title", "topic", "words"]);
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
  const turn = await articles.take(draft.id, () => {});
  void articles.hold(draft, "ayla", turn);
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

test("whoever changes a published article finds all they wrote, whatever was published meanwhile", async () => {
  localStorage.clear();
  const articles = new ArticlesService({
    user: { address: { value: "wren" } },
    localization: { key: "en" },
    sdk: { orders: { findAll: () => Promise.resolve(new Map()) }, imageUploader: {} },
    Actions: { getAccounts: () => new Map(), addActionAndSendIfCan: () => Promise.resolve({ id: "act" }) },
    zsdk: {
      share: {
        load: () => Promise.resolve(),
        get: () => published("Of the phone again"),
        getclear: () => ({ alias: () => Promise.resolve(published("Of the phone again")) }),
      },
    },
    deviceStorage: openDeviceStorage(() => localStorage),
  } as unknown as Application);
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

  // And once more, while it stands in an editor here
  const present = await articles.toedit(published("Of the phone again"));
  expect(await articles.standing(present)).toBe("same");
  expect(await articles.standing({ ...present, visibility: 1 })).toBe("same");
  // Only followers could read it when this change began, and now everybody can
  expect(await articles.standing({ ...present, readers: "1", visibility: "1" })).toBe("changed");
  expect(await articles.standing(again)).toBe("changed");

  // It was published here, and the page went before that was noted
  const last = await articles.toedit(published("Of the phone again"));
  await articles.note({ ...last, content: contentOf("Last"), time: now() });
  expect(await articles.toedit(published("Last"))).toMatchObject({ content: contentOf("Last") });
  expect(await articles.getlist()).toHaveLength(1);
});

test("a change that the network refuses while it stands in an editor again can be sent once more, unchanged", async () => {
  localStorage.clear();
  const sent: unknown[] = [];
  const post = new Share("en");
  const articles = new ArticlesService({
    user: { address: { value: "wren" } },
    localization: { key: "en" },
    sdk: { orders: { findAll: () => Promise.resolve(new Map()) }, imageUploader: {} },
    Actions: {
      getAccounts: () => new Map(),
      addActionAndSendIfCan: () => Promise.resolve({ id: `act ${sent.push(1)}` }),
    },
    zsdk: { share: { get: () => post.alias() } },
    deviceStorage: openDeviceStorage(() => localStorage),
  } as unknown as Application);
  post.import({ caption: "Ferries", message: JSON.stringify(contentOf("Old")), tags: ["river"] });
  post.aliasid = "1";
  const change = { ...(await articles.toedit(post)), content: contentOf("New"), time: new Date().toISOString() };
  await articles.publish(change, "wren");
  const again = await articles.toedit(post);
  await expect(articles.publish(again, "wren")).rejects.toThrow("art_nothingchange");
  expect(await articles.giveback("act 1")).toBe(true);
  await articles.publish(again, "wren");
  expect(sent).toHaveLength(2);

  // Who may read it is a change, too
  await articles.publish({ ...(await articles.toedit(post)), visibility: 1 }, "wren");
  expect(sent).toHaveLength(3);
  // Which counts is the published one: it may have been changed elsewhere since
  post.message.set(JSON.stringify(contentOf("New")));
  expect(await articles.toedit(post)).toMatchObject({ content: contentOf("New"), visibility: "0" });
});

test("letters that are typed while the draft goes into the list are there after a reload, and so are all that follow", async () => {
  localStorage.clear();
  const app = {
    user: { address: { value: "nora" } },
    deviceStorage: openDeviceStorage(() => localStorage),
    localization: { key: "en" },
    sdk: { orders: { findAll: () => Promise.resolve(new Map()) } },
  } as unknown as Application;
  const articles = new ArticlesService(app);
  const begun = { ...(await articles.empty()), caption: { value: "Ferries" }, content: contentOf("One") };
  const written = (text: string, time: string) => ({ ...begun, content: contentOf(text), time });
  await articles.note(written("One", "1"));
  await articles.save(written("One", "1"));
  await articles.note(written("One, two", "2"));
  const saving = articles.save(written("One, two", "2"));
  await articles.note(written("One, two, three", "3"));
  await saving;
  await articles.note(written("One, two, three, four", "4"));
  await articles.save(written("One, two, three, four", "4"));
  const reloaded = new ArticlesService(app);
  expect((await reloaded.getbyid(begun.id))?.content).toEqual(contentOf("One, two, three, four"));
});

test("articles that were published without a connection come back whole, however late the network refuses them", async () => {
  localStorage.clear();
  const ids = ["one", "two"];
  const refused = ids.map(
    (id) => [`article-${id}-x`, { status: "refused", code: "late", actionId: `article-${id}-x.1-a` }] as const,
  );
  const findAll = (start: string) => Promise.resolve(new Map(refused.filter(([order]) => order.startsWith(start))));
  const app = {
    user: { address: { value: "nora" }, isItMe: () => true },
    deviceStorage: openDeviceStorage(() => localStorage),
    settings: new ModuleSettings(
      "test",
      openDeviceStorage(() => localStorage),
    ),
    localization: { key: "en", e: (key: string) => key, more: () => Promise.resolve() },
    widgets: { sitemessage: () => {} },
    Actions: { getActionById: () => null },
    sdk: { orders: { findAll } },
  };
  const articles = new ArticlesService(app as unknown as Application);
  Object.assign(app.sdk, { articles });
  for (const id of ids) {
    const ptime = Math.floor(Date.now() / 1000) - 2 * 86_400;
    const published = { ...(await articles.empty()), id, caption: { value: id }, content: contentOf(id), ptime };
    await articles.note({ ...published, txid: `article-${id}-x.1-a` });
    await articles.save({ ...published, txid: `article-${id}-x.1-a` });
  }
  await giveBackArticles(app as unknown as Application);
  for (const id of ids) expect((await articles.getbyid(id))?.content).toEqual(contentOf(id));
});

test("two articles may be published at once, and each has the addresses of its own pictures", async () => {
  localStorage.clear();
  const uploads = new Map<string, (address: string) => void>();
  const upload = (picture: string) => new Promise<string>((done) => uploads.set(picture, done));
  const articles = new ArticlesService({
    user: { address: { value: "wren" } },
    localization: { key: "en" },
    sdk: {
      orders: {
        findAll: () => Promise.resolve(new Map()),
        find: () => Promise.resolve(undefined),
        pay: () => Promise.resolve({ status: "sent", txid: "1", actionId: "1" }),
      },
      imageUploader: { upload },
    },
    Actions: { getActionById: () => null },
    deviceStorage: openDeviceStorage(() => localStorage),
  } as unknown as Application);
  const blocks = ["data:one", "data:two"].map((url) => ({ type: "image", data: { file: { url } } }));
  const uploading = articles.uploadresources({ ...(await articles.empty()), content: { blocks } });
  uploads.get("data:one")?.("https://pictures.corvella.example/1.jpg");
  await new Promise((resolve) => setTimeout(resolve));
  await articles.publish({ ...(await articles.empty()), content: contentOf("Words") }, "wren");
  uploads.get("data:two")?.("https://pictures.corvella.example/2.jpg");
  expect(picturesIn((await uploading).content ?? {})).toEqual(
    [1, 2].map((name) => `https://pictures.corvella.example/${name}.jpg`),
  );
});

test("a picture for which the device had no room is kept as soon as there is some", async () => {
  const deviceStorage = { getItem: () => null, removeItem: () => {}, setItem: vi.fn(() => true) };
  deviceStorage.setItem.mockReturnValueOnce(false);
  const app = { user: { address: { value: "wren" } }, localization: { key: "en" }, deviceStorage };
  const articles = new ArticlesService(app as unknown as Application);
  const draft = { ...(await articles.empty()), cover: "data:image/png;base64,AA==" };
  await expect(articles.note(draft)).rejects.toThrow("notkept");
  // It would be written now, but there is no place for pictures here
  await expect(articles.note(draft)).rejects.toThrow("indexedDB");
});

test("an article whose pictures can't be kept isn't taken for kept, and one that can't be read now isn't given up", async () => {
  localStorage.clear();
  const app = {
    user: { address: { value: "wren" } },
    localization: { key: "en" },
    sdk: { imageUploader: { upload: () => Promise.resolve("https://pictures.corvella.example/1.jpg") } },
    deviceStorage: openDeviceStorage(() => localStorage),
  } as unknown as Application;
  const articles = new ArticlesService(app);
  // There is no place for pictures here
  const picture = { type: "image", data: { file: { url: "data:image/png;base64,AA==" } } };
  const [one, more] = contentOf("One", "One more").blocks;
  if (!one || !more) throw new Error("No parts");
  const first = { ...(await articles.empty()), content: { blocks: [one, picture] }, time: "1" };
  const last = { ...first, content: { blocks: [more, picture] }, time: "2" };
  for (const draft of [first, last]) await expect(articles.note(draft)).rejects.toThrow("indexedDB");

  // Whoever leaves it and comes back finds all of it
  void articles.hold(last, "wren", await articles.take(last.id, () => {}));
  await articles.take(last.id, () => {});
  expect(await articles.getbyid(last.id)).toEqual(last);
  expect(await articles.iskept(last.id)).toBe(false);

  const later = new ArticlesService(app);
  const found = await later.getbyid(last.id);
  const [name] = picturesIn(found?.content ?? {});
  expect(name).toMatch(/^kept:/);
  if (found) await later.note({ ...found, caption: { value: "Later" }, time: "3" });
  expect(picturesIn((await later.getbyid(last.id))?.content ?? {})).toEqual([name]);
  await expect(later.uploadresources(found ?? last)).rejects.toThrow("imageerror");
});

test("a letter completes only what its own editor has written whole", async () => {
  localStorage.clear();
  const windowOf = () =>
    new ArticlesService({
      user: { address: { value: "wren" } },
      localization: { key: "en" },
      deviceStorage: openDeviceStorage(() => localStorage),
    } as unknown as Application);
  const [here, there] = [windowOf(), windowOf()];
  const [one, two, more, most] = contentOf("One", "Two", "Two more", "Two and most").blocks;
  if (!one || !two || !more || !most) throw new Error("No parts");
  const draft = { ...(await here.empty()), id: "1" };
  const now = "2026-01-01T00:00:00.000Z";
  await here.note({ ...draft, content: { blocks: [one, two] }, time: now });
  await here.note({ ...draft, content: { blocks: [one, more] }, time: timeAfter({ time: now }) });
  expect((await there.getbyid("1"))?.content?.blocks).toEqual([one, more]);
  expect(timeAfter({ time: "2099-01-01T00:00:00.000Z" })).toBe("2099-01-01T00:00:00.001Z");

  await there.take("1", () => {});
  await there.note({ ...draft, content: { blocks: [two] }, time: "2" });
  await here.take("1", () => {});
  await here.note({ ...draft, content: { blocks: [two, most] }, time: "3" });
  expect((await there.getbyid("1"))?.content?.blocks).toEqual([two, most]);
});

const SEND = "sendrawtransactionwithmessage";

/** The node says no long after the person has gone on. */
async function publishInSilence({ app, network }: Awaited<ReturnType<typeof testApplication>>, draft: ArticleDraft) {
  await app.Actions.prepare();
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  network.proxy.faults.next(SEND, { refuse: 2, late: 1500 });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  const publishing = app.sdk.articles.publish(draft, app.user.address.value);
  await expect.poll(() => network.proxy.requests.get(`rpc/${SEND}`)).toBe(1);
  await vi.advanceTimersByTimeAsync(20_000);
  await publishing;
  vi.useRealTimers();
}

function publishedFerries(): Share {
  const post = new Share("en");
  post.import({ caption: "Ferries", message: JSON.stringify(contentOf("Old")), tags: ["river"] });
  post.aliasid = "1".repeat(64);
  return post;
}

test.each(["a new article", "a change"])(
  "nobody waits for a silent node with %s, and a late no brings it back",
  async (kind) => {
    const opened = await testApplication({ as: "Nora Vance" });
    const { articles } = opened.app.sdk;
    const begun = kind === "a change" ? await articles.toedit(publishedFerries()) : await articles.empty();
    const draft = { ...begun, caption: { value: "Ferries" }, tags: ["river"], content: contentOf("New") };
    await publishInSilence(opened, draft);
    const isOut = async () => (await articles.getbyid(draft.id))?.txid !== undefined;
    expect(await isOut()).toBe(true);
    await expect.poll(isOut, { timeout: 5000 }).toBe(false);
    expect((await articles.getbyid(draft.id))?.content).toEqual(contentOf("New"));
  },
);

test("a second change waits in the queue, not in the editor, until it is clear what becomes of the first", async () => {
  const opened = await testApplication({ as: "Nora Vance" });
  const { app, network } = opened;
  const { articles } = app.sdk;
  const seen = new Set<string>();
  app.Actions.on("action", () => {
    const acts = app.Actions.getCurrentAccount()?.getActions("share") ?? [];
    seen.add(acts.map(({ status }) => status).join());
  });
  const change = await articles.toedit(publishedFerries());
  await publishInSilence(opened, { ...change, content: contentOf("New") });
  network.proxy.faults.next(SEND, { refuse: 2 });
  await articles.publish({ ...change, content: contentOf("Newer") }, app.user.address.value);
  const find = () => articles.getbyid(change.id);
  expect(await find()).toHaveProperty("txid");
  await expect.poll(find, { timeout: 10_000 }).not.toHaveProperty("txid");
  expect((await find())?.content).toEqual(contentOf("Newer"));
  expect([...seen]).toEqual(["relay", "relay,relay", "rejected,relay", "rejected,rejected"]);
});

test("who may read an article can be changed again while the first change waits after a refusal", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const { articles } = app.sdk;
  await app.Actions.getCurrentAccount()?.updateUnspents(0);
  // The application shows it without what has been refused
  vi.spyOn(app.zsdk.share, "get").mockReturnValue(publishedFerries().alias());
  network.proxy.faults.next(SEND, { refuse: 28 }, 2);
  const open = () => articles.toedit(publishedFerries());
  for (const visibility of ["1", "0"]) {
    await articles.publish({ ...(await open()), visibility }, app.user.address.value);
    expect(await open()).toMatchObject({ visibility });
  }
});

test("who has taken a change back finds its words, and can publish them after all", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { articles } = app.sdk;
  const nora = app.user.address.value;
  const account = await app.Actions.addAccount(nora);
  const offline = vi.spyOn(account, "checkAccountReadySend").mockReturnValue(false);
  // Else the queue's next pass may send it all the same
  vi.spyOn(account, "processing").mockResolvedValue();
  const change = { ...(await articles.toedit(publishedFerries())), content: contentOf("New") };
  const takeBack = async () => app.Actions.cancelAction(nora, (await articles.getbyid(change.id))?.txid ?? "");
  await articles.publish(change, nora);
  await takeBack();
  const again = await articles.toedit(publishedFerries());
  expect(again.content).toEqual(contentOf("New"));
  await articles.publish(again, nora);
  expect(account.getActions("share").map(({ status }) => status)).toEqual(["rejected", "relay"]);
  await takeBack();
  offline.mockRestore();
});

test("whoever is signed in by the time that an article is out doesn't get its words", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { articles } = app.sdk;
  const nora = app.user.address.value;
  const draft = {
    ...(await articles.empty()),
    caption: { value: "Ferries" },
    tags: ["river"],
    content: contentOf("Mine"),
  };
  network.proxy.faults.next(SEND, { late: 500 });
  const publishing = articles.publish(draft, nora);
  await expect.poll(() => network.proxy.requests.get(`rpc/${SEND}`)).toBe(1);
  await app.user.changeTo(bytesToHex(person("Wren Okafor").privateKey));
  await publishing;
  const wrens = Object.keys(localStorage).filter((key) => key.startsWith(app.user.address.value));
  expect(wrens.map((key) => localStorage.getItem(key)).join()).not.toContain("Mine");
  await app.user.changeTo(bytesToHex(person("Nora Vance").privateKey));
  expect(await articles.getlist()).toEqual([]);
});

test("an article stays a draft until the queue has noted it, however long that takes", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { articles } = app.sdk;
  const content = contentOf("New");
  const draft = { ...(await articles.empty()), caption: { value: "Ferries" }, tags: ["river"], content };
  await app.Actions.prepare();
  const account = await app.Actions.addAccount(app.user.address.value);
  await account.updateUnspents(0);
  // It looks for coins first
  let found = () => {};
  const coins = new Promise<undefined>((resolve) => (found = () => resolve(undefined)));
  const looking = vi.spyOn(account, "updateUnspents").mockReturnValue(coins);
  const ready = vi.spyOn(account, "checkAccountReadySend").mockReturnValue(false);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  const publishing = articles.publish(draft, app.user.address.value);
  await expect.poll(() => looking.mock.calls.length).toBeGreaterThan(0);
  await vi.advanceTimersByTimeAsync(25_000);
  vi.useRealTimers();
  expect(account.getActions("share", ({ id }) => id.includes(draft.id))).toEqual([]);
  expect(await articles.getbyid(draft.id)).not.toHaveProperty("txid");
  for (const spy of [looking, ready]) spy.mockRestore();
  found();
  await publishing;
  expect((await articles.getbyid(draft.id))?.txid).toMatch(/^\w{64}$/);
});

test("an article that is refused after a reload is among the drafts at once, and its writer is told once", async () => {
  const first = await testApplication({ as: "Nora Vance" });
  const nora = first.app.user.address.value;
  const account = await first.app.Actions.addAccount(nora);
  const inputs = (await account.updateUnspents(0))?.slice(0, 1) ?? [];
  const content = contentOf("New");
  const draft = { ...(await first.app.sdk.articles.empty()), caption: { value: "Ferries" }, tags: ["river"], content };
  const offline = vi.spyOn(account, "checkAccountReadySend").mockReturnValue(false);
  // Else the queue's next pass may send it all the same
  vi.spyOn(account, "processing").mockResolvedValue();
  await first.app.sdk.articles.publish(draft, nora);
  offline.mockRestore();
  // The page has gone while it was being sent, before the draft heard of it
  await first.app.sdk.articles.note({ ...draft, time: "2099-01-01T00:00:00.000Z" });
  const [act] = account.getActions("share");
  Object.assign(act ?? {}, { ttxid: "0".repeat(64), sending: new Date(Date.now() - 180_000), inputs });
  act?.report();
  first.close();

  // No page comes in the same millisecond
  const began = vi.spyOn(performance, "timeOrigin", "get").mockReturnValue(Date.now() + 1);
  const { app, network, person } = await testApplication();
  const told = vi.spyOn(app.widgets, "sitemessage");
  network.proxy.faults.next(SEND, { refuse: 2 });
  // The queue sends by itself once she is signed in, perhaps before anybody has looked
  let letSend = () => {};
  const looked = new Promise<void>((resolve) => (letSend = resolve));
  const ask = fetch;
  vi.stubGlobal("fetch", async (...request: Parameters<typeof fetch>) => {
    if (JSON.stringify(request[0]).includes(SEND)) await looked;
    return ask(...request);
  });
  await app.user.signin(bytesToHex(person("Nora Vance").privateKey));
  expect(await app.sdk.articles.getlist()).toEqual([]);
  letSend();
  await app.Actions.prepare();
  await expect
    .poll(() => told.mock.calls.flat(), { timeout: 5000 })
    .toEqual([expect.stringContaining("refused your article")]);
  expect(await app.sdk.articles.getlist()).toEqual([expect.objectContaining({ id: draft.id })]);
  // The earlier attempt may still turn up: nothing may go out beside it
  await expect(app.sdk.articles.publish(draft, nora)).rejects.toMatchObject({ code: "earlierUnclear" });
  app.Actions.getCurrentAccount()?.getActions("share")[0]?.report();
  expect(told).toHaveBeenCalledTimes(1);
  began.mockRestore();
});
