// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { unitsOf } from "../base/amounts";
import { makeid } from "../base/ids";
import { waitPromise } from "../base/wait";
import { viewOf } from "../notify/notice-view";
import { Comment } from "../payloads/comment";
import type { ActKind, PayloadOf } from "../payloads/acts";
import { Subscribe, SubscribePrivate } from "../payloads/relations";
import { CScore, UpvoteShare } from "../payloads/scores";
import { Share } from "../payloads/share";
import { Transaction } from "../payloads/transfer";
import type { CorvellaApplication } from "./application";
import { FakePhone } from "../../tests/fake-phone";
import { testApplication } from "./testing";

const SHAKY = ["getmissedinfo", "getrawtransaction", "getnodeinfo"] as const;

const ordered = (ids: readonly string[]) => ids.toSorted((one, other) => one.localeCompare(other));
const list = ({ platform }: CorvellaApplication) => platform.notices.list?.notices ?? [];

test("each kind of notice comes live, says who did what, and leads to the very place", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { app: other } = await testApplication({ as: "Marta Lindqvist" });
  const { chain } = network.world;
  const [nora, marta] = [person("Nora Vance").address, person("Marta Lindqvist").address];
  await expect.poll(() => app.platform.notices.list).toBeDefined();
  for (let piece = 0; piece < 12; piece += 1) chain.give(marta, 1e9);
  chain.mine(12);
  for (const one of [app, other]) await one.Actions.getCurrentAccount()?.updateUnspents(0);
  const act = async (window: CorvellaApplication, payload: PayloadOf<ActKind>): Promise<string> => {
    const { transaction } = await window.Actions.addActionAndSendIfCan(payload, undefined, window.user.address.value);
    chain.mine();
    return transaction ?? "";
  };
  const postOf = async (address: string) => {
    const { contents } = await app.api.rpc("getprofilefeed", [
      0,
      "",
      1,
      "",
      [],
      [],
      [],
      [],
      [],
      "",
      address,
      "",
      "",
      "",
    ]);
    return contents[0]?.txid ?? "";
  };
  const commentOn = (post: string, message: string, answered = "") => {
    const comment = Object.assign(new Comment(post), { parentid: answered, answerid: answered });
    comment.message.set(message);
    return comment;
  };
  const [hers, theirs] = [await postOf(nora), await postOf(marta)];

  const follow = new SubscribePrivate();
  follow.address.set(marta);
  await act(app, follow);
  const remark = await act(app, commentOn(theirs, "What a light"));

  const written = await act(other, commentOn(hers, `Fine bread <script>alert("bread")</script>`));
  const answer = await act(other, commentOn(theirs, "And what a wind", remark));
  await act(other, CScore.of(remark, nora, -1));
  const followed = new Subscribe();
  followed.address.set(nora);
  await act(other, followed);
  const stars = new UpvoteShare();
  stars.share.set(hers);
  stars.address.set(nora);
  stars.value.set(5);
  await act(other, stars);
  const post = new Share("en");
  post.message.set("The keeper has left");
  post.tags.set("harbour");
  const made = await act(other, post);
  const payload = Transaction.to([{ address: nora, amount: unitsOf(2) }], [marta], { message: "for the oven" });
  await other.sdk.orders.pay({ id: makeid(), payload });
  const won = chain.reward(nora, 3, "post");
  chain.mine();

  const profile = `authorn?address=${marta}`;
  const expected = {
    comment: ["post", `post?s=${hers}&commentid=${written}`],
    answer: ["answer", `post?s=${theirs}&commentid=${answer}&parentid=${remark}`],
    follower: ["subscribe", profile],
    stars: ["upvoteShare", `post?s=${hers}`],
    post: ["postfromprivate", `post?s=${made}`],
    coins: ["transaction", expect.stringMatching(/^transactionview\?stx=/)],
    reward: ["transaction", `transactionview?stx=${won}`],
  };
  await expect.poll(() => list(app).length).toBe(Object.keys(expected).length);
  const told = list(app).map((notice) => [notice.mesType ?? notice.msg, viewOf(notice, app)?.href]);
  expect(told).toEqual(expect.arrayContaining(Object.values(expected)));
  // People only want to hear of disliked comments if they have chosen so
  expect(app.platform.notices.count()).toBe(told.length);
  app.platform.notices.list?.seenAll();
  expect(app.platform.notices.count()).toBe(0);
  const stored = () =>
    JSON.parse(localStorage.getItem(`${nora}notificationsv15`) ?? "{}") as { notifications?: object[] };
  await expect.poll(() => stored().notifications?.filter((notice) => "seen" in notice).length).toBe(told.length);
});

