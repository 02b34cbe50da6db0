/**
 * Asks for what the first posts need while the application's script is still loading: the page gets this file first.
 * When the application asks the same, it gets these answers. A wrong guess costs a few kilobytes, and the application
 * asks by itself.
 */
import { MD5 } from "../base/fingerprints";
import { languageFor } from "../localization/choice";
import { schemeOf } from "../net/scheme";
import { readConfiguration, type PageFlags } from "../page/configuration";
import { hasManyRelations, type CountedRelations } from "../platform/people/many-relations";
import { PAGE, stripParameters } from "../platform/feeds/query";
import { hasNews, placeOfSeen, type People } from "../platform/feeds/seen-feeds";
import { LEAST_VIDEOS, noteTopVideos, TOP_VIDEOS, VIDEOS_PERIOD } from "../platform/feeds/top-videos";

const HEADERS = { Accept: "application/json", "Content-Type": "application/json;charset=utf-8" };
const MINUTE = 60_000;

/** Draws the first visit's proxy from those of the configuration. The application goes on with the same number. */
export const luck = Math.random();

const answers = new Map<string, Promise<Response>>();

/** Like `fetch`, but takes the answer if it was asked for here. Each is used once. */
export const fetchOnce: typeof fetch = (address, options) => {
  const key = answers.size > 0 ? keyOf(address as string, options?.body as string) : "";
  const answer = answers.get(key);
  if (!answer) return fetch(address, options);
  answers.delete(key);
  return new Promise((resolve, reject) => {
    options?.signal?.addEventListener("abort", () => reject(new DOMException("Too late", "AbortError")));
    answer.then(resolve, reject);
  });
};

/** To be called when the first screen stands: answers that weren't used by then would be old news. */
export function forgetAnswers(): void {
  answers.clear();
}

/** Equal parameters have equal marks; proxies tell calls apart by them, too. */
function keyOf(address: string, body: string): string {
  return `${address} ${/"cachehash":"(\w+)"/.exec(body)?.[1] ?? ""}`;
}

function askAll(page: Window & PageFlags & { readonly corvellaShell?: unknown }): void {
  const { network, preferredtags = [], publicPath, test } = readConfiguration(page, location);
  // Shells have their own ways to the network
  if (page.corvellaShell || window.parent !== window) return;
  if (location.search || !["", "index"].includes(location.pathname.replace(publicPath, ""))) return;
  const stored = localStorage.getItem("currentproxy");
  const proxy = stored
    ? network.proxy.find(({ host, port, wss }) => `${host}:${port}:${wss}` === stored)
    : network.proxy[Math.floor(luck * network.proxy.length)];
  if (!proxy) return;

  const reader = localStorage.getItem("useraddress") ?? "";
  const ask = (path: string, data: object): Promise<Response> => {
    const address = `${schemeOf(proxy)}://${proxy.host}:${proxy.port}/${path}`;
    const body = JSON.stringify({ ...data, ...(reader && { state: 1 }) });
    const answer = fetch(address, { method: "POST", headers: HEADERS, body });
    answer.catch(() => {});
    answers.set(keyOf(address, body), answer);
    return answer;
  };
  const call = (method: string, parameters: readonly unknown[], options?: object) =>
    ask(`${options ? "rpc-ex" : "rpc"}/${method}`, {
      parameters,
      method,
      cachehash: MD5(JSON.stringify(parameters)),
      options,
    });

  void ask("ping", {});
  // With topics the feed is asked for their tags, which aren't loaded yet
  const hasTopics = preferredtags.length > 0 || /:true/.test(localStorage.getItem("categoriessettings") ?? "");
  const isByTime = localStorage.getItem("lentaMethod") === "historical";
  const language = languageFor(localStorage.getItem("loc"));
  if (!hasTopics) {
    const isOfFollowed = reader !== "" && !isByTime && hasNewOfFollowed(reader, test);
    const method = isOfFollowed ? "getsubscribesfeed" : isByTime ? "gethistoricalstrip" : "gethierarchicalstrip";
    void call(method, stripParameters(method, { count: PAGE }, { language, reader }), { ex: true });
  }
  // Are there enough videos for the strip above the posts? If it is known before them, no empty place is kept for it
  if (!localStorage.getItem(TOP_VIDEOS))
    void call("gethotposts", [String(LEAST_VIDEOS), VIDEOS_PERIOD, "0", language, "video"], { ex: true })
      .then((answer) => answer.json())
      .then(({ data }: { data: { contents: readonly unknown[] } }) => noteTopVideos(localStorage, data.contents))
      .catch(() => {});
  if (!reader) return;
  void call("getuserstate", [[reader]]);
  // Whom they have blocked is in the whole profile alone
  void call("getuserprofile", [[reader], "1"])
    .then((answer) => answer.clone().json())
    .then(({ data: [profile] }: { data: readonly CountedRelations[] }) => {
      if (profile && !hasManyRelations(profile)) void call("getuserprofile", [[reader], "0"]);
    })
    .catch(() => {});
}

/** As the feed will decide it, by a guess of how high the chain is: it grows by a block a minute. */
function hasNewOfFollowed(reader: string, test: boolean): boolean {
  const feeds = (JSON.parse(localStorage.getItem(placeOfSeen(test)) ?? "{}") as People)[reader] ?? {};
  const heights = Object.values(feeds).map(
    ({ block = 0, time = "" }) => block + (Date.now() - Date.parse(time)) / MINUTE,
  );
  return ["index_sub", "sub"].every((feed) => hasNews(feeds[feed], Math.max(...heights)));
}

try {
  askAll(window);
} catch {
  // Storage may be forbidden or hold nonsense; the application copes with both
}
