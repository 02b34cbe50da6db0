import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Refusal, type World } from "../../localnet/contract";
import { NodeCalls } from "../../localnet/proxy/node-methods";
import { Nodes } from "../../localnet/proxy/nodes";
import { startWorld } from "../../localnet/world";
import { CodedError } from "../base/coded-error";
import { ECPair } from "../chain/ecpair";
import { NetworkFailure } from "../net/failures";
import { Remove, Settings, UserInfo } from "../payloads/account";
import { Comment } from "../payloads/comment";
import { Blocking, SubscribePrivate } from "../payloads/relations";
import { ContentBoost } from "../payloads/scores";
import { Share } from "../payloads/share";
import { Transaction } from "../payloads/transfer";
import type { VideoRecord } from "../net/wire/records";
import { Actions } from "../queue/actions";
import { queueNetwork } from "../queue/network";
import { memoryCache } from "./testing";
import { zSDK } from "./record-store";

const world: World = startWorld({ clock: () => Math.floor(Date.now() / 1000) });
const calls = new NodeCalls(world, new Nodes([]));
const nora = world.people.find(({ name }) => name === "Nora Vance");
if (!nora) throw new Error("Nora lives here");
const me = { address: nora.address, keyPair: ECPair.fromPrivateKey(nora.privateKey) };

/** Methods that were asked, and what they fail with instead. */
let asked: string[];
let failure: unknown;
let cache: ReturnType<typeof memoryCache>;

const rpc = async (method: string, parameters: readonly unknown[] = []): Promise<unknown> => {
  asked.push(method);
  await Promise.resolve();
  if (failure) throw failure;
  try {
    return JSON.parse(
      JSON.stringify(calls.answerMore(method, JSON.parse(JSON.stringify(parameters)) as unknown[]) ?? {}),
    );
  } catch (error) {
    throw error instanceof Refusal ? new CodedError(error.code) : error;
  }
};

/** There is one proxy. */
const rpcwide: typeof rpc = async (method, parameters) =>
  new Map([
    [
      "proxy",
      await rpc(method, parameters).then(
        (data) => ({ data }),
        (error: unknown) => ({ error }),
      ),
    ],
  ]);

/** A page that has just been opened, with what earlier ones have left on the device. */
function visit(ask: typeof rpc = rpc) {
  const queue = new Actions({
    network: queueNetwork({ rpc, rpcwide, get: { proxies: () => [] } } as never),
    storage: {
      getItem: () => null,
      setItem: () => true,
      removeItem: () => {},
      listen: () => () => {},
      exclusively: (_, work) => Promise.resolve().then(work),
    },
    prompts: { captcha: () => Promise.reject(new CodedError("close")), support: () => {}, changeUserName: vi.fn() },
    test: false,
    now: () => Date.now(),
    timeDifference: () => 0,
    random: () => 0.5,
    signedIn: () => me,
    walletAddresses: () => [],
    videoReady: () => Promise.resolve(true),
    log: () => {},
  });
  const store = new zSDK({
    api: { rpc: ask } as never,
    queue,
    cache,
    address: () => me.address,
    isReal: () => false,
  });
  queue.on("actionFiltered", ({ action, status }) => status === "completed" && store.settle(action.get()));
  return { queue, store };
}

async function signIn(queue: Actions): Promise<void> {
  const account = queue.addAccount(me.address);
  account.setKeys(me.keyPair);
  account.setStatus(true);
  await account.updateUnspents(0);
}

/** Time goes on, blocks come, and the queue looks what became of its acts. */
async function wait(queue: Actions): Promise<void> {
  vi.setSystemTime(Date.now() + 70_000);
  world.chain.mine();
  await Promise.all([...queue.getAccounts().values()].map((account) => account.processing()));
}

