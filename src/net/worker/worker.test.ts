import { expect, onTestFinished, test, vi } from "vitest";
import { throughTor, TOR_HEADER, TOR_MODE, type TorMode } from "../road";
import { isGone, KeptFiles, PICTURES } from "./kept-files";
import { ShellRequests } from "./shell-requests";
import { wayOf } from "./way";

const FOLDER = "https://a.example/app/";

test.each([
  ["web", "assets/start-1.js", "script", "kept"],
  ["web", "assets/start-1.css", "style", "kept"],
  ["web", "config.js", "script", "new"],
  ["web", "emoji/1.svg", "image", "kept"],
  ["web", "assets/data-1.json", "", undefined],
  ["web", "https://b.example/a.png", "image", undefined],
  ["web", "https://b.example/rpc/a", "", undefined],
  ["web", "https://b.example/film.mp4", "video", undefined],
  ["desktop", "config.js", "script", "new"],
  ["desktop", "assets/data-1.json", "", undefined],
  ["desktop", "https://b.example/a.png", "image", "kept"],
  ["desktop", "https://b.example/rpc/a", "", "network"],
  ["phone", "assets/start-1.js", "script", undefined],
  ["phone", "https://b.example/film.mp4", "video", "network"],
  ["phone", "blob:https://a.example/1", "image", undefined],
] as const)("on the %s %s as %s: %s", (platform, address, destination, way) => {
  const url = new URL(address, FOLDER).href;
  expect(wayOf({ url, destination, mode: "no-cors" }, platform, FOLDER)).toBe(way);
  expect(wayOf({ url, destination, mode: "navigate" }, platform, FOLDER)).toBe(undefined);
});

/** As pages ask: nothing here can make a request with a destination. */
function wanted(path: string, destination: RequestDestination = "image"): Request {
  return Object.defineProperty(new Request(FOLDER + path), "destination", { value: destination });
}

/** The browser's stores, in the order in which things were put. */
function openCaches(room = Infinity) {
  const stores = new Map<string, Map<string, Response>>();
  const open = (name: string) => {
    const files = stores.get(name) ?? new Map<string, Response>();
    stores.set(name, files);
    return {
      put: async ({ url }: Request, answer: Response) => {
        if (files.size >= room) throw new DOMException("", "QuotaExceededError");
        files.set(url, answer);
      },
      keys: async () => Array.from(files.keys(), (url) => new Request(url)),
      delete: async ({ url }: Request) => files.delete(url),
    };
  };
  const caches = {
    open: async (name: string) => open(name),
    match: async ({ url }: Request, { cacheName = "" }) => stores.get(cacheName)?.get(url)?.clone(),
    keys: async () => [...stores.keys()],
    delete: async (name: string) => stores.delete(name),
  };
  return { stores, caches: caches as unknown as CacheStorage };
}

function openFiles(answer: (path: string) => Response | Promise<Response>, { stores, caches } = openCaches()) {
  const asked: string[] = [];
  const work: Promise<void>[] = [];
  const files = new KeptFiles({
    caches,
    site: "a.example",
    version: "1.2.3",
    ask: async ({ url }) => {
      asked.push(url.slice(FOLDER.length));
      return answer(url.slice(FOLDER.length));
    },
  });
  const load = async (path: string, destination?: RequestDestination, way: "keptFirst" | "newFirst" = "keptFirst") => {
    const found = await files[way](wanted(path, destination), (more) => void work.push(more));
    await Promise.all(work.splice(0));
    return found.status;
  };
  return { files, load, asked, stores };
}

const said = (type: string, more: ResponseInit = {}) =>
  new Response("…", { headers: { "content-type": type }, ...more });

test("only what was wanted and came whole is kept", async () => {
  const answers: Readonly<Record<string, Response>> = {
    "a.png": said("image/png"),
    "lost.png": said("image/png", { status: 404 }),
    "page.png": said("text/html"),
    "secret.png": new Response("…", { headers: { "content-type": "image/png", "cache-control": "private, no-store" } }),
  };
  const { load, asked } = openFiles((path) => answers[path]!.clone());
  for (const path of Object.keys(answers)) for (let time = 0; time < 2; time += 1) await load(path);
  expect(asked).toEqual(["a.png", "lost.png", "lost.png", "page.png", "page.png", "secret.png", "secret.png"]);
});

