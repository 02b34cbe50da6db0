// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CodedError } from "../base/coded-error";
import { commonuserpoints } from "../cards/closeness";
import type { Application } from "../frame/application";
import { Localization } from "../localization/localization";
import type { UserStateRecord } from "../net/wire/records";
import { openDeviceStorage } from "../page/device-storage";
import { pUserInfo } from "../payloads/shown-profile";
import { AccountActs } from "./people/account-acts";
import { CaptchaService } from "./session/captcha";
import { CaptchaRequests } from "./session/captcha-requests";
import { Clearings } from "./session/clearing";
import { ErrorTable } from "./session/errors";
import { NodeTime } from "./session/node-time";
import { isChristmasTime } from "./platform";
import { Registrations } from "./session/registrations";
import type { StartUp } from "./session/start-up";
import { TitleManager } from "./session/title-manager";
import { Trust, type AccountLists } from "./people/trust";
import { hiddenComment } from "./people/hidden-comment";
import { Limits } from "./people/limits";
import { UserStates } from "./people/user-state";
import { UserQuestions } from "./people/user-questions";
import { Users } from "./people/users";

type Standing = Partial<UserStateRecord>;

let states: Record<string, Standing>;
let profiles: Record<string, pUserInfo>;
let me: string;
let notes: string[];
let app: Application;
const storage = openDeviceStorage(() => localStorage);
const rpc = vi.fn();
const fetchauth = vi.fn();

beforeEach(async () => {
  vi.useFakeTimers({ now: 1_767_000_000_000 });
  states = {};
  profiles = {};
  me = "";
  notes = [];
  localStorage.clear();
  rpc.mockReset();
  fetchauth.mockReset();
  const localization = new Localization("Corvella", storage, {} as never);
  await localization.more("interface");
  app = {
    localization,
    deviceStorage: storage,
    api: { rpc, fetchauth },
    shell: { kind: "web", plugins: {} },
    meta: { network: {} },
    map: { wallet: { id: "wallet", href: "wallet" } },
    module: () => undefined,
    Logger: { info: vi.fn(), error: vi.fn() },
    nav: {},
    sdk: { activity: { points: () => 1 } },
    user: {
      isState: async () => (me ? 1 : 0),
      address: {
        get value() {
          return me;
        },
      },
    },
    widgets: { sitemessage: (text: string) => notes.push(text) },
    zsdk: {
      userState: {
        get: (address: string) => states[address],
        getmy: () => states[me],
        load: async () => new Map(Object.entries(states)),
        change: (address: string, change: (state: Standing) => void) => change(states[address] ?? {}),
      },
      userInfo: {
        get: (address: string) => profiles[address],
        getmy: () => profiles[me],
        findlocal: (fits: (profile: pUserInfo) => boolean) => Object.values(profiles).find(fits),
        getShortForm: (address: string) => ({ real: address === "verified", dev: false }),
      },
      nameAddress: { load: vi.fn(async () => "found") },
    },
  } as unknown as Application;
});
afterEach(() => {
  vi.useRealTimers();
});

test.each<[unknown, string]>([
  [26, "5 posts a day"],
  ["26", "5 posts a day"],
  ["proxy", " / 1"],
  [-1, "onnection"],
  [2, "You have reached your limit of 15 posts"],
  [1, "Account is not activated"],
  [55, "onnection"],
  [new TypeError("x"), "onnection"],
  ["constructor", "onnection"],
  ["actions_noinputs", "enough coins"],
  ["actions_needsAccount", "sign in with the key"],
  ["actions_unheard", "onnection"],
  [new CodedError(-26, { cause: { message: "dust (code 64)" } }), "an amount too small"],
  [new CodedError(-26, { cause: { message: "non-final" } }), "non-final"],
  [new CodedError(-26, { cause: new CodedError(-26) }), "Error code: -26"],
  [-26, "Error code: -26"],
])("the failure %s is told as %j", (error, note) => {
  new ErrorTable(app).errorHandler(error);
  expect(notes).toEqual([expect.stringContaining(note)]);
});

const NOBODY: AccountLists = {
  verified: new Set(["verified"]),
  named: new Set(["maker"]),
  hidden: new Set(["hidden"]),
  hiddenOnSite: new Set(["site"]),
  tests: new Set(),
};
const old = { regdate: 1_600_000_000 };