const feed = async () => {
  const page = await rpc("gethierarchicalstrip", [0, "", 20, "en", [], [], [], [], []]);
  return page as { contents: readonly { txid: string }[] };
};

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() });
  asked = [];
  failure = undefined;
  cache = memoryCache();
});
afterEach(() => {
  vi.useRealTimers();
});

test("what mini-apps want to have kept stays in the page's memory", async () => {
  const ask = ({ store }: ReturnType<typeof visit>) =>
    store.rpc("getnodeinfo", [], { cachetime: 60, application: "chess.example" });
  const page = visit();
  await ask(page);
  await ask(page);
  expect(asked).toEqual(["getnodeinfo"]);
  await ask(visit());
  expect(asked).toHaveLength(2);
});

test("a second visit shows posts, people and comments before any answer has come", async () => {
  const first = visit().store;
  const [txid = ""] = (await feed()).contents.map((one) => one.txid);
  await first.share.load([txid]);
  const post = first.share.get(txid);
  await first.comment.request(() => rpc("getcomments", [txid, "", ""]) as Promise<never[]>, txid);
  await first.userInfo.load([post?.address ?? ""], true);
  await first.share.request(feed, "home");
  expect(post?.renders.messagec()).not.toContain("%20");

  asked = [];
  failure = new NetworkFailure();
  const second = visit().store;
  await second.share.last("home");
  await second.userInfo.load([post?.address ?? ""], true);
  expect(second.share.get(txid)?.renders.messagec()).toBe(post?.renders.messagec());
  expect(second.userInfo.getShortForm(post?.address ?? "").name).not.toBe("");
  expect(asked).toEqual([]);

  // Long afterwards the old is still there at once, and nodes are asked behind it
  vi.setSystemTime(Date.now() + 3_600_000);
  const third = visit().store;
  await third.userInfo.load([post?.address ?? ""], true);
  await third.share.load([txid]);
  expect(third.share.get(txid)?.caption).toBe(post?.caption);
  expect(asked).toEqual(["getuserprofile", "getrawtransactionwithmessagebyid"]);
  const unknown = "0".repeat(64);
  await expect(third.share.load([unknown])).rejects.toThrow("network");
});

test("what waits in the queue lies over what nodes say, and goes when it is refused", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  await store.share.request(feed, "home");
  const [own = ""] = ((await rpc("getcontents", [me.address])) as { txid: string }[]).map(({ txid }) => txid);
  await store.share.load([own]);
  const before = store.share.get(own)?.caption;

  const edit = (await store.share.get(own)?.alias()) ?? new Share();
  edit.caption.set("Changed");
  edit.tags.set(["tag"]);
  const action = await queue.addActionAndSendIfCan(edit);
  expect(store.share.get(own)).toMatchObject({ caption: "Changed", editing: true, temp: true, txid: own });
  expect(store.share.getclear(own)?.caption).toBe(before);
  action.rejected = 27;
  expect(store.share.get(own)?.caption).toBe(before);

  const stranger = world.people.find(({ address }) => address !== me.address && address !== "")?.address ?? "";
  const theirs = ((await rpc("getcontents", [stranger])) as { txid: string }[])[0]?.txid ?? "";
  await store.share.load([theirs]);
  const { score = 0, scnt = 0 } = store.share.get(theirs) ?? {};
  const stars = await store.share.get(theirs)?.upvote(5);
  if (!stars) throw new Error("Nora has rated it already");
  await queue.addActionAndSendIfCan(stars);
  expect(store.share.get(theirs)).toMatchObject({ score: score + 5, scnt: scnt + 1, myVal: 5 });
  expect(await store.share.get(theirs)?.upvote(1)).toBeNull();
  // A feed brings the post again. Its figures count the stars already, and it doesn't say whose they are
  const [again] = (await rpc("getrawtransactionwithmessagebyid", [[theirs]])) as object[];
  await store.share.request(
    async () => ({ contents: [{ ...again, scoreSum: score + 5, scoreCnt: scnt + 1 }] }),
    "feed",
  );
  expect(store.share.get(theirs)).toMatchObject({ score: score + 5, scnt: scnt + 1, myVal: 5 });

  const comment = new Comment(theirs);
  comment.message.set("From the queue");
  await queue.addActionAndSendIfCan(comment);
  const listed = store.comment.tempAdd<{ message?: string }>([], (act) => act.actor === me.address);
  expect(listed).toMatchObject([{ message: "From the queue", temp: true }]);

  // The chain has them: nothing is pending, and nothing changes on the screen
  await wait(queue);
  expect(store.share.get(theirs)).toMatchObject({ score: score + 5, scnt: scnt + 1, myVal: 5 });
  expect(store.comment.tempGet()).toEqual([]);
  expect(store.comment.get(listed.map((one) => (one as { id: string }).id)[0] ?? "")?.message).toBe("From the queue");
});

