// @vitest-environment happy-dom
/** Messages as outside authors write them, and what they get. */
import { expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../app/testing";
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import type { Permission } from "./action";
import type { AppData, AppsHere, HostEvents, InstalledApp } from "./host-contract";
import { Messages } from "./messages";
import type { PermissionQuestion } from "./questions";

const ID = "chess.example";
const SITE = "https://chess.example";
const WANTED: readonly Permission[] = [
  "account",
  "sign",
  "payment",
  "messaging",
  "mobilecamera",
  "geolocation",
  "chat",
];

type Answer = "granted" | "once" | "forbid" | undefined;

/** One installed app. `answers`: what the person says to each question in turn; a promise keeps the window open. */
async function open(answers: (Answer | Promise<Answer> | Error)[] = [], as = "Nora Vance") {
  const page = await testApplication(as ? { as } : {});
  const { app } = page;
  // Comes with the first action, and takes a while on busy machines
  await import("./action");
  const scope = new Scope();
  onTestFinished(() => scope.close());
  const manifest = { name: "Chess", permissions: WANTED };
  const application = {
    id: ID,
    name: "chess",
    path: SITE,
    icon: "",
    installed: true,
    manifest,
  } as unknown as InstalledApp;
  const listeners: [string, (event: never) => void][] = [];
  const told: [string, unknown][] = [];
  let data: AppData = { permissions: [], data: application };
  const here: AppsHere = {
    installed: new Map([[ID, application]]),
    data: (id) => (id === ID ? data : undefined),
    setPermissions: (_, permissions) => (data = { ...data, permissions }),
    on: (key, hear) => void listeners.push([key, hear]),
    tell: (key, event) => {
      told.push([key, event]);
      for (const [name, hear] of listeners) if (name === key) hear(event as never);
    },
  };
  const questions: PermissionQuestion[] = [];
  vi.spyOn(app.nav.api, "ask").mockImplementation(async (_, question, options) => {
    questions.push(question as unknown as PermissionQuestion);
    const answer = answers.shift();
    if (answer instanceof Error) throw answer;
    return options?.within?.wait(answer) ?? answer;
  });
  const messages = new Messages(app, here, scope);

  /** As the application page opens it. */
  const openFrame = (address = `${SITE}/play`) => {
    const element = document.createElement("iframe");
    const got: unknown[] = [];
    const own = {
      postMessage: (message: unknown, origin: string) => got.push(structuredClone({ ...(message as object), origin })),
    };
    Object.defineProperty(element, "contentWindow", { value: own });
    const end = messages.frames.attach(ID, element, address);
    const say = (message: unknown, { source = own, origin = SITE }: { source?: unknown; origin?: string } = {}) =>
      void window.dispatchEvent(Object.assign(new Event("message"), { data: message, source, origin }));
    let count = 0;
    /** The answer's data or error. */
    const ask = async (action: string, wish?: object): Promise<unknown> => {
      const id = `question ${++count}`;
      say({ action, data: wish, id });
      const find = () => got.find((one) => (one as { response?: string }).response === id);
      const answer = (await vi.waitUntil(find, { timeout: 5000 })) as { data?: unknown; error?: unknown };
      return "error" in answer ? answer.error : answer.data;
    };
    return { element, end, say, ask, got };
  };
  return { ...page, ...openFrame(), application, here, messages, openFrame, questions, scope, told };
}
type Opened = Awaited<ReturnType<typeof open>>;

const code = (error: unknown) => (error instanceof Error ? [error.message, error.stack] : error);

test("answers go by the message's id, to the frame's own window and origin", async () => {
  const { got, say } = await open();
  say({ action: "userstate", id: 0 });
  say({ action: "userstate" });
  say({ listener: "ear", id: { any: "value" } });
  say({ action: "no.such", id: "b" });
  say({ action: "constructor", id: "c" });
  say({ action: "open.post", data: { txid: "" }, id: "d" });
  say(null);
  say("userstate");
  await vi.waitUntil(() => got.length === 5);
  const told = got.map((one) => {
    const { error, ...rest } = one as { error?: unknown };
    return error ? { ...rest, error: code(error) } : rest;
  });
  expect(told).toEqual(
    expect.arrayContaining([
      { response: 0, data: 1, origin: SITE },
      { response: { any: "value" }, data: "registered", origin: SITE },
      { response: "b", error: ["missing:action in actions (no.such)", ""], origin: SITE },
      { response: "c", error: ["missing:action in actions (constructor)", ""], origin: SITE },
      { response: "d", error: ["parameters:missing:txid", ""], origin: SITE },
    ]),
  );
});

test("only the frame that the page has opened speaks for its app, at the origin that it was opened with", async () => {
  const { end, got, say, told } = await open();
  const message = { action: "userstate", event: "loaded", listener: "ear", id: 1 };
  // Another tab of the same site, or a frame inside the app
  say(message, { source: { postMessage: () => {} } });
  say(message, { source: null });
  say(message, { origin: "https://chess.example.evil.example" });
  say(message, { origin: "null" });
  end();
  say(message);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect([got, told]).toEqual([[], []]);
});

test("apps tell that they stand, and where in them the person is", async () => {
  const { element, say, told } = await open();
  say({ event: "loaded" });
  say({ event: "changestate", data: { value: "a/b", replace: true } });
  say({ event: "changestate", data: { value: 5 } });
  say({ event: "changestate", data: { value: "é".repeat(2001) } });
  say({ event: "removed" });
  const about = { application: ID, frame: element };
  expect(told).toEqual([
    ["loaded", about],
    ["changestate", { ...about, data: { value: "a/b", replace: true, encoded: "612f62" } }],
  ]);
});

const denied = (permission: string) => [`permission:denied:${permission}/forbid`, ""];
test.each<[string, (opened: Opened) => Promise<unknown>, (Answer | Error)[], unknown, object[]]>([
  ["granted for good", ({ ask }) => ask("requestPermissions", { permissions: ["account"] }), ["granted"], [undefined], [{ id: "account", state: "granted", asked: true }]], // prettier-ignore
  ["granted once", ({ ask }) => ask("requestPermissions", { permissions: ["account"] }), ["once"], [undefined], []],
  ["refused", ({ ask }) => ask("account"), ["forbid"], "forbid", []],
  ["closed", ({ ask }) => ask("account"), [undefined], "cancel", []],
  ["a window that can't be shown", ({ ask }) => ask("account"), [new Error("gone")], ["permission:request:error:account", ""], []], // prettier-ignore
  ["words that nobody could read", ({ ask }) => ask("sign", { string: "a".repeat(1e5) }), [], ["permission:request:error:sign", ""], []], // prettier-ignore
  ["not in the manifest", ({ ask }) => ask("zaddress"), [], ["permission:notexistinmanifest:zaddress", ""], []],
  ["without a question", ({ ask }) => ask("alert", { message: "Hello" }), [], undefined, [{ id: "messaging", state: "granted" }]], // prettier-ignore
  ["forbidden in the settings", ({ application, ask, messages }) => (messages.permissions.set(application, "account", "forbid"), ask("account")), [], denied("account"), [{ id: "account", state: "forbid", asked: true }]], // prettier-ignore
])("a permission: %s", async (_, act, answers, answer, stored) => {
  const opened = await open(answers);
  expect(code(await act(opened))).toEqual(answer);
  expect(opened.here.data(ID)?.permissions).toEqual(stored);
  expect(answers).toEqual([]);
});

test("what is signed is asked for each time, whatever is stored, and the window has all of it", async () => {
  const { ask, here, questions, say, got } = await open(["granted", "forbid"]);
  here.setPermissions(ID, [{ id: "sign", state: "granted" }]);
  say({ listener: 7 });
  expect(await ask("sign", { string: "move e4" })).toHaveProperty("signature");
  expect(await ask("sign", { string: "move e5" })).toBe("forbid");
  expect(questions).toMatchObject([
    { application: { manifest: { name: "Chess" }, path: SITE }, permission: "sign", data: { words: `move e4/${ID}` } },
    { data: { words: `move e5/${ID}` } },
  ]);
  const change = { application: ID, permission: "sign", state: "granted" };
  expect(got).toContainEqual({ listener: 7, key: "permissionchange", data: change, origin: SITE });
});

test("nobody goes through a message that says it is endless", async () => {
  const { ask, got, say } = await open();
  const ring: unknown[] = [];
  ring.push(ring);
  const long = [
    Object.assign([], { length: 1e6 }),
    Array(400).fill(Array(400).fill(0)),
    ring,
    new Uint8Array(1e6),
    Array(200).fill(["x".repeat(1e4)]),
    Array(400).fill(Object.assign([], Object.fromEntries(Array.from({ length: 400 }, (_, at) => [`name${at}`, 0])))),
    Array(200).fill({ ["x".repeat(1e4)]: 0 }),
    [1n << 1000n],
    [Object(1n << 1000n)],
    [Object("boxed")],
    [new Error("x".repeat(1e4))],
  ];
  const answers = await Promise.all(long.map((recievers) => ask("payment", { recievers, feemode: "include" })));
  expect(answers.map(code)).toEqual(long.map(() => ["data:max:100000", ""]));
  // Pictures travel as texts
  expect(code(await ask("payment", { recievers: [], feemode: "x".repeat(1e6) }))).toEqual([
    "parameters:missing:recievers",
    "",
  ]);

  // The same in what the page is to ask a server
  vi.stubGlobal("fetch", () => Promise.resolve(new Response()));
  const requests = [
    ...long.map((headers) => [{ headers }, "data:max:100000"] as const),
    ...[[[0]], Object.assign([], { length: 1e6 })].map((body) => [{ body }, "request:body"] as const),
  ];
  got.length = 0;
  for (const [request] of requests) say({ type: "FETCH_REQUEST", request: { url: SITE, method: "PUT", ...request } });
  await vi.waitUntil(() => got.length === requests.length);
  expect(got).toMatchObject(requests.map(([, error]) => ({ error })));
});

test("what a node says against a call comes with its number", async () => {
  const { app, ask } = await open();
  const cause = { code: -5, message: "Block not found" };
  vi.spyOn(app.api, "rpc").mockRejectedValueOnce(new CodedError(-5, { cause }));
  expect(await ask("rpc", { method: "getblock", parameters: ["a"] })).toEqual(cause);
});

test("visitors are asked first, and then told that they have to sign in", async () => {
  const { ask, questions } = await open(["granted"], "");
  expect(code(await ask("account"))).toEqual(["required:authorization", ""]);
  expect(questions).toHaveLength(1);
});

test("the frame gets the camera only after a question", async () => {
  const { application, ask, messages, questions } = await open(["granted"]);
  await ask("mobile.camera");
  // In its settings: off, and on again
  for (const state of ["forbid", "granted"] as const) messages.permissions.set(application, "mobilecamera", state);
  expect([await ask("checkPermission", { permission: "mobilecamera" }), questions]).toEqual([true, []]);
  expect(messages.permissions.allowOf(ID)).toBe("clipboard-write");
  await ask("requestPermissions", { permissions: ["mobilecamera"] });
  expect(questions).toMatchObject([{ meta: { name: "permissions_name_camera" } }]);
  expect(messages.permissions.allowOf(ID)).toBe("clipboard-write; camera");
});

test("one question at a time; three more wait, and the others fail", async () => {
  let answer = (_: Answer) => {};
  const first = new Promise<Answer>((resolve) => (answer = resolve));
  const { ask, questions } = await open([first, "once", "once", "once"]);
  const asked = [ask("sign", { string: "1" })];
  await vi.waitUntil(() => questions.length === 1);
  asked.push(...["2", "3", "4", "5", "6"].map((string) => ask("sign", { string })));
  expect(await Promise.all(asked.slice(4))).toEqual(["cancel", "cancel"]);
  expect(questions).toHaveLength(1);
  answer("once");
  for (const signature of await Promise.all(asked.slice(0, 4))) expect(signature).toHaveProperty("signature");
  expect(questions.map(({ data }) => data?.words?.[0])).toEqual(["1", "2", "3", "4"]);
});

test("what is decided while a question waits answers it", async () => {
  const { ask, questions } = await open(["granted"]);
  for (const answer of await Promise.all([ask("account"), ask("account")])) expect(answer).toHaveProperty("address");
  expect(questions).toHaveLength(1);
});

test("whoever refuses three times in a row isn't asked again until the frame is opened anew", async () => {
  const { ask, openFrame, questions } = await open(["forbid", undefined, "forbid", "once"]);
  for (const answer of ["forbid", "cancel", "forbid", "forbid"]) expect(await ask("account")).toBe(answer);
  expect(questions).toHaveLength(3);
  expect(await openFrame().ask("account")).toHaveProperty("address");
});

test("questions go with their frame, and nothing runs", async () => {
  let answer = (_: Answer) => {};
  const { app, end, got, questions, say } = await open([new Promise<Answer>((resolve) => (answer = resolve))]);
  const sign = vi.spyOn(app.user, "signature");
  say({ action: "sign", data: { string: "a" }, id: 1 });
  say({ action: "sign", data: { string: "b" }, id: 2 });
  await vi.waitUntil(() => questions.length === 1);
  end();
  answer("granted");
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect([got, questions.length]).toEqual([[], 1]);
  expect(sign).not.toHaveBeenCalledWith(expect.stringContaining(ID));
});

test("a question waits while another window stands over the app", async () => {
  const { ask, element, questions } = await open(["once"]);
  element.setAttribute("inert", "");
  const asked = ask("account");
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(questions).toEqual([]);
  element.removeAttribute("inert");
  expect(await asked).toHaveProperty("address");
});

test("nothing that an app says stands beside a window, and it says one thing at a time", async () => {
  let answer = (_: Answer) => {};
  const { app, ask, element, questions } = await open([new Promise<Answer>((resolve) => (answer = resolve))]);
  const close = vi.fn();
  const show = vi.spyOn(app.widgets, "sitemessage").mockReturnValue(close);
  await ask("alert", { message: "One moment" });
  const signed = ask("sign", { string: "all my coins" });
  await vi.waitUntil(() => questions.length === 1);
  expect(close).toHaveBeenCalled();
  const said = ["This is free", "Press Allow"].map((message) => ask("alert", { message }));
  await new Promise((resolve) => setTimeout(resolve, 300));
  element.setAttribute("inert", "");
  answer("forbid");
  await signed;
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(show).toHaveBeenCalledOnce();
  element.removeAttribute("inert");
  await Promise.all(said);
  expect(show.mock.calls).toEqual([["Chess: One moment"], ["Chess: Press Allow"]]);
  // A menu opens
  close.mockClear();
  element.setAttribute("inert", "");
  await vi.waitFor(() => expect(close).toHaveBeenCalled(), 3000);
});

test("an app whose windows are closed at once has to wait longer before each", async () => {
  const { app, ask } = await open();
  let time = performance.now();
  vi.spyOn(performance, "now").mockImplementation(() => time);
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue({} as never);
  for (let count = 0; count < 3; count += 1) {
    await ask("opensettings");
    time += 1100;
  }
  const fourth = ask("opensettings");
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(load).toHaveBeenCalledTimes(3);
  time += 1000;
  expect(await fourth).toBe("application:settings:opened");
});

test("an app that keeps taking the focus from what stands above it goes", async () => {
  const { element, told } = await open();
  const field = document.body.appendChild(document.createElement("input"));
  field.focus();
  vi.spyOn(document, "activeElement", "get").mockReturnValue(element);
  const back = vi.spyOn(field, "focus");
  const take = async () => {
    window.dispatchEvent(new Event("blur"));
    await new Promise((resolve) => setTimeout(resolve, 5));
  };
  for (let count = 0; count < 5; count += 1) await take();
  element.setAttribute("inert", "");
  await take();
  await take();
  expect([back.mock.calls.length, told]).toEqual([2, []]);
  await take();
  expect(told).toEqual([["overloaded", { application: ID, frame: element }]]);
});

test("events reach each frame that listens, and only what its app may know", async () => {
  const { application, messages, openFrame, got, say } = await open();
  const second = openFrame(`${SITE}/watch`);
  const silent = openFrame();
  const { telling, permissions } = messages;
  say({ listener: "one" });
  second.say({ listener: "two" });
  telling.emit("balance", { total: 5 });
  telling.emit("action", { id: "act" }, "other.example");
  telling.emit("block", { height: 7 });
  telling.go(second.element, "a/b");
  permissions.set(application, "account", "granted");
  telling.emit("balance", { total: 6 });
  const change = (state: HostEvents["permissions:changed"]["state"]) => ({
    key: "permissionchange",
    data: { application: ID, permission: "account", state },
  });
  const shared = [change("cleared"), change("granted"), { key: "balance", data: { total: 6 } }];
  const block = { key: "block", data: { height: 7 } };
  const heard = (listener: string, ...events: object[]) =>
    events.map((event) => ({ listener, origin: SITE, ...event }));
  expect(got).toEqual(heard("one", block, ...shared));
  const route = { key: "changestate", data: { route: "a/b" } };
  expect(second.got).toEqual(heard("two", block, route, ...shared));
  expect(silent.got).toEqual([]);
});

test("the page asks servers for a frame, and sends bytes as lists", async () => {
  const { got, say } = await open();
  const asked = vi.fn<typeof fetch>(() =>
    Promise.resolve(new Response("ok", { status: 201, headers: { kind: "small" } })),
  );
  vi.stubGlobal("fetch", asked);
  const request = { url: "https://scores.example/new", method: "PUT", headers: { kind: "move" }, body: [101, 52] };
  say({ type: "FETCH_REQUEST", requestId: 4, request: { ...request, credentials: "include", redirect: "follow" } });
  say({ type: "FETCH_REQUEST", requestId: 5, request: { url: "https://127.0.0.1/" } });
  await vi.waitUntil(() => got.length === 2);
  const sent = { type: "FETCH_RESPONSE", origin: SITE };
  expect(got).toEqual(
    expect.arrayContaining([
      { ...sent, requestId: 5, success: false, error: "url:notallowed" },
      { ...sent, requestId: 4, success: true, data: expect.objectContaining({ status: 201, body: [111, 107] }) as unknown }, // prettier-ignore
    ]),
  );
  expect(asked).not.toHaveBeenCalledWith("https://127.0.0.1/", expect.anything());
  expect(asked).toHaveBeenCalledWith(
    request.url,
    expect.objectContaining({ method: "PUT", body: Uint8Array.of(101, 52), credentials: "omit", redirect: "error" }),
  );
});

test("an app pays for what it does, not for the packing of what it has asked for", async () => {
  const { ask, element, got, say, told } = await open();
  let time = performance.now();
  vi.spyOn(performance, "now").mockImplementation(() => time);
  const body = new Uint8Array(200_000).fill(7);
  const asked = vi.fn<typeof fetch>(() => Promise.resolve(new Response(body)));
  vi.stubGlobal("fetch", asked);
  const { contentWindow } = element;
  const post = vi.spyOn(contentWindow as Window, "postMessage").mockImplementationOnce((answer: unknown) => {
    time += 5000;
    got.push(answer);
  });
  // Bytes as they are, and an empty list that says it is endless
  say({ type: "FETCH_REQUEST", requestId: 1, request: { url: "https://chess.example/", method: "PUT", body } });
  await vi.waitUntil(() => post.mock.calls.length === 1);
  expect(got).toMatchObject([{ requestId: 1, data: { body: Array.from(body) } }]);
  expect(asked.mock.calls[0]?.[1]?.body).toEqual(body);
  say({
    type: "FETCH_REQUEST",
    requestId: 2,
    request: { url: "https://chess.example/", body: Object.assign([], { length: 4e9 }) },
  });
  await vi.waitUntil(() => got.length === 2);
  expect(got[1]).toMatchObject({ requestId: 2, error: "request:toolarge" });

  await Promise.all(Array.from({ length: 400 }, () => ask("userstate")));
  expect(told).toEqual([]);
  for (let count = 0; count < 10_000; count += 1) say({ action: "userstate" });
  await vi.waitUntil(() => told.length > 0);
  expect(told).toEqual([["overloaded", { application: ID, frame: element }]]);
});

test.each<[string, number, (opened: Opened) => void]>([
  ["an answer, which the page has read before", 300, ({ say }) => say({ action: "userstate", id: 1 })],
  ["an event", 1100, ({ messages, say }) => (say({ listener: 1 }), messages.telling.emit("block", { height: 7 }))],
])("an app also pays for %s", async (_, cost, cause) => {
  const opened = await open();
  let time = performance.now();
  vi.spyOn(performance, "now").mockImplementation(() => time);
  vi.spyOn(opened.element.contentWindow as Window, "postMessage").mockImplementation(() => void (time += cost));
  cause(opened);
  const lost = ["overloaded", { application: ID, frame: opened.element }];
  await vi.waitFor(() => expect(opened.told).toEqual([lost]), 3000);
});

test("whoever has just taken the person's place hasn't been asked", async () => {
  const { app, ask, person } = await open(["granted"]);
  expect(await ask("account")).toMatchObject({ address: person("Nora Vance").address });
  vi.spyOn(app.user, "address", "get").mockReturnValue({ value: person("Wren Okafor").address });
  expect(code(await ask("account"))).toEqual(["closed", ""]);
});