test.each<[string, Standing, boolean]>([
  ["somebody", { ...old, reputation: -12 }, true],
  ["somebody", { ...old, reputation: -11.9 }, false],
  ["verified", { ...old, reputation: -100 }, false],
  ["hidden", old, true],
  ["site", old, true],
  ["somebody", { ...old, flags: { 1: 10 }, postcnt: 1 }, true],
  ["somebody", { ...old, flags: { 1: 10 }, postcnt: 2 }, false],
  ["somebody", { ...old, flags: { 1: 30 }, postcnt: 1, likers_count: 150, blockers_count: 50 }, false],
  ["somebody", { ...old, flags: { 2: 7 }, postcnt: 9, likers_count: 10 }, true],
  ["somebody", { ...old, firstFlags: { 1: 21 }, likers_count: 20 }, true],
  [
    "somebody",
    { ...old, reputation: 99, blockers_count: 101, subscribers_count: 9, flags: { 1: 51 }, postcnt: 60 },
    true,
  ],
])("%s with %j is hidden: %s", (address, standing, isHidden) => {
  me = "me";
  states[address] = standing;
  const trust = new Trust(app, NOBODY, { thislink: () => false });
  expect(trust.reputationBlocked(address)).toBe(isHidden);
  expect(trust.reputationBlockedNotMe(address)).toBe(isHidden);
  me = "";
  expect(trust.reputationBlockedNotMe(address)).toBe(false);
});

test("names that mislead are refused, forbidden ones masked", () => {
  const trust = new Trust(app, NOBODY, { thislink: () => false });
  const isRefused = (name: string, address?: string) => trust.isNotAllowedName({ name, ...(address && { address }) });
  expect(isRefused("The Tess4ar1ine", "x")).toBe(true);
  expect([isRefused("corvella", "maker"), isRefused("Corvella Fan", "x"), isRefused("Corvella")]).toEqual([
    false,
    true,
    false,
  ]);
  expect(trust.maskNotAllowedName("Fuck_é2")).toBe("F***_é2");
  expect(trust.maskNotAllowedName("Nora")).toBe("Nora");
});

test.each([
  ..."Sheila, Jan Heilmann, Ignazio, Benazir, Siriporn, Kikelomo, Yves Gandon".split(", "),
  // Words that only stand where two names meet
  ..."Klaus Lutz, Caleb Livingston, Mahmud Akbar, Hui Long, Gleb Lyadov, Marc Unthank, Matthew Horeb".split(", "),
])("%s is an ordinary name", (name) => {
  const trust = new Trust(app, NOBODY, { thislink: () => false });
  expect([trust.isNotAllowedName({ name, address: "x" }), trust.maskNotAllowedName(name)]).toEqual([false, name]);
});

test("comments of little trusted people are hidden for their links", () => {
  me = "me";
  const trust = new Trust(app, NOBODY, { thislink: (link = "") => link.startsWith("corvella") });
  const hidden = (message: string, reputation: number, scoreDown = 0) => {
    states["writer"] = { reputation };
    return hiddenComment(trust, { address: "writer", message, scoreDown });
  };
  expect(hidden("see evil.com/x", 19)).toBe("hiddenCommentLabelLink");
  expect(hidden("see corvella://post?s=1", 19)).toBe(false);
  expect(hidden("see evil.com/x", 20)).toBe(false);
  expect([hidden("", -0.5, 5), hidden("", -0.4, 5)]).toEqual(["hiddenCommentLabel", false]);
});