test("a thumb and a comment show at once, once each, and a refused thumb goes", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  const [postid = ""] = (await feed()).contents.map(({ txid }) => txid);
  const thread = () =>
    store.comment.request(() => rpc("getcomments", [postid, "", me.address]) as Promise<{ id: string }[]>, postid, {
      update: true,
    });
  const theirs = (await thread()).map(({ id }) => store.comment.get(id)).find((one) => one?.address !== me.address);
  if (!theirs || theirs.myScore) throw new Error("Somebody has commented, and Nora hasn't rated it");
  const thumb = async () => {
    const act = await queue.addActionAndSendIfCan(await theirs.upvote(1));
    expect(store.comment.get(theirs.id)).toMatchObject({ myScore: 1, scoreUp: theirs.scoreUp + 1 });
    return act;
  };
  const refused = await thumb();
  refused.rejected = 7;
  expect(store.comment.get(theirs.id)).toMatchObject({ myScore: 0, scoreUp: theirs.scoreUp });

  // The coin that the thumb has spent all the same is known by then
  await wait(queue);
  // Nodes list a comment before its block
  const comment = new Comment(postid);
  comment.message.set("Once");
  await queue.addActionAndSendIfCan(comment);
  const listed = store.comment.gets((await thread()).map(({ id }) => id));
  expect(listed.filter(({ message }) => message === "Once")).toMatchObject([{ temp: true }]);
  expect(store.comment.tempAdd(listed)).toEqual(listed);
});

test("what came with one answer stays together, however long it is; older answers go", async () => {
  const { store } = visit();
  const answer = (name: string, length: number) =>
    Array.from({ length }, (_, place) => ({ id: `${name}${place}`, postid: "post", msg: "{}" }));
  const idsOf = (records: readonly { readonly id: string }[]) => records.map(({ id }) => id);
  const [thread, replies] = [answer("thread", 500), answer("reply", 30)];
  await store.comment.request(async () => thread, "thread");
  await store.comment.request(async () => replies, "replies");
  expect(store.comment.gets(idsOf([...thread, ...replies]))).toHaveLength(530);
  await store.comment.load(idsOf(thread));
  for (let page = 0; page < 30; page++) store.comment.insertFromResponseSmall(answer(`page ${page} `, 20));
  expect(store.comment.gets(idsOf([...thread, ...replies]))).toEqual([]);
});