test("scripts whose names stay come from the server, and from the device while it can't answer", async () => {
  const answers = [said("text/javascript"), new Response("", { status: 502 }), "gone", said("text/javascript")];
  const { load, asked } = openFiles(() => {
    const answer = answers.shift();
    if (!(answer instanceof Response)) throw new TypeError("Failed to fetch");
    return answer;
  });
  for (let time = 0; time < 4; time += 1) expect(await load("config.js", "script", "newFirst")).toBe(200);
  expect(asked).toHaveLength(4);
});

test("of 2,000 pictures the oldest go first; no room or no store keeps nobody from seeing them", async () => {
  const { load, stores } = openFiles(() => said("image/png"));
  const most = { count: 0 };
  for (let number = 0; number < 2150; number += 1) {
    await load(`${number}.png`);
    most.count = Math.max(most.count, stores.get(PICTURES)!.size);
  }
  const kept = [...stores.get(PICTURES)!.keys()];
  expect([most.count, kept.at(-1)]).toEqual([2000, `${FOLDER}2149.png`]);
  expect(kept.length).toBeGreaterThan(1800);
  expect(stores.get(PICTURES)!.has(`${FOLDER}0.png`)).toBe(false);

  expect(await openFiles(() => said("image/png"), openCaches(0)).load("a.png")).toBe(200);
  const failing = { match: fail, open: fail, keys: fail, delete: fail } as unknown as CacheStorage;
  const closed = openFiles(() => said("image/png"), { stores: new Map(), caches: failing });
  await closed.files.takeOver();
  expect(await closed.load("a.png")).toBe(200);
});

test("what a page loaded before the worker comes over: the first screen's files at once, the others while people press things", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { files, asked } = openFiles(() => said("text/javascript"));
  const added = files.add(Array.from({ length: 50 }, (_, number) => `${FOLDER}${number}.js`));
  await vi.advanceTimersByTimeAsync(0);
  expect(asked).toHaveLength(20);
  await vi.advanceTimersByTimeAsync(1000);
  expect(asked).toHaveLength(30);
  await vi.runAllTimersAsync();
  await added;
  expect(asked).toHaveLength(50);
});

test("whoever takes over empties its own stores and nobody else's", async () => {
  const { files, stores } = openFiles(() => said(""));
  for (const name of [PICTURES, "cache[a.example-1.2.2]", "tor", "cache[another's]"]) stores.set(name, new Map());
  await files.takeOver();
  expect([...stores.keys()]).toEqual(["tor", "cache[another's]"]);
});

test.each([
  [said("text/javascript"), false],
  [said("application/octet-stream"), false],
  [said("text/html"), true],
  [said("", { status: 404 }), true],
  [said("", { status: 503 }), false],
] as const)("a file is gone when the server says so, or answers with its page", (answer, gone) => {
  expect(isGone(answer)).toBe(gone);
});

const fail = () => Promise.reject(new TypeError("Failed to fetch"));
const silence = new Promise<never>(() => {});

interface ShellGiven {
  /** What the page says. */
  readonly needsTor?: () => Promise<unknown>;
  readonly mode?: TorMode;
  /** Of the phone's Tor, or of the way through the desktop's process. */
  readonly tor?: () => Promise<Response>;
  readonly isDesktop?: boolean;
}

