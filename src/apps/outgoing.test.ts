// @vitest-environment happy-dom
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { codeOf } from "../base/coded-error";
import type { Application } from "../frame/application";
import { Outside } from "./outgoing";

const app = {
  meta: { url: "corvella.example", localApps: "localhost:8089" },
  options: { address: "https://corvella.example", url: "corvella.example" },
} as unknown as Application;

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ["https://chess.example/a?b=1", true],
  ["http://toolbox.localhost:8089/away", true],
  ["http://chess.example/", false],
  ["https://corvella.example/", false],
  ["https://www.corvella.example/", false],
  ["https://corvella.example./", false],
  ["https://name:word@chess.example/", false],
  ["https://localhost/", false],
  ["http://localhost:8089/", false],
  ["http://toolbox.localhost:8080/", false],
  ["https://0x7f.1/", false],
  ["https://192.168.1.1/", false],
  ["/config.js", false],
  ["data:text/plain,a", false],
])("apps may ask %s: %s", async (url, may) => {
  const fetch = vi.fn(() => Promise.resolve(new Response("")));
  vi.stubGlobal("fetch", fetch);
  const asked = new Outside(app).ask({ url });
  expect(await asked.then(({ status }) => status, codeOf)).toBe(may ? 200 : "url:notallowed");
  expect(fetch).toHaveBeenCalledTimes(may ? 1 : 0);
});

test("in ten seconds an app gets no more than the largest answer", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const most = new Uint8Array(10 * 1024 * 1024);
  vi.stubGlobal("fetch", () => Promise.resolve(new Response(most)));
  const outside = new Outside(app);
  const url = "https://chess.example/";
  expect((await outside.ask({ url })).body).toHaveLength(most.length);
  const come = vi.fn<(answer: object) => void>();
  const second = outside.ask({ url }).then(come);
  await vi.waitUntil(() => vi.getTimerCount() > 0);
  await vi.advanceTimersByTimeAsync(9000);
  expect(come).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  await second;
});

test("an app has six requests at once, and none that fills the memory", async () => {
  const waiting: ((answer: Response) => void)[] = [];
  vi.stubGlobal("fetch", () => new Promise((resolve) => waiting.push(resolve)));
  const url = "https://chess.example/";
  const asked = Array.from({ length: 8 }, () => Outside.of(app, "chess.example").ask({ url }));
  const large = new Uint8Array(10 * 1024 * 1024 + 1);
  await expect(Outside.of(app, "chess.example").ask({ url, body: large })).rejects.toThrow("request:toolarge");
  expect(waiting).toHaveLength(6);
  waiting[0]?.(new Response(large));
  await expect(asked[0]).rejects.toThrow("answer:toolarge");
  expect(waiting).toHaveLength(7);
  for (let place = 1; place < 8; place++) {
    waiting[place]?.(new Response("ok"));
    expect((await asked[place])?.body).toHaveLength(2);
  }
});
