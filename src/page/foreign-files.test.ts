// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { importCss, importScript, importScripts } from "./foreign-files";

/** What was added to the page, as a browser would have to load it. */
let added: HTMLElement[];

beforeEach(() => {
  added = [];
  const add = (...nodes: (Node | string)[]) => void added.push(...(nodes as HTMLElement[]));
  vi.spyOn(document.head, "append").mockImplementation(add);
  vi.spyOn(document.body, "append").mockImplementation(add);
});

afterEach(() => vi.useRealTimers());

const addresses = () => added.map((element) => element.getAttribute("src") ?? element.getAttribute("href"));
const answer = (index: number, type: "load" | "error") => added[index]?.dispatchEvent(new Event(type));

test("a file is loaded once, and again only after a failure", async () => {
  const both = Promise.allSettled([importScript("chat/index.js"), importScript("chat/index.js")]);
  answer(0, "error");
  expect(await both).toMatchObject([{ reason: { code: "notloaded" } }, { reason: { code: "notloaded" } }]);
  const again = importScript("chat/index.js");
  answer(1, "load");
  await again;
  await importScript("chat/index.js");
  void importCss("chat/index.css?v=3");
  void importCss("chat/index.css?theme=black");
  expect(addresses()).toEqual([
    "chat/index.js?v=120",
    "chat/index.js?v=120",
    "chat/index.css?v=3",
    "chat/index.css?theme=black&v=118",
  ]);
});

test("a list is loaded one after another", async () => {
  const all = importScripts(["first.js", "second.js"]);
  expect(addresses()).toEqual(["first.js?v=120"]);
  answer(0, "load");
  await expect.poll(() => addresses()).toEqual(["first.js?v=120", "second.js?v=120"]);
  answer(1, "load");
  await all;
});

test("nobody waits for ever, and a late file still serves the next one who asks", async () => {
  vi.useFakeTimers();
  const waiting = Promise.allSettled([importScript("slow.js")]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await waiting).toMatchObject([{ reason: { code: "timeout" } }]);
  answer(0, "load");
  await importScript("slow.js");
  expect(added).toHaveLength(1);
});