test("the wallet lists what is waiting, on its way and confirmed in one form, each once", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  const other = world.people.find(({ address }) => address !== me.address)?.address ?? "";
  const page = { addresses: [me.address], block: 0, page: 0, pagesize: 20 };
  const listed = async (txid: string) =>
    (await store.transaction.loadPayments(page)).filter((one) => one.txid === txid);
  const order = new Transaction();
  order.reciever.set({ address: other, amount: 0.5 });
  const waiting = queue.addAction(me.address, order);
  const payment = { direction: "out", amount: 50_000_000, confirmations: 0, people: [other], act: "" };
  expect(await listed(waiting.id)).toMatchObject([{ ...payment, relay: true }]);
  // The queue sends it again by itself: who didn't see it would pay twice
  waiting.rejected = 28;
  expect(await listed(waiting.id)).toMatchObject([{ ...payment, relay: true }]);
  waiting.rejected = null;
  expect(await store.getfromtotransactions.tempAdd([], me.address, other, world.chain.height)).toMatchObject([
    { amount: 50_000_000 },
  ]);

  await waiting.processing();
  const txid = waiting.transaction ?? "";
  expect(await listed(txid)).toMatchObject([{ ...payment, relay: false }]);
  expect(await listed(waiting.id)).toEqual([]);
  const transfers = await store.getfromtotransactions.tempAdd([], me.address, other, world.chain.height);
  expect(transfers).toMatchObject([{ txid, amount: 50_000_000 }]);
  expect(await store.getfromtotransactions.tempAdd(transfers, me.address, other, world.chain.height)).toEqual(
    transfers,
  );
  await wait(queue);
  expect(await listed(txid)).toMatchObject([{ ...payment, confirmations: 1 }]);
  // If both addresses are the person's, it has only moved
  const moved = await store.transaction.loadPayments({ ...page, addresses: [me.address, other] });
  expect(moved.find((one) => one.txid === txid)).toMatchObject({ direction: "change", amount: 50_000_000 });

  const boost = new ContentBoost("post");
  boost.amount.set(2);
  expect(queue.addAction(me.address, boost).get()).toMatchObject({ content: "post", amount: 200_000_000 });

  // Its coins go to nobody, and are gone all the same
  const [post = ""] = (await feed()).contents.map((one) => one.txid);
  const sent = new ContentBoost(post);
  sent.amount.set(2);
  const { id, transaction } = await queue.addActionAndSendIfCan(sent);
  const paid = { direction: "out", amount: undefined, people: [], act: "contentBoost" };
  expect(await listed(transaction ?? id)).toMatchObject([paid]);
  await wait(queue);
  expect(await listed(transaction ?? id)).toMatchObject([{ ...paid, confirmations: 1 }]);
  const record = await store.transaction.load(transaction ?? id);
  const { amount } = await store.transaction.readPayment(record, [me.address]);
  expect(amount).toBeCloseTo(200_000_000, -2);
});

test("a payment that no node lists yet counts for an hour of blocks, though the device's clock has been set since", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  const other = world.people.find(({ address }) => address !== me.address)?.address ?? "";
  const { height } = world.chain;
  const order = new Transaction();
  order.reciever.set({ address: other, amount: 0.5 });
  await queue.addActionAndSendIfCan(order);
  await wait(queue);
  const paid = [{ amount: 50_000_000 }];
  expect(await store.getfromtotransactions.tempAdd([], me.address, other, height)).toMatchObject(paid);
  vi.setSystemTime(Date.now() + 2 * 3_600_000);
  const next = visit().store.getfromtotransactions;
  expect(await next.tempAdd([], me.address, other, height + 59)).toMatchObject(paid);
  expect(await next.tempAdd([], me.address, other, height + 60)).toEqual([]);
});

test("whoever keeps coins in a node has earned what came on top", async () => {
  const { store } = visit();
  const keeper = world.people.find(({ name }) => name === "Wren Okafor")?.address ?? "";
  const page = { addresses: [keeper], block: 0, page: 0, pagesize: 50 };
  const [earned] = (await store.transaction.loadPayments(page)).filter(({ reward }) => reward);
  expect(earned).toMatchObject({ direction: "in", amount: undefined, reward: "staking" });
  const record = await store.transaction.load(earned?.txid ?? "");
  expect(await store.transaction.readPayment(record, [keeper])).toMatchObject({ amount: 250_000_000 });
});

