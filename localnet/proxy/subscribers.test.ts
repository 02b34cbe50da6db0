import { afterEach, beforeEach, expect, test } from "vitest";
import type { MissedEvents } from "../../src/net/wire/socket";
import { NetworkNode } from "./node";
import { ProxyServer } from "./server";
import { startSmallWorld } from "./small-world";
import { Visitor, type Ear } from "./visitor";

const NOW = 1_767_000_000;
const { key: node } = new NetworkNode(0);
let world: ReturnType<typeof startSmallWorld>;
let proxy: ProxyServer;
let ann: Visitor;
let ear: Ear;

beforeEach(async () => {
  world = { ...startSmallWorld({ clock: () => NOW }), official: "dora" };
  proxy = new ProxyServer({ world, nodes: [new NetworkNode(0)], pictures: "http://localhost:1/pictures/" });
  await proxy.listen(0);
  ann = new Visitor(proxy, "Ann");
  ear = await ann.listen();
  expect(await ear.next()).toEqual({ msg: "registered", addr: ann.address });
});
afterEach(() => proxy.close());

const act = (author: string, tag = "", record: unknown = {}, pays = {}) =>
  world.chain.send(JSON.stringify({ author, pays }), record, tag);
const share = (l: string, more = {}) => ({ c: "", m: l, u: "", t: [], i: [], l, s: {}, ...more });

test("only with one's own signature", async () => {
  const ben = new Visitor(proxy, "Ben");
  const refused = { msg: "connectionfailed" };
  expect(await (await ben.listen({ address: ann.address })).next()).toEqual(refused);
  expect(await (await ben.listen({ signature: undefined })).next()).toEqual(refused);
  expect(await (await ben.listen({ signature: ben.sign({ context: "elsewhere" }) })).next()).toEqual(refused);
});

test("coins are told at once and again in a block; one's own change only there", async () => {
  const txid = act("ben", "", {}, { carl: 7, [ann.address]: 5 });
  const payment = { msg: "transaction", addr: ann.address, txid, nout: "1", time: NOW, amount: "5", node };
  expect(await ear.next()).toEqual(payment);
  const change = act(ann.address, "", {}, { [ann.address]: 4 });
  world.chain.mine();
  expect(await ear.next()).toEqual({ ...payment, height: 3_900_001 });
  expect(await ear.next()).toMatchObject({ txid: change, height: 3_900_001 });
  expect(await ear.next()).toMatchObject({ msg: "new block", height: 3_900_001, time: NOW });
});

test("a block says how many new posts came, in which languages and from whom one follows", async () => {
  act(ann.address, "subscribe", { address: "ben" });
  const first = act("ben", "share", share("en"));
  act("carl", "article", share("de"));
  act("carl", "audio", share("fr"));
  act("carl", "share", share("de"));
  act("ben", "share", share("en", { txidEdit: first }));
  world.chain.mine(2);
  const news = { msg: "new block", time: NOW };
  expect(await ear.next()).toEqual({
    ...news,
    height: 3_900_001,
    sharesSubscr: 1,
    sharesLang: { en: 1, de: 2, fr: 1 },
    contentsLang: { share: { en: 1, de: 1 }, article: { de: 1 } },
  });
  expect(await ear.next()).toEqual({ ...news, height: 3_900_002, sharesSubscr: 0, sharesLang: {}, contentsLang: {} });
});

