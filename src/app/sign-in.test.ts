// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { bytesToHex } from "../base/hex-bytes";
import type { User } from "../identity/user";
import { Subscribe } from "../payloads/relations";
import { Share } from "../payloads/share";
import { PostDrafts } from "../platform/posts/post-drafts";
import { forgetUnsent } from "../platform/posts/unsent";
import { queueHost } from "./queue-host";
import { followOtherWindows, proxySigner } from "./sign-in";
import { testApplication } from "./testing";

test("a proxy gets no signature that opens another door", () => {
  const signature = (context = "") => context;
  const signer = proxySigner(() => ({ signature }) as unknown as User);
  for (const context of ["", "k3vT0a9Qx1LmZ8rB", "text/with/parts="]) expect(signer.signature(context)).toBe(context);
  for (const context of [
    "peertube",
    "auth:site.example",
    "app.example.org",
    "hello/app.example.org",
    "hello/app",
    "a\nb/App.example.org",
  ])
    expect(() => signer.signature(context)).toThrow("context");
});

test("records that another window holds keep nobody from leaving", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  vi.spyOn(app.zsdk, "clearDevice").mockReturnValue(new Promise(() => {}));
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const left = vi.fn();
  void app.user.signout().then(left);
  await expect.poll(() => vi.advanceTimersByTimeAsync(1000).then(() => left.mock.calls)).toHaveLength(1);
});

test("a window that meets another window's account before it hears of it opens anew for that person", async () => {
  const kept = new Map<string, string>();
  const protectedStore = {
    get: async (name: string) => kept.get(name),
    set: async (name: string, text: string) => void kept.set(name, text),
  };
  const shell = { plugins: { protectedStore } };
  const { app, person } = await testApplication({ shell });
  followOtherWindows(app);
  const reload = vi.spyOn(app, "reload").mockResolvedValue();
  const other = await testApplication({ shell, as: "Nora Vance" });
  await other.app.user.isSecretKept();
  // As every screen does that opens just now
  expect(await app.user.isState()).toBe(1);
  dispatchEvent(new StorageEvent("storage", { key: "mnemonic", oldValue: null, newValue: "v2:" }));
  await expect.poll(() => reload.mock.calls).toHaveLength(1);
  expect(app.zsdk.userInfo.getShortForm(person("Nora Vance").address).name).toBe("Nora Vance");
});

test("who signs in during a short break has their name as soon as it is over", async () => {
  const { app, network, person } = await testApplication();
  const { address } = person("Nora Vance");
  const told = vi.fn();
  app.zsdk.changelisteners.set(
    "bar",
    ({ ids }) => ids.has(address) && told(app.zsdk.userInfo.getShortForm(address).name),
  );
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  network.proxy.faults.next("getuserprofile", { lose: true }, 3);
  void app.user.signin(bytesToHex(person("Nora Vance").privateKey));
  await expect.poll(() => vi.advanceTimersByTimeAsync(100).then(() => told.mock.lastCall)).toEqual(["Nora Vance"]);
  expect(told.mock.calls[0]).toEqual([""]);
});

test("a newcomer whose solved captcha brings no coins gets another one, and not at once", async () => {
  const { app, network } = await testApplication();
  await app.user.signin("7".repeat(64));
  const host = queueHost(app);
  const [proxy = ""] = app.api.get.proxies().map(({ id }) => id);
  const { address } = app.user;
  const ask = async () => {
    const captcha = await host.prompts.captcha("balance", proxy);
    return { captcha, coins: host.network.requestCoins(proxy, { address: address.value, captcha, key: "balance" }) };
  };
  network.proxy.faults.next("free/balance", { refuse: "captcha" });
  const began = performance.now();
  const first = await ask();
  await expect(first.coins).rejects.toThrow("captcha");
  expect(performance.now() - began).toBeGreaterThan(900);
  const second = await ask();
  expect(second.captcha).not.toBe(first.captcha);
  await expect(second.coins).resolves.toBeTruthy();
});

test("what somebody has written still goes out after they have gone on as another of their accounts", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const [nora, wren] = [person("Nora Vance"), person("Wren Okafor")];
  await app.user.isSecretKept();
  const authors: string[] = [];
  network.world.chain.listeners.act.add(({ author }) => void authors.push(author));
  network.proxy.faults.next("sendrawtransactionwithmessage", { lose: true });
  const follow = new Subscribe();
  follow.address.set(person("Tilda Brimm").address);
  await app.Actions.addActionAndSendIfCan(follow).catch(() => {});
  await app.user.changeTo(wren.phrase ?? "");
  expect(authors).toEqual([]);
  await expect.poll(() => authors, { timeout: 60_000 }).toContain(nora.address);
  await app.user.signout();
  expect([...app.Actions.getAccounts().values()].filter(({ keyPair }) => keyPair)).toEqual([]);
});

test("words that are refused after their writer has gone on as another account are there when they come back", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Nora Vance");
  await app.user.isSecretKept();
  await app.Actions.prepare();
  const post = new Share("en");
  post.message.set("Typed for an hour");
  post.tags.set(["story"]);
  app.Actions.getAccounts().get(address)?.addAction(post).report();
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 17 });
  await app.user.changeTo(person("Wren Okafor").phrase ?? "");
  const kept = () => JSON.stringify(new PostDrafts(app.settings, address).get(""));
  await expect.poll(kept, { timeout: 20_000 }).toContain("Typed for an hour");
});

test.each([
  { account: "is still on the device", isRemoved: false },
  { account: "has left the device", isRemoved: true },
])("words that are refused the next morning, when their writer's account $account", async ({ isRemoved }) => {
  const { app, network, person, close } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Nora Vance");
  await app.user.isSecretKept();
  await app.Actions.prepare();
  const post = new Share("en");
  post.message.set("Typed on the train");
  post.tags.set(["story"]);
  const account = await app.Actions.addAccount(address);
  vi.spyOn(account, "processing").mockResolvedValue();
  const act = account.addAction(post);
  act.report();
  await app.user.changeTo(person("Wren Okafor").phrase ?? "");
  if (isRemoved) await forgetUnsent(app.settings, address);
  close();

  vi.setSystemTime(act.until.getTime() + 60_000);
  onTestFinished(() => void vi.useRealTimers());
  network.world.chain.mine();
  const { app: next } = await testApplication({ as: "Wren Okafor" });
  await expect.poll(() => next.Actions.getActionById(act.id)?.rejected).toBe("actions_rejectedByTime");
  const kept = () => [
    new PostDrafts(next.settings, address).get("")?.["message"],
    next.settings.get("latenews", address),
  ];
  const given = ["Typed on the train", [expect.objectContaining({ text: "postGivenBack" })]];
  await expect.poll(kept).toEqual(isRemoved ? [undefined, undefined] : given);
});