test("one's own profile, follows and settings show at once what is on its way", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  await store.userInfo.load([me.address]);
  const mine = store.userInfo.getmy();
  const { subscribes_count = 0, subscribes = [] } = mine ?? {};
  const stranger = world.people.find(({ address }) => address !== me.address && !mine?.relation(address));
  const theirs = () => store.userInfo.get(stranger?.address ?? "")?.subscribers_count;
  await store.userInfo.load(stranger?.address ?? "", true);
  const followers = theirs() ?? 0;
  const follow = new SubscribePrivate();
  follow.address.set(stranger?.address);
  await queue.addActionAndSendIfCan(follow);
  expect(theirs()).toBe(followers + 1);
  expect(store.userInfo.getmy()?.relation(stranger?.address ?? "")).toMatchObject({ private: "true" });
  expect(store.userInfo.getmy()?.subscribes_count).toBe(subscribes_count + 1);
  expect(store.userInfo.getmyoriginal()?.subscribes).toHaveLength(subscribes.length);
  await wait(queue);
  expect(store.userInfo.getmyoriginal()?.relation(stranger?.address ?? "")).toBeDefined();
  expect(store.userInfo.getmy()?.subscribes_count).toBe(subscribes_count + 1);
  expect(theirs()).toBe(followers + 1);
  await store.userInfo.load(stranger?.address ?? "", true, true);
  expect(theirs()).toBe(followers + 1);

  const profile = new UserInfo();
  profile.name.set("Nora V");
  await queue.addActionAndSendIfCan(profile);
  expect([store.userInfo.getmy()?.name, store.userInfo.getmyoriginal()?.name]).toEqual(["Nora V", "Nora Vance"]);

  const settings = new Settings();
  settings.paidsubscription.set(3);
  await queue.addActionAndSendIfCan(settings);
  expect(store.accSet.get(me.address)?.paidsubscription).toBe(3);
  await wait(queue);
  expect(store.accSet.get(me.address)?.paidsubscription).toBe(3);
});

test("what the queue goes on with after a refusal stays shown, the rest is taken back", async () => {
  const { queue, store } = visit();
  queue.addAccount(me.address);
  await store.userInfo.load([me.address]);
  const follow = new SubscribePrivate();
  follow.address.set("PStranger");
  const action = await queue.addActionAndSendIfCan(follow);
  const shows = [1, 2].map((code) => {
    action.refuse(code);
    return store.userInfo.getmy()?.relation("PStranger") !== undefined;
  });
  expect(shows).toEqual([true, false]);
});

test("newcomers see whom they follow while their own profile is still on its way", async () => {
  const { queue, store } = visit();
  queue.addAccount(me.address);
  const [profile, follow] = [new UserInfo(), new SubscribePrivate()];
  profile.name.set("newcomer");
  follow.address.set("PStranger");
  for (const act of [profile, follow]) await queue.addActionAndSendIfCan(act);
  expect(store.userInfo.getmy()).toMatchObject({ name: "newcomer", subscribes_count: 1 });
  expect(store.userInfo.getmy()?.relation("PStranger")).toBeDefined();
});

test("who has just followed is still counted after a reload", async () => {
  const { store } = visit();
  await store.userInfo.load([me.address], true);
  const { subscribers_count: before = 0 } = store.userInfo.getmy() ?? {};
  store.userInfo.setFollower("PStranger", true, Date.now() / 1000 + 1);
  const next = visit().store.userInfo;
  await next.load([me.address], true);
  expect(next.getmy()?.subscribers_count).toBe(before + 1);
});