test("limits that run low, and what would raise them", async () => {
  const service = new UserStates(app);
  const limits = new Limits({ localization: app.localization, shell: app.shell, sdk: { ustate: service } });
  const low = (state: Standing) => limits.haslowlimits(state).map(({ key }) => key);
  expect(low({ post_unspent: 3, post_spent: 0 })).toEqual(["post"]);
  expect(low({ post_unspent: 4, video_unspent: 1, video_spent: 2 })).toEqual([]);
  expect(low({ video_unspent: 1, video_spent: 3 })).toEqual(["video"]);
  expect(limits.haszerolimits({ complain_unspent: 0 }).map(({ key }) => key)).toEqual(["complain"]);

  me = "me";
  const advice = async (state: Standing) => {
    states[me] = state;
    return limits.canincrease({ template: "trial" });
  };
  const rich = { balance: 1_200_000_000 };
  expect(await advice({ ...rich, reputation: 50, trial: true })).toEqual({ reputation: true, canuseapplacation: true });
  expect(await advice({ ...rich, reputation: 150, trial: false })).toEqual({ trial: true });
  expect(await advice({ ...rich, reputation: 150, trial: true })).toEqual({});

  states[me] = { comment_unspent: 1 };
  service.change(me, "comment");
  service.change(me, "comment");
  expect(states[me]).toEqual({ comment_unspent: 0, comment_spent: 2 });

  states[me] = { post_unspent: "4", post_spent: "12" };
  expect(new ErrorTable(app).errorHandlerSimple(2)).toContain("limit of 16 posts");
});

test("the node's time is asked for at most every ten seconds, and blocks count as an answer", async () => {
  const node = new NodeTime(app);
  rpc.mockResolvedValue({ time: 1_767_000_090, lastblock: { height: 7 } });
  await node.time();
  expect([node.timeDifference, node.currentBlock, localStorage.getItem("lastblock")]).toEqual([90, 7, "7"]);
  vi.advanceTimersByTime(3000);
  await node.time();
  vi.advanceTimersByTime(8000);
  node.heard(9);
  node.heard(8);
  await node.time();
  expect([rpc.mock.calls.length, node.currentBlock]).toEqual([1, 9]);
  vi.advanceTimersByTime(11_000);
  rpc.mockRejectedValue(new CodedError("proxy"));
  await expect(node.time()).rejects.toThrow("proxy");
  expect([node.timeDifference, node.currentBlock]).toEqual([90, 9]);
  rpc.mockResolvedValue({});
  await node.time();
  expect([node.timeDifference, node.currentBlock]).toEqual([0, 9]);

  // The answer is older than the block
  rpc.mockResolvedValue({ lastblock: { height: 9 } });
  const asked = node.refresh();
  node.heard(10);
  await asked;
  expect(node.currentBlock).toBe(10);
});

test("what carries the time asks for it once, and again after somebody has set the clock", async () => {
  const node = new NodeTime(app);
  const told = Date.now() / 1000 + 86_400;
  rpc.mockResolvedValue({ time: told, lastblock: { height: 7 } });
  node.heard(6);
  expect(await Promise.all([node.isKnown(), node.isKnown()])).toEqual([true, true]);
  vi.advanceTimersByTime(3_600_000);
  await node.isKnown();
  expect([rpc.mock.calls.length, node.timeDifference]).toEqual([1, 86_400]);
  vi.setSystemTime(told * 1000);
  await node.isKnown();
  expect([rpc.mock.calls.length, node.timeDifference]).toEqual([2, 0]);
  vi.setSystemTime(0);
  rpc.mockRejectedValue(new CodedError("proxy"));
  expect(await node.isKnown()).toBe(false);
});

test("the phrase is due until the person has seen it, whatever other accounts do", () => {
  me = "me";
  const registrations = new Registrations(app);
  registrations.load();
  registrations.add("other", 2);
  registrations.add("me", 1);
  expect([registrations.showprivate(), registrations.value("me")]).toEqual([false, 1]);
  localStorage.setItem("needshowkey_me", "true");
  expect(registrations.showprivate()).toBe(true);
  registrations.donotshowprivate();
  expect([registrations.showprivate(), registrations.value("me")]).toEqual([false, 0]);
  registrations.remove();
  const later = new Registrations(app);
  later.load();
  expect([later.value("other"), later.value("me")]).toEqual([2, 0]);
});