test("who looks at something else sees a notice in the window's title, until it was read in another tab", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  await expect.poll(() => app.platform.notices.list).toBeDefined();
  document.title = "Home";
  const hasFocus = vi.spyOn(document, "hasFocus").mockReturnValue(false);
  window.dispatchEvent(new Event("blur"));
  const [addr, addrFrom] = [person("Nora Vance").address, person("Wren Okafor").address];
  await app.notifications?.messageHandler({ msg: "event", mesType: "subscribe", addr, addrFrom, txid: "a", time: 1 });
  await expect.poll(() => document.title).toMatch(/^Wren Okafor \S/);
  app.platform.notices.list?.seenAll();
  await waitPromise(1000);
  expect(document.title).toBe("Home");
  hasFocus.mockRestore();
});

test("a reader who has just gone isn't counted any more, also where the device's clock is fast", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const [addr, addrFrom] = [person("Nora Vance").address, person("Wren Okafor").address];
  const count = () => app.zsdk.userInfo.getmy()?.subscribers_count ?? 0;
  await expect.poll(() => app.platform.notices.list).toBeDefined();
  await app.zsdk.userInfo.load(addr, false, true);
  const before = count();
  vi.spyOn(app.platform, "timeDifference", "get").mockReturnValue(-3600);
  const time = Date.now() / 1000 - 3600;
  await app.notifications?.messageHandler({ msg: "event", mesType: "unsubscribe", addr, addrFrom, txid: "a", time });
  await expect.poll(count).toBe(before - 1);
});

/** `SEED=7` plays another history. */
const SEED = Number(process.env["SEED"] ?? 20);

test("lines break, nodes fall silent, pages crash: in the end every event is in its person's list, once", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  let seed = SEED;
  const chance = (count: number) => (seed = (seed * 48_271) % 2_147_483_647) % count;
  const names = ["Edda Holm", "Tilda Brimm"] as const;
  const windows: (Awaited<ReturnType<typeof testApplication>> & { readonly name: string })[] = [];
  const open = async (name: string) => {
    const opened = await testApplication({ as: name });
    // Their first visit is noted: from then on no event may be missing
    await expect.poll(() => localStorage.getItem(`${opened.person(name).address}notificationsv15`)).toContain("block");
    windows.push({ ...opened, name });
    return opened;
  };
  const { network, person } = await open(names[0]);
  await open(names[0]);
  await open(names[1]);
  const won = new Map<string, string[]>(names.map((name) => [name, []]));
  const { proxy, world } = network;
  const catchUp = () => {
    vi.setSystemTime(Date.now() + 61_000);
    return Promise.allSettled(windows.map(({ app }) => app.platform.ws.getMissed()));
  };

  const crash = async () => {
    const [crashed] = windows.splice(chance(windows.length), 1);
    if (!crashed) return;
    crashed.app.deviceStorage.setItem = () => false;
    crashed.close();
    await open(crashed.name);
  };
  const { subscribers } = proxy;
  const tell = subscribers.tell.bind(subscribers);

  for (let step = 0; step < 40; step += 1) {
    const name = names[chance(2)] ?? names[0];
    const win = () => won.get(name)?.push(world.chain.reward(person(name).address, 1));
    const deeds: readonly (() => Promise<unknown>)[] = [
      async () => proxy.subscribers.drop(),
      async () => proxy.faults.next(SHAKY, { lose: true }, 4),
      // A node that is behind doesn't know it yet
      async () => proxy.faults.next("getrawtransaction", { refuse: -5 }, 2),
      crash,
      // The page has heard of a block, and not yet of what is in it
      async () => {
        subscribers.tell = (message) => void setTimeout(() => tell(message), 40);
        win();
        world.chain.mine();
        await waitPromise(20);
        subscribers.tell = tell;
        await crash();
      },
      catchUp,
      () => waitPromise(50),
    ];
    const deed = deeds[chance(deeds.length * 2)];
    if (deed) await deed();
    else win();
    if (chance(2)) world.chain.mine();
  }
  world.chain.mine();
  // The trouble has an end
  for (const call of SHAKY) while (proxy.faults.take(call));
  for (const { app, name } of windows)
    await expect
      .poll(
        async () => {
          await catchUp();
          return ordered(list(app).map(({ txid = "" }) => txid));
        },
        { timeout: 60_000, interval: 300 },
      )
      .toEqual(ordered(won.get(name) ?? []));
  vi.useRealTimers();
}, 90_000);