test("what others do with one's posts and comments, and who follows", async () => {
  const own = act(ann.address, "share", share("en"));
  const bens = act("ben", "share", share("de"));
  const msg = JSON.stringify({ message: "Yes" });
  const comment = act(ann.address, "comment", { postid: bens, parentid: "", answerid: "", msg });
  world.chain.mine();
  await ear.next();

  const on = (postid: string, answerid = "") => ({ postid, parentid: answerid, answerid, msg });
  const common = { addr: ann.address, addrFrom: "ben", time: String(NOW), nblock: 3_900_002, node };
  const donation = { donation: true, amount: "9" };
  act("ben", "userInfo", { n: "Ben & Co", i: "face" });
  act(ann.address, "userInfo", { n: "Ann" });
  act(ann.address, "subscribePrivate", { address: "carl" });
  const onPost = act("ben", "comment", on(own), { [ann.address]: 9 });
  const answer = act("ben", "comment", on(bens, comment));
  act("ben", "upvoteShare", { share: own, value: "5" });
  act("ben", "cScore", { commentid: comment, value: "-1" });
  act("ben", "subscribe", { address: ann.address });
  const repost = act("ben", "share", share("en", { txidRepost: own }));
  act("carl", "share", share("en"));
  const news = act("dora", "share", share("en"));
  act(ann.address, "upvoteShare", { share: own, value: "5" });
  expect(await ear.next()).toMatchObject({ msg: "transaction", donation: true });
  world.chain.mine();
  const isEvent = { ...common, msg: "event", nameFrom: "Ben%20%26%20Co", avatarFrom: "face" };
  for (const notice of [
    { ...common, msg: "event", mesType: "userInfo", addrFrom: ann.address },
    { msg: "transaction", donation: true, height: 3_900_002 },
    {
      ...common,
      ...donation,
      msg: "comment",
      mesType: "post",
      reason: "post",
      txid: onPost,
      commentid: onPost,
      posttxid: own,
      parentid: "",
    },
    { ...common, msg: "comment", mesType: "answer", reason: "answer", txid: answer, posttxid: bens, parentid: comment },
    { ...isEvent, mesType: "upvoteShare", posttxid: own, upvoteVal: 5 },
    { ...isEvent, mesType: "cScore", commentid: comment, upvoteVal: -1 },
    { ...isEvent, mesType: "subscribe" },
    { ...common, mesType: "reshare", txid: repost, txidRepost: own },
    { ...common, addrFrom: "carl", msg: "event", mesType: "postfromprivate", postsCnt: 1 },
    { msg: "sharetessarine", addr: ann.address, txids: news },
    { msg: "new block" },
  ])
    expect(await ear.next()).toEqual(expect.objectContaining(notice));

  // The same can be asked for afterwards, newest first
  const missed = (from: number) => ann.call("getmissedinfo", ann.address, from, 30);
  const { body } = await missed(3_900_001);
  const [blocks, ...notices] = (body as { data: MissedEvents }).data;
  expect(blocks).toEqual({
    block: 3_900_002,
    sharesSubscr: 1,
    sharesLang: { en: 3 },
    contentsLang: { share: { en: 3 } },
  });
  expect(notices).toHaveLength(9);
  expect(notices).toContainEqual(expect.objectContaining({ mesType: "answer", txid: answer }));
  expect((await missed(3_900_002)).body).toEqual({ data: null });
});

test("others hear nothing, nor do those who left; a dropped line can be opened again", async () => {
  const ben = await new Visitor(proxy, "Ben").listen();
  await ben.next();
  ear.send({ msg: "unsubscribe", addr: ann.address });
  ear.send({ signature: ann.sign(), address: "another" });
  expect(await ear.next()).toEqual({ msg: "connectionfailed" });
  act("carl", "", {}, { [ann.address]: 5 });
  world.chain.mine();
  expect(await ear.next()).toMatchObject({ msg: "new block" });
  expect(await ben.next()).toMatchObject({ msg: "new block" });
  proxy.subscribers.drop();
  await ear.closed;
  expect(await (await ann.listen()).next()).toMatchObject({ msg: "registered" });
});

test("tests may send messages of their own, also to whom they don't concern, or fall silent", async () => {
  const message = { type: "proxy-settings-changed", data: { enabled: false } } as const;
  proxy.subscribers.tell(message);
  expect(await ear.next()).toEqual(message);
  const registered = { msg: "registered", addr: "another" } as const;
  proxy.subscribers.isSilent = true;
  proxy.subscribers.tellAll(message);
  proxy.subscribers.isSilent = false;
  proxy.subscribers.tell(registered);
  proxy.subscribers.tellAll(registered);
  proxy.subscribers.tellAll(message);
  expect([await ear.next(), await ear.next()]).toEqual([registered, message]);
});