test("a solved captcha is remembered until a proxy names another", async () => {
  const captcha = new CaptchaRequests(app, new CaptchaService(app));
  fetchauth
    .mockResolvedValueOnce({ id: "a", done: false, result: "cat" })
    .mockResolvedValueOnce({ id: "a", done: true });
  expect(await captcha.get({ proxy: "p" })).toMatchObject({ id: "a", done: true });
  expect(fetchauth.mock.calls[1]).toEqual(["makecaptcha", { captcha: "a", text: "cat", angles: null }, { proxy: "p" }]);
  const later = new CaptchaService(app);
  later.load();
  fetchauth.mockResolvedValueOnce({ id: "b", done: false });
  await new CaptchaRequests(app, later).get({ refresh: true });
  expect(fetchauth.mock.calls[2]?.[1]).toEqual({ captcha: "a" });
  expect([later.done, later.current, localStorage.getItem("capcha")]).toEqual([null, "b", null]);
});

test("names lead to addresses, the nearest source first", async () => {
  const users = new Users(app);
  const lookUp = vi.mocked(app.zsdk.nameAddress.load);
  me = "PMe";
  profiles = { PMe: pUserInfo.from({ adr: "PMe", n: "Nora" }), PYou: pUserInfo.from({ adr: "PYou", n: "Wren" }) };
  users.nameaddressstorage.set("wren", "wrong").set("ilse", "PIlse");
  const found = ["NORA", "wren", "Ilse", "PC6CiRbyniRVhUfNTv4AJuwCKrTuy9zaXy"].map(users.addressByName);
  expect(await Promise.all(found)).toEqual(["PMe", "PYou", "PIlse", "PC6CiRbyniRVhUfNTv4AJuwCKrTuy9zaXy"]);
  expect(lookUp).not.toHaveBeenCalled();
  expect([await users.addressByName("Theo"), await new UserQuestions(app, users).nameExist("wallet")]).toEqual([
    "found",
    "tsrnsystem",
  ]);
  const write = vi.fn(() => "<both>");
  expect(users.replacePattern("@ann hi me@home.example and @bob!", write)).toBe("<both> hi me@home.example and !");
  expect(write).toHaveBeenCalledExactlyOnceWith(["@ann", " @bob"]);
  expect([commonuserpoints(app, undefined)("nobody"), commonuserpoints(app, profiles["PMe"])("PYou")]).toEqual([
    0.1, 4.1,
  ]);
});

test("whoever brought the person here is offered once, however many blocks come meanwhile", async () => {
  me = "me";
  profiles = { PBert: pUserInfo.from({ adr: "PBert", n: "Bert" }) };
  localStorage.setItem("mesubscribeRef", "PBert");
  const account = { updateUnspents: async () => [{}], actualBalance: () => ({ actual: 1 }) };
  const ask = vi.fn(async () => false);
  // A page that has just started, without the texts that come later
  const localization = new Localization("Corvella", storage, {} as never);
  Object.assign(app, { localization, Actions: { getCurrentAccount: () => account }, widgets: { ask } });
  Object.assign(app.zsdk.userInfo, { load: async () => {} });
  const acts = new AccountActs(app);
  await Promise.all([acts.subscribeRef(), acts.subscribeRef()]);
  expect([ask.mock.calls.length, localStorage.getItem("mesubscribeRef")]).toEqual([1, null]);
  const header: unknown = expect.stringContaining("follow");
  expect(ask).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ header }));
});

test("an account that was left while it is being deleted takes no other one with it", async () => {
  me = "me";
  const prepareTransaction = vi.fn(async () => ({}));
  const coins = { updateUnspents: async () => [{}], actualBalance: () => ({ actual: 1 }) };
  const account = { ...coins, prepareAction: () => ({ prepareTransaction }) };
  const addActionAndSendIfCan = vi.fn();
  const deactivateAccount = vi.fn();
  const removeAccount = vi.fn(async () => {
    me = "other";
  });
  Object.assign(app, {
    Actions: { getCurrentAccount: () => account, addActionAndSendIfCan },
    sdk: {
      ustate: { me: async () => ({}) },
      peertubeHandler: { allServers: async () => ["films.example"], removeAccount },
    },
    platform: { matrixchat: { deactivateAccount } },
  });
  const acts = new AccountActs(app);
  // Fresh coins can't be spent yet: nothing is deleted before it is sure that the account can go
  prepareTransaction.mockRejectedValueOnce(new CodedError("actions_noinputs_wait"));
  await expect(acts.deleteaccount()).rejects.toMatchObject({ code: "balance" });
  expect(removeAccount).not.toHaveBeenCalled();
  await expect(acts.deleteaccount()).rejects.toMatchObject({ code: "notprepared" });
  expect([deactivateAccount.mock.calls, addActionAndSendIfCan.mock.calls]).toEqual([[], []]);
});

