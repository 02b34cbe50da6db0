// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { OpeningRecord } from "../../frame/load-record";
import { Embedding } from "./embedding";

const ADDRESS = "PR7srzZt4EfcNb3s27grgmiG8aB9vYNV82";

const load = vi.fn<(record: OpeningRecord) => Promise<void>>(() => Promise.resolve());
const type = vi.fn(() => "pay");
let el: HTMLElement;
let papi: Embedding;

beforeEach(() => {
  load.mockClear();
  el = document.createElement("div");
  papi = new Embedding({
    localization: { e: (key: string) => key, more: () => Promise.resolve() },
    map: { help: { href: "help" }, userpage: { href: "userpage" } },
    nav: { api: { load, links() {} } },
    options: { url: "corvella.example" },
    sdk: {
      external: { type },
      node: { shares: { getbyid: () => Promise.reject(new CodedError("network")) } },
      users: {
        get: () => Promise.resolve(),
        addressByName: async (name: string) => (name === "nora" ? ADDRESS : undefined),
      },
    },
  } as unknown as Application);
});

test.each<[string, () => Promise<unknown>, object]>([
  [
    "a post, also when it can't be asked for",
    () => papi.post("t1", el, { eid: "lenta", repost: true }),
    {
      id: "post",
      eid: "t1lenta",
      essenseData: { share: "t1", eid: "t1lenta", repost: true, openapi: true },
    },
  ],
  [
    "exactly one post",
    () => papi.lenta("t1", el),
    { id: "lenta", essenseData: { txids: ["t1"], notscrollloading: true, allowblocked: true, second: true } },
  ],
  [
    "a collection with which people can do something",
    () => papi.collection("c1", el, { openapi: false }),
    { id: "collection", eid: "c1", essenseData: { txid: "c1", openapi: false } },
  ],
  [
    "one comment",
    () => papi.comment("t1", el, { commentPs: { commentid: "k" } }),
    {
      id: "comments",
      eid: "t1post_k",
      essenseData: { txid: "t1", commentPs: { commentid: "k" }, init: true, fromtop: true, preview: false },
    },
  ],
  [
    "all comments where none is named",
    () => papi.comment("t1", el, { commentPs: {} }),
    { id: "comments", eid: "t1post_", essenseData: { txid: "t1", init: true, fromtop: true, preview: false } },
  ],
  [
    "an account by a name that was written with signs",
    () => papi.channel("@nora.", el),
    { id: "channel", eid: ADDRESS, essenseData: { id: ADDRESS, openapi: true } },
  ],
  ["an account that nobody has", () => papi.channel("nobody", el), { id: "channel", essenseData: { openapi: true } }],
])("%s", async (_name, embed, { essenseData, ...record }: { essenseData?: object }) => {
  await embed();
  const [loaded] = load.mock.calls[0] ?? [];
  expect(loaded).toMatchObject({ el, ...record });
  expect(loaded?.essenseData).toEqual(essenseData);
});

test("names of our own pages and requests of other sites become cards with a link", async () => {
  const link = () => [el.querySelector("a")?.getAttribute("href"), el.textContent.trim()];
  await papi.channel("HELP", el);
  expect(link()).toEqual(["https://corvella.example/help", "https://corvella.example/help"]);
  const url = "https://corvella.example/index?ext=abc";
  await papi.route("index", el, url);
  expect(link()).toEqual([url, "payLink"]);
  type.mockImplementationOnce(() => {
    throw new CodedError("garbage");
  });
  await papi.route("index", el, url);
  expect(link()).toEqual([url, "undefinedLink"]);
  expect(load).not.toHaveBeenCalled();
});