test("a list of people is asked for again once its length has changed, and stands until then", async () => {
  let more = 0;
  const { store } = visit(async (method, parameters) => {
    const answer = await rpc(method, parameters);
    if (method !== "getuserprofile") return answer;
    return (answer as { subscribers_count: number }[]).map((one) => ({
      ...one,
      subscribers_count: one.subscribers_count + more,
    }));
  });
  const load = async () => {
    await store.userInfo.get(me.address)?.loadRelations(["subscribers"], (address, key) => store[key].load(address));
    return asked.filter((method) => method === "getusersubscribers").length;
  };
  await store.userInfo.load([me.address], true);
  expect([await load(), await load()]).toEqual([1, 1]);
  await store.userInfo.load([me.address], true, true);
  expect(await load()).toBe(1);
  more = 1;
  vi.setSystemTime(Date.now() + 2000);
  await store.userInfo.load([me.address], true, true);
  expect(store.userInfo.getmy()?.subscribers).not.toHaveLength(0);
  expect(await load()).toBe(2);
});

test("equal questions share one answer; forgetting drops late ones", async () => {
  const { store } = visit();
  const [one = "", other = ""] = world.people.map(({ address }) => address);
  await Promise.all([store.userInfo.load([one], true), store.userInfo.load([one, other], true)]);
  await store.userInfo.load([one, other], true);
  expect(asked).toEqual(["getuserprofile", "getuserprofile"]);
  expect(store.userInfo.get(one)?.subscribes_loaded).toBe(false);
  await store.userInfo.load([one]);
  expect(store.userInfo.get(one)?.subscribes_loaded).toBe(true);
  // A light record doesn't take the lists away
  await store.userInfo.load([one], true, true);
  expect(store.userInfo.get(one)?.subscribes_loaded).toBe(true);

  const late = store.userInfo.load([other], true, true);
  store.clearStorageAndObjects();
  await late;
  expect(store.userInfo.get(other)).toBeUndefined();
});

test("a database that hangs keeps no record from anybody, and only the first one waits for it", async () => {
  vi.useFakeTimers({ toFake: ["Date", "setTimeout"] });
  cache.get = () => new Promise(() => {});
  const { store } = visit();
  const [one, other] = world.people;
  void store.userInfo.load([one?.address ?? ""], true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(store.userInfo.get(one?.address ?? "")?.name).toBe(one?.name);
  await store.userInfo.load([other?.address ?? ""], true);
  expect(store.userInfo.get(other?.address ?? "")?.name).toBe(other?.name);
});

test("a single record counts as a list of it, and an empty one as none", async () => {
  const answers: Readonly<Record<string, unknown>> = {
    getuserstate: { address: "P1", reputation: 5 },
    getuseraddress: { name: "ann", address: "P1" },
    getaccountsetting: { d: '{"pin":"post"}' },
    getusersubscribers: {},
  };
  const { store } = visit(async (method) => answers[method]);
  await store.accSet.load("P1");
  expect([
    (await store.userState.load("P1")).get("P1")?.reputation,
    await store.nameAddress.load("ann"),
    store.accSet.get("P1")?.pin,
    await store.subscribers.load("P1"),
  ]).toEqual([5, "P1", "post", []]);
});

test("a link whose video server gave no answer is no video", async () => {
  const { share } = visit().store;
  const videos = { "peertube://a/1": { uuid: "1" } as VideoRecord, errors: ["peertube://a/2"] };
  await share.request(async () => ({ contents: [], videos }), "page");
  expect([...share.videos.keys()]).toEqual(["peertube://a/1"]);

  // Long feeds would fill the memory
  const more = Object.fromEntries(Array.from({ length: 100 }, (_, index) => [`peertube://b/${index}`, { uuid: "2" }]));
  await share.request(async () => ({ contents: [], videos: more as Record<string, VideoRecord> }), "next page");
  expect([...share.videos.keys()]).toEqual(Object.keys(more));
});

test("who followed while nobody was here is counted in the profile already", async () => {
  const { store } = visit();
  await store.userInfo.load([me.address]);
  const { subscribers_count } = store.userInfo.getmy() ?? {};
  const updated = vi.fn();
  store.updatelisteners.set("test", updated);
  const time = Date.now() / 1000 - 3600;
  store.ws.update("subscribe", {
    msg: "event",
    mesType: "subscribe",
    addr: me.address,
    addrFrom: "P1",
    txid: "t",
    time,
  });
  await expect.poll(() => updated.mock.calls).toHaveLength(1);
  expect(store.userInfo.getmy()?.subscribers_count).toBe(subscribers_count);
});

test("others' acts change what is on the screen, once each", async () => {
  const { store } = visit();
  await store.userInfo.load([me.address]);
  const changes: string[] = [];
  store.changelisteners.set("test", ({ kind, ids }) => changes.push(`${kind} ${ids.size}`));
  const updates: unknown[] = [];
  store.updatelisteners.set("test", ({ type, alias }) => updates.push([type, alias.actor, alias.txid]));
  const { subscribers_count = 0 } = store.userInfo.getmy() ?? {};
  const time = Date.now() / 1000;
  const notice = { msg: "event", mesType: "subscribe", addr: me.address, addrFrom: "P1", txid: "t", time } as const;
  store.ws.update("subscribe", notice);
  await expect.poll(() => updates).toEqual([["subscribe", "P1", "t"]]);
  expect(store.userInfo.getmy()?.subscribers_count).toBe(subscribers_count + 1);
  expect(changes).toEqual(["userInfo 1"]);

  // A comment that nobody here has read comes with its words
  const [post] = (await feed()).contents;
  const [comment] = (await rpc("getcomments", [post?.txid, "", ""])) as { id: string; address: string }[];
  const about = { posttxid: post?.txid ?? "", parentid: "", answerid: "", txid: comment?.id ?? "", time: 1 };
  const heard = new Promise((resolve) => store.updatelisteners.set("test", resolve));
  store.ws.update("comment", { msg: "comment", mesType: "post", addr: me.address, addrFrom: "P2", ...about });
  const alias = { type: "comment", id: comment?.id, txid: comment?.id, actor: "P2", address: comment?.address };
  expect(await heard).toMatchObject({ type: "comment", status: "completed", alias });
});

test("after a reload feeds have the post that one has just written", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  await store.share.request(feed, "home");
  const post = new Share("en");
  post.import({ m: "Written a minute ago", t: ["harbour"] });
  await queue.addActionAndSendIfCan(post);
  await wait(queue);
  asked = [];
  await visit().store.share.request(feed, "home");
  expect(asked).toEqual(["gethierarchicalstrip"]);
});