test("an account goes although the chat's server never answers and nobody can be asked afterwards", async () => {
  me = "me";
  vi.stubGlobal("reportError", vi.fn());
  const coins = { updateUnspents: async () => [{}], actualBalance: () => ({ actual: 1 }) };
  const account = { ...coins, prepareAction: () => ({ prepareTransaction: async () => ({}) }) };
  const matrixchat = { deactivateAccount: () => new Promise(() => {}), destroy: vi.fn(), init: async () => {} };
  const addActionAndSendIfCan = vi.fn();
  Object.assign(app, {
    Actions: { getCurrentAccount: () => account, addActionAndSendIfCan },
    sdk: {
      ustate: { me: async () => ({}) },
      user: { get: () => Promise.reject(new Error("Offline")) },
      peertubeHandler: { allServers: async () => [] },
    },
    platform: { deletedtest: new Set(), matrixchat },
  });
  Object.assign(app.zsdk, { clear: { all: vi.fn() } });
  const deleted = new AccountActs(app).deleteaccount();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await deleted).toEqual(["timeout"]);
  expect(addActionAndSendIfCan).toHaveBeenCalledOnce();
});

test("own figures are refreshed every ten minutes, and a failed restart can be tried again", async () => {
  const refresh = vi.fn(async () => undefined);
  const sdk = { ustate: { meUpdate: refresh, clbks: new Map() }, user: { meUpdate: refresh } };
  Object.assign(app, {
    sdk: { ...sdk, node: { get: { time: refresh } }, registrations: { clbks: new Map() } },
    errors: { clear: vi.fn(), connection: () => false },
    reload: vi.fn(async () => undefined),
  });
  const prepare = vi.fn().mockRejectedValueOnce(new Error("no network")).mockResolvedValue(undefined);
  const clearings = new Clearings(app, { preparing: false, prepare } as unknown as StartUp, () => {});
  await clearings.update();
  vi.advanceTimersByTime(600_000);
  await Promise.all([clearings.update(), clearings.update()]);
  expect(refresh).toHaveBeenCalledTimes(3);

  await expect(clearings.appstate()).rejects.toThrow("no network");
  await Promise.all([clearings.appstate(), clearings.appstate()]);
  expect([prepare.mock.calls.length, vi.mocked(app.reload).mock.calls.length]).toEqual([2, 1]);
});

test.each([
  ["a member of whom nobody had heard", "not_in_progress_no_processing", { reputation: 1 }, true],
  ["a newcomer", "not_in_progress_no_processing", undefined, false],
  ["a member", "registered", { reputation: 1 }, false],
  ["who is still being prepared", "not_authorizated", { reputation: 1 }, false],
])("after a start without a network all opens anew for %s: only where it must", async (_, status, state, isNew) => {
  const reload = vi.fn(async () => undefined);
  Object.assign(app, {
    sdk: { ustate: { me: async () => state, clbks: new Map() }, registrations: { clbks: new Map() } },
    errors: { clear: vi.fn(), connection: () => false },
    user: { userRegistrationStatus: () => status },
    reload,
  });
  const start = { prepare: async () => undefined } as unknown as StartUp;
  expect(await new Clearings(app, start, () => {}).recover()).toBe(!isNew);
  expect(reload).toHaveBeenCalledTimes(isNew ? 1 : 0);
});

test("the title blinks with plain words and comes back", () => {
  document.title = "";
  const title = new TitleManager("Corvella");
  title.add("<b>New</b> &amp; unread");
  vi.advanceTimersByTime(700);
  expect(document.title).toBe("New & unread");
  title.add("Another");
  vi.advanceTimersByTime(1400);
  expect(document.title).toBe("Corvella");
  title.clear();
  expect(document.title).toBe("Corvella");
});

test("the season lasts from the middle of December to the middle of January", () => {
  const days = [new Date(2026, 11, 14), new Date(2026, 11, 15), new Date(2027, 0, 15), new Date(2027, 0, 16)];
  expect(days.map(isChristmasTime)).toEqual([false, true, true, false]);
});
