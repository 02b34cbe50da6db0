// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import { openDeviceStorage } from "./device-storage";
import { FrontendLogger } from "./logger";

const settings = { allowed: true, test: false };
let posts: { path: string; rows: string[]; body: string }[];
let scope: Scope;
let isOffline = true;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 5, 15, 4, 5) });
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Browser");
  posts = [];
  scope = new Scope();
  Object.assign(settings, { allowed: true, test: false });
  vi.stubGlobal("fetch", async (address: string, { body }: { body: string }) => {
    posts.push({ path: address.replace("https://metrics.example/", ""), rows: body.split(/(?<=\)),(?=\()/), body });
    if (isOffline) throw new TypeError("Offline");
    return new Response("{}");
  });
  isOffline = true;
  localStorage.clear();
});

afterEach(() => {
  scope.close();
  vi.useRealTimers();
});

function logger(metrics: string | undefined = "https://metrics.example"): FrontendLogger {
  const storage = openDeviceStorage(() => localStorage);
  const host = {
    test: settings.test,
    sendUserStatistics: () => settings.allowed,
    language: () => "de",
    storage,
    release: "1.2.3",
  };
  return new FrontendLogger(metrics ? { ...host, metrics } : host, scope);
}

const nextBatch = () => vi.advanceTimersByTimeAsync(30_000);

test("rows are value lists that no value can leave", async () => {
  const Logger = logger();
  Logger.info({ actionId: "POST_COMPLAIN", actionSubType: "a'); drop\\", actionValue: "\0spam" });
  Logger.info({ actionId: "VIDEO_PERFORMANCE", actionSubType: "broken", actionValue: "it's | 3", film: "f1" });
  Logger.error({ err: "TRANSACTION_ERROR", code: 802, payload: "it's" });
  await nextBatch();
  const guid = /'([\da-f-]{36})'/.exec(posts[0]?.body ?? "")?.[1];
  const date = "2026-03-05 15:04:35";
  expect(posts.map(({ path, body }) => [path, body])).toEqual([
    [
      "front/action/v2",
      [
        `('POST_COMPLAIN','a''); drop\\\\','spam','${date}','0.0.1','Browser','${guid}','de')`,
        `('VIDEO_PERFORMANCE','broken','it''s | 3','${date}','1.2.3','Browser','f1','no')`,
      ].join(","),
    ],
    ["front/add", `('error','${date}','',802,'"it''s"','TRANSACTION_ERROR','Browser','${guid}')`],
  ]);
});

test("ten rows of a kind go every half minute, and nothing is sent twice", async () => {
  const Logger = logger();
  for (let count = 0; count < 25; count++) Logger.info({ actionId: "POST_CREATED", actionValue: count });
  for (let batch = 0; batch < 4; batch++) await nextBatch();
  expect(posts.map(({ rows }) => rows.length)).toEqual([10, 10, 5]);
});

test("choices of one kind share a row", async () => {
  const Logger = logger();
  for (const actionValue of ["a", "b", "a"]) {
    Logger.info({ actionId: "SELECT_FEED_TAG", actionSubType: "SELECT", actionValue });
    Logger.info({ actionId: "SELECT_FEED_SECTION", actionValue });
  }
  Logger.info({ actionId: "SELECT_FEED_TAG", actionSubType: "DESELECT", actionValue: "b" });
  await nextBatch();
  expect(posts[0]?.rows.map((row) => row.split("','").slice(0, 3).join(" "))).toEqual([
    "('SELECT_FEED_TAG SELECT a,b",
    "('SELECT_FEED_SECTION  a",
    "('SELECT_FEED_SECTION  b",
    "('SELECT_FEED_TAG DESELECT b",
  ]);
});

test.each([
  ["said no", { allowed: false, test: false }, ["USER_COMPLAIN"]],
  ["is on the test network", { allowed: true, test: true }, ["USER_COMPLAIN", "ERROR"]],
])("of somebody who %s only this is sent", async (_, given, sent) => {
  Object.assign(settings, given);
  const Logger = logger();
  const report = () => {
    Logger.info({ actionId: "POST_CREATED" });
    Logger.info({ actionId: "USER_COMPLAIN", active: true });
    Logger.error({ err: "ERROR" });
  };
  isOffline = false;
  report();
  await nextBatch();
  expect(posts.flatMap(({ body }) => /USER_COMPLAIN|POST_CREATED|ERROR(?=')/.exec(body)?.[0])).toEqual(sent);
});

test("a complaint is sent until it has arrived, also by the next visit, and then never again", async () => {
  const complain = () => logger().info({ actionId: "POST_COMPLAIN", actionSubType: "post", active: true });
  complain();
  await nextBatch();
  scope.close();
  scope = new Scope();
  logger();
  isOffline = false;
  await nextBatch();
  const sent = posts.length;
  expect(new Set(posts.map(({ body }) => body)).size).toBe(1);
  await nextBatch();
  expect([sent > 2, posts.length - sent, localStorage.length]).toEqual([true, 0, 0]);
});

test("a no also holds for what still waits; without an endpoint nothing waits", async () => {
  const Logger = logger();
  Logger.info({ actionId: "POST_CREATED" });
  Logger.error({ err: "ERROR" });
  settings.allowed = false;
  await nextBatch();
  settings.allowed = true;
  logger("").error({ err: "ERROR" });
  await nextBatch();
  expect(posts).toEqual([]);
});

test("a stalling video is reported once a minute at most, other failures at once", async () => {
  const Logger = logger();
  const report = (videoErrorType: string) =>
    Logger.error({ err: "VIDEO_LOADING_ERROR", level: "warning", videoErrorId: "video", videoErrorType });
  for (let count = 0; count < 10; count++) {
    report("bufferStalledError");
    await vi.advanceTimersByTimeAsync(6000);
  }
  expect(posts).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  report("bufferStalledError");
  report("bufferStalledError");
  report("fragLoadError");
  report("fragLoadError");
  await nextBatch();
  expect(posts.map(({ rows }) => rows.length)).toEqual([2]);
});

const loop: Record<string, unknown> = {};
loop["loop"] = loop;

test.each([
  ["abc", '"abc"'],
  [{ a: { b: 1 } }, '{"a":{}}'],
  [{ response: { data: { code: 3 } }, config: {} }, '{"code":3}'],
  [
    { host: "a.example", accessToken: "1", login: { host: "b", password: "1" } },
    '{"host":"a.example","login":{"host":"b"}}',
  ],
  [new TypeError("Broken"), expect.stringMatching(/^{"stack":"TypeError: Broken.*","message":"Broken"}$/)],
  [
    undefined,
    expect.stringMatching(
      /^{"error":"Unable to stringify received error. Report: .+","type":"ERROR_PROCESSING_FAILED"}$/,
    ),
  ],
  [loop, expect.stringMatching(/"type":"ERROR_PROCESSING_FAILED"}$/)],
])("the payload %o is sent as %s", async (payload, text) => {
  logger().error({ payload });
  await nextBatch();
  const sent = /400,'(.*)','','Browser'/s.exec(posts[0]?.body ?? "")?.[1] ?? "";
  const read = sent.replaceAll("''", "'").replaceAll("\\\\", "\\");
  expect(read).toEqual(text);
});