test("what the chain has confirmed is still so after a reload, also without a network", async () => {
  const { queue, store } = visit();
  await signIn(queue);
  await store.share.request(feed, "home");
  const contents = (await rpc("getcontents", [me.address])) as { txid: string }[];
  const [edited = "", removed = ""] = contents.map(({ txid }) => txid);
  await store.share.load([edited, removed]);
  await store.userInfo.load([me.address]);
  const { blocking = [] } = store.userInfo.getmy() ?? {};
  const stranger = world.people.find(({ address }) => address !== me.address && !blocking.includes(address));

  const edit = await store.share.get(edited)?.alias();
  edit?.caption.set("Said better");
  const block = new Blocking();
  block.address.set(stranger?.address);
  const settings = new Settings();
  settings.pin.set(edited);
  const removal = new Remove();
  removal.txidEdit.set(removed);
  for (const act of [edit, removal, block, settings]) if (act) await queue.addActionAndSendIfCan(act);
  await wait(queue);

  const next = visit().store;
  await next.share.load([edited, removed]);
  expect([next.share.get(edited)?.caption, next.share.get(removed)?.deleted ?? true]).toEqual(["Said better", true]);
  expect(await next.share.request(async () => "asked anew" as never, "home")).toBe("asked anew");
  failure = new NetworkFailure();
  await next.userInfo.load([me.address]);
  await next.accSet.load(me.address);
  expect(next.userInfo.getmy()?.relation(stranger?.address ?? "", "blocking")).toBeDefined();
  expect(next.accSet.get(me.address)?.pin).toBe(edited);
});
