// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { hexDecode, hexEncode } from "../base/hex-text";

interface Widgets {
  make(...given: unknown[]): void;
  makefromurl(el: Element, link: string, ...rest: unknown[]): void;
  url(link: string): { action: string; id: string; p: string; additional: object };
}
// A frame would ask for its page, and nobody answers here
const create = document.createElement.bind(document);
Object.assign(document, { createElement: (name: string) => create(name === "iframe" ? "div" : name) });
const page = window as unknown as {
  tessarinedomain?: string;
  TESSARINEINSTANCE?: object;
  TSWIDGETS: new () => Widgets;
};
page.tessarinedomain = "corvella.example";
// It leaves its class on the page, as other sites load it
await import("./widgets");

beforeEach(() => {
  document.body.innerHTML = `<div id="tessarine_7">old</div>`;
  delete page.TESSARINEINSTANCE;
});

const thread = (commentid: string | null = null, parentid: string | null = null, node: string | null = null) => ({
  commentPs: { commentid, parentid },
  node,
});

test.each([
  ["post?s=p1&v=p2", "lenta", "p1", thread()],
  ["index?v=p2&video=1", "lenta", "p2", thread()],
  ["post?s=p1&commentid=c&parentid=d", "comment", "p1", thread("c", "d")],
  ["author?address=Ann", "channel", "Ann", thread()],
  ["authorn?address=Ann", "channel", "Ann", thread()],
  ["tessarine/anna", "channel", "tessarine/anna", thread()],
  ["anna", "channel", "anna", thread()],
  ["Collection?c=k&stx=t", "collectionpreview", "k", { openonclick: true, node: null }],
  ["welcome?connect=a&publicroom=r", "publicroom", "r", thread()],
  ["welcome?connect=a&publicroom=r&stx=t&node=n", "transaction", "t", thread(null, null, "n")],
])("%s shows %s %s", (path, action, id, additional) => {
  const { p, ...shown } = new page.TSWIDGETS().url(`https://corvella.example/${path}`);
  expect(shown).toEqual({ action, id, additional });
  expect(hexDecode(p)).toBe('{"black":false,"comments":"no","ref":""}');
});

test("a frame takes the height that it tells, and nothing from anybody else", () => {
  const resized = vi.fn();
  new page.TSWIDGETS().make(7, "lenta", "p&1", "7B7D", true, undefined, resized);
  const frame = document.querySelector<HTMLIFrameElement>("#tessarine_7 > #tessarine_iframe_7");
  expect(frame?.getAttribute("src")).toBe(
    "https://corvella.example/openapi.html?action=lenta&id=p%261&embeddingSettigns=7B7D",
  );
  const inside = {};
  Object.defineProperty(frame, "contentWindow", { value: inside });
  const say = (data: unknown, origin = "https://corvella.example", source: unknown = inside) => {
    const message = new Event("message");
    for (const [name, value] of Object.entries({ data, origin, source }))
      Object.defineProperty(message, name, { value });
    dispatchEvent(message);
  };
  for (const nonsense of ["500", -1, 0, Number.NaN, Infinity, 1e9, null, { height: 5 }]) say(nonsense);
  say(500, "https://evil.example");
  say(500, undefined, window);
  expect([frame?.style.height, resized.mock.calls]).toEqual(["", []]);
  say(500);
  expect([frame?.style.height, resized.mock.calls]).toEqual(["500px", [[true], []]]);
});

test("a code that stands twice in a page shows its post twice", () => {
  document.body.innerHTML = `<div id="tessarine_7"></div><div id="tessarine_7"></div>`;
  for (const id of ["p1", "p2", "p3"]) new page.TSWIDGETS().make(7, "lenta", id);
  const shown = [...document.body.children].map(({ innerHTML }) => /&amp;id=(\w+)/.exec(innerHTML)?.[1]);
  expect(shown).toEqual(["p3", "p2"]);
});

test("a page with a running application draws in place, and what has no look draws nothing", () => {
  const lenta = vi.fn();
  page.TESSARINEINSTANCE = { platform: { papi: { lenta } } };
  const widgets = new page.TSWIDGETS();
  widgets.make(7, "lenta", "p1", hexEncode('{"black":true}'), true, document.body, undefined, { node: "n" });
  const place = document.querySelector("#tessarine_7");
  expect(place?.className).toBe("openapitsrn");
  expect(lenta).toHaveBeenCalledWith("p1", place, undefined, { black: true, openapi: true, node: "n" }, { node: "n" });
  widgets.makefromurl(document.body, "https://corvella.example/welcome?publicroom=r");
  expect(document.body.innerHTML).toMatch(/^<div id="tessarine_\d+" class="openapitsrn"><\/div>$/);
  expect(() => widgets.makefromurl(document.body, "no address")).toThrow(/url/i);
});
