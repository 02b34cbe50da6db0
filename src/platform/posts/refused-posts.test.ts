// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { bytesToHex } from "../../base/hex-bytes";
import { Collection } from "../../payloads/collection";
import { Comment } from "../../payloads/comment";
import { Share } from "../../payloads/share";
import type { pShare } from "../../payloads/shown-post";
import { relayOutcomes } from "../session/outcomes";
import { COLLECTIONS } from "./collection-draft";
import { changeOf } from "./kept-drafts";
import { PostDrafts } from "./post-drafts";
import { giveBackArticles, takeBack } from "./refused-posts";

test("what the queue sends again by itself only waits for all screens, and doesn't come back to be sent twice; what is refused for good does", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const drafts = new PostDrafts(app.settings, app.user.address.value);
  const send = (message: string, refuse: number) => {
    network.proxy.faults.next("sendrawtransactionwithmessage", { refuse });
    const payload = new Share("en");
    payload.import({ message, tags: ["river"] });
    return app.sdk.orders.pay({ id: message, payload });
  };
  const told: unknown[] = [];
  app.platform.actionListeners.set("test", ({ alias, status }) => told.push([status, (alias as pShare).rejected]));
  expect(await send("later", 28)).toMatchObject({ status: "waiting", code: 28 });
  await expect
    .poll(() => told)
    .toEqual([
      ["relay", undefined],
      ["relay", undefined],
    ]);
  // The page may end right after the refusal was noted down
  const found: unknown[] = [];
  app.Actions.on("actionFiltered", ({ status }) => status === "rejected" && found.push(drafts.get()?.["message"]));
  expect(await send("never", 2)).toMatchObject({ status: "refused", code: 2 });
  expect(found).toEqual(["never"]);
  drafts.drop();
  expect(drafts.get()).toBe(undefined);

  // Nor is it lost when its author cancels it meanwhile
  const [waiting] = app.Actions.getCurrentAccount()?.waiting ?? [];
  if (waiting) await takeBack(app, waiting);
  expect([drafts.get()?.["message"], waiting?.rejected]).toEqual(["later", "actions_rejectedByUser"]);
});

test("a refused change comes back where the same thing is changed again", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const author = app.user.address.value;
  const published = "1".repeat(64);
  const refuse = (code = 2) => network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: code });
  const post = new Share("en");
  post.import({ message: "Second thoughts", tags: ["river"] });
  post.aliasid = published;
  refuse();
  await app.Actions.addActionAndSendIfCan(post).catch(() => {});
  const posts = new PostDrafts(app.settings, author);
  await expect.poll(() => posts.get(changeOf(published))?.["message"]).toBe("Second thoughts");
  expect(posts.get()?.["message"]).not.toBe("Second thoughts");

  // That of a post which has been deleted meanwhile is a new one
  post.import({ message: "Too late", tags: ["river"] });
  post.aliasid = "2".repeat(64);
  refuse(11);
  await app.Actions.addActionAndSendIfCan(post).catch(() => {});
  await expect.poll(() => posts.get()).toMatchObject({ message: "Too late", txidEdit: "" });

  const { articles } = app.sdk;
  const article = await articles.empty();
  const blocks = [{ id: "a", type: "paragraph", data: { text: "Later still" } }];
  const about = "3".repeat(64);
  const draft = {
    ...article,
    id: about,
    editing: about,
    caption: { value: "Ferries" },
    tags: ["river"],
    content: { blocks },
  };
  const account = await app.Actions.addAccount(author);
  const resting = vi.spyOn(account, "processing").mockResolvedValue();
  const act = account.addAction(await articles.share(draft));
  await articles.note({ ...draft, txid: act.id });
  // Its first attempt was made without a connection, and may still turn up
  act.ttxids = ["5".repeat(64)];
  act.refuse(11);
  expect(act.isInDoubt).toBe(true);
  await expect.poll(async () => (await articles.getlist()).map(({ caption }) => caption.value)).toEqual(["Ferries"]);
  resting.mockRestore();

  const collection = new Collection("en");
  collection.import({ c: "Other wheels", contentIds: [published], i: "https://pictures.corvella.example/1.jpg" });
  collection.aliasid = published;
  refuse();
  await app.Actions.addActionAndSendIfCan(collection).catch(() => {});
  const changes = new PostDrafts(app.settings, author, COLLECTIONS);
  await expect.poll(() => changes.get(changeOf(published))?.["c"]).toBe("Other wheels");
});

test("a changed article that is refused while its author uses another account comes back with them", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const { articles } = app.sdk;
  const goOnAs = (name: string) => app.user.changeTo(bytesToHex(person(name).privateKey));
  const account = await app.Actions.addAccount(app.user.address.value);
  vi.spyOn(account, "processing").mockResolvedValue();
  const editing = "4".repeat(64);
  const blocks = [{ id: "a", type: "paragraph", data: { text: "Nobody knew" } }];
  const empty = await articles.empty();
  const draft = { ...empty, id: editing, editing, caption: { value: "Lead" }, tags: ["river"], content: { blocks } };
  const act = account.addAction(await articles.share(draft));
  await articles.note({ ...draft, txid: act.id });
  await goOnAs("Marta Lindqvist");
  act.refuse(11);
  await goOnAs("Nora Vance");
  expect(await articles.getlist()).toEqual([]);
  await giveBackArticles(app);
  expect((await articles.getlist()).map(({ caption }) => caption.value)).toEqual(["Lead"]);
});

test("words that another act of the same order brings don't come back to be sent twice", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const account = await app.Actions.addAccount(app.user.address.value);
  vi.spyOn(account, "checkAccountReadySend").mockReturnValue(false);
  // Else the queue's next pass may send it all the same
  vi.spyOn(account, "processing").mockResolvedValue();
  const back = vi.fn();
  const nothing = () => {};
  const host = {
    videoPosted: nothing,
    rated: nothing,
    collectionsChanged: nothing,
    refusedVerdict: nothing,
    lostPayment: nothing,
  };
  relayOutcomes(app, app.Actions, { ...host, refused: back, refusedComment: back });
  const post = new Share("en");
  post.import({ message: "Once", tags: ["river"] });
  const comment = new Comment("1".repeat(64));
  comment.message.set("Once");
  for (const payload of [post, comment]) await app.sdk.orders.pay({ id: payload.type, payload });
  for (const action of account.getActions()) action.refuse("actions_collision");
  expect(account.getActions().map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  expect(back).not.toHaveBeenCalled();
});