function openShell({
  needsTor = async () => true,
  mode,
  tor = async () => new Response("four"),
  isDesktop,
}: ShellGiven) {
  const asked: string[] = [];
  const reports: Record<string, unknown>[] = [];
  const listeners = new Map<string, (mode: never) => void>();
  const throughPlugin = throughTor("");
  const requests = new ShellRequests({
    fetch: async (address) => {
      const url = address instanceof Request ? address.url : String(address);
      const isTor = url.startsWith(throughPlugin);
      asked.push(isTor ? "tor" : "directly");
      return isTor ? tor() : new Response("seven77");
    },
    bridge: isDesktop
      ? () => {
          asked.push("bridge");
          return tor();
        }
      : undefined,
    channel: {
      invoke: needsTor,
      on: (name, listener) => listeners.set(name, listener).size,
      once: () => 0,
      remove: () => {},
      send(name, report) {
        if (name === "network-stats") reports.push(report as Record<string, unknown>);
      },
    },
    origin: "https://a.example",
    mode: Promise.resolve(mode),
    keepMode: () => {},
  });
  const ask = async (method = "GET", address = "https://b.example/a") => {
    const body = method === "GET" ? {} : { body: "words" };
    const answer = await requests.ask(new Request(address, { method, ...body })).then(
      (found) => found.text(),
      () => "failed",
    );
    return [answer, ...asked.splice(0)].join(" ");
  };
  return { ask, reports, requests, hear: (news: TorMode) => listeners.get(TOR_MODE)?.(news as never) };
}

test.each<[string, ShellGiven, string, string]>([
  ["a page that wants no Tor", { needsTor: async () => false }, "GET", "seven77 directly"],
  ["the phone's Tor", {}, "POST", "four tor"],
  ["a broken one", { tor: fail, mode: "auto" }, "GET", "seven77 tor directly"],
  ["a broken one, for what may have arrived", { tor: fail, mode: "auto" }, "POST", "failed tor"],
  ["a broken one that is all there may be", { tor: fail, mode: "always" }, "GET", "failed tor"],
  ["a page that says nothing", { needsTor: () => silence, mode: "auto" }, "GET", "seven77 directly"],
  ["the same when all goes through Tor", { needsTor: () => silence, mode: "always", tor: fail }, "GET", "failed tor"],
  ["the desktop's process", { isDesktop: true }, "POST", "four bridge"],
  ["a broken one there", { isDesktop: true, tor: fail, mode: "auto" }, "GET", "failed bridge"],
])("by way of %s", async (_, given, method, way) => {
  expect(await openShell(given).ask(method)).toBe(way);
});

test("what a server has done without a word isn't taken for a failure", async () => {
  const answer = new Response(null, { status: 204 });
  // As browsers have it
  Object.defineProperty(answer, "body", { value: new Response("").body });
  expect(await openShell({ tor: async () => answer }).ask("DELETE")).toBe(" tor");
});

test("nobody is asked about the application's own files; a new mode holds at once", async () => {
  const needsTor = vi.fn(async () => true);
  const { ask, hear } = openShell({ needsTor, tor: fail, mode: "auto" });
  expect(await ask("GET", "https://a.example/config.js")).toBe("seven77 directly");
  expect(needsTor).not.toHaveBeenCalled();
  hear("always");
  expect(await ask()).toBe("failed tor");
});

test("what Tor fails to bring because it was set anew meanwhile isn't asked for directly", async () => {
  const answers = [() => {}, () => shell.hear("always")];
  const needsTor = async () => (answers.shift()?.(), true);
  const shell = openShell({ needsTor, tor: fail, mode: "auto" });
  expect(await shell.ask()).toBe("failed tor");
});

test("each request is reported with its bytes and with all before it; a film that nobody watches on ends", async () => {
  const torAnswer = async () => new Response("four", { headers: { [TOR_HEADER]: "tor" } });
  const { ask, reports } = openShell({ isDesktop: true, tor: torAnswer });
  await ask();
  await ask("GET", "https://a.example/config.js");
  const url = "https://b.example/a";
  expect(reports).toMatchObject([
    { status: "success", url, torUsed: true, bytesLength: 4, totalStats: { torSuccessCount: 1, totalTorBytes: 4 } },
    { status: "success", bytesLength: 7, totalStats: { torSuccessCount: 1, directSuccessCount: 1, directBytes: 7 } },
  ]);
  expect(reports[1]).not.toHaveProperty("torUsed");

  const cancel = vi.fn();
  const film = new ReadableStream<Uint8Array>({ pull: (out) => out.enqueue(new Uint8Array(8)), cancel });
  const { requests } = openShell({ tor: async () => new Response(film) });
  const reader = (await requests.ask(new Request(url))).body!.getReader();
  await reader.read();
  await reader.cancel();
  expect(cancel).toHaveBeenCalled();
});