test("after a long night all of it is there, also where the network would rather tell of the last few", async () => {
  const { app, close, network, person } = await testApplication({ as: "Priya Raman" });
  const { address } = person("Priya Raman");
  await expect.poll(() => localStorage.getItem(`${address}notificationsv15`)).toContain("block");
  expect(list(app)).toEqual([]);
  close();
  const won = Array.from({ length: 45 }, () => {
    const txid = network.world.chain.reward(address, 1);
    network.world.chain.mine();
    return txid;
  });
  const { app: next } = await testApplication({ as: "Priya Raman" });
  await expect.poll(() => ordered(list(next).map(({ txid = "" }) => txid))).toEqual(ordered(won));
});

test("a phone is registered for its accounts, goes where a pressed message leads, and forgets them with the sign-out", async () => {
  const phone = new FakePhone();
  const post = "ab".repeat(32);
  phone.pressed.push({ tap: true, json: JSON.stringify({ url: `/index?s=${post}&commentid=c1` }) });
  const { app, network, person } = await testApplication({ as: "Nora Vance", shell: phone });
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue({} as never);
  app.isReady();
  await expect.poll(() => load.mock.calls).toHaveLength(1);
  expect(load.mock.calls[0]?.[0]).toMatchObject({
    id: "post",
    href: `post?s=${post}`,
    inWnd: true,
    essenseData: { share: post, reply: { answerid: "c1", parentid: "", noaction: true } },
  });
  for (const json of [{ url: "/userpage?id=wallet" }, {}])
    phone.say("push.onMessage", { tap: true, json: JSON.stringify(json) });
  await expect.poll(() => load.mock.calls.map(([{ id }]) => id)).toEqual(["post", "wallet", "notifications"]);

  await expect.poll(() => app.notifications).toBeDefined();
  const { chain } = network.world;
  const data = {
    msg: "transaction",
    addr: person("Nora Vance").address,
    txid: chain.reward(person("Nora Vance").address, 1),
  };
  phone.say("push.onMessage", { data: JSON.stringify(data) });
  phone.say("push.onMessage", { data: { ...data, addr: person("Tilda Brimm").address, txid: "other" } });
  await expect.poll(() => list(app).map(({ txid }) => txid)).toEqual([data.txid]);

  const registered = async ({ api, options } = app) =>
    (await api.fetchauth("firebase/mytokens", { device: options.device })).tokens.map(({ token }) => token);
  await expect.poll(registered).toEqual(["a phone's token"]);
  // After a change to another account the phone still gets push messages for the first one
  await app.sdk.pool.changeTo(await app.sdk.pool.add(person("Wren Okafor").phrase ?? ""));
  await expect.poll(registered).toEqual(["a phone's token"]);
  expect(network.proxy.requests.get("firebase/revokedevice")).toBeUndefined();
  await app.user.signout();
  expect(localStorage.getItem("firebasetokens_v1")).toBe("{}");
  for (const as of ["Nora Vance", "Wren Okafor"])
    expect(await registered((await testApplication({ as })).app)).toEqual([]);
});
