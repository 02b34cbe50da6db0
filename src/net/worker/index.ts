/**
 * Stands between the application's pages and the network. On the web it keeps the site's pictures, styles and scripts and leaves all else to the
 * browser; in the shells it also takes requests through Tor. Browsers start it before they load a page, so it stays small.
 */
import { waitPromise } from "../../base/wait";
import { Broadcaster } from "../broadcaster";
import { FetchReceiver } from "../fetch-receiver";
import type { TorMode } from "../road";
import { FILE_GONE, isGone, KeptFiles } from "./kept-files";
import type { Asking, WorkerScope } from "./scope";
import { ShellRequests } from "./shell-requests";
import { wayOf, type Platform } from "./way";

/** Milliseconds. */
const HEARD = 50;

const worker = globalThis as unknown as WorkerScope;
const { origin, hostname, searchParams } = new URL(location.href);
const folder = new URL("./", location.href).href;
const platform = (searchParams.get("platform") ?? "web") as Platform;

const requests = platform === "web" ? undefined : openRequests();
const ask = (request: Request) => requests?.ask(request) ?? fetch(request);
const kept = new KeptFiles({ caches, site: hostname, version: __VERSION__, ask });

worker.addEventListener("install", (event) => {
  void worker.skipWaiting();
  // On the web the worker does nothing about questions to proxies, so they needn't wait until it has been woken
  if (platform === "web")
    void event.addRoutes?.({ condition: { requestMethod: "POST" }, source: "network" }).catch(() => {});
});
worker.addEventListener("activate", (event) => event.waitUntil(kept.takeOver().then(() => worker.clients.claim())));
worker.addEventListener("message", (event) => {
  const addresses = event.data as readonly string[];
  event.waitUntil(worker.clients.claim());
  if (platform !== "phone") event.waitUntil(kept.add(addresses.filter((address) => address.startsWith(folder))));
});
worker.addEventListener("fetch", (event) => {
  const way = wayOf(event.request, platform, folder);
  if (way === "network") event.respondWith(ask(event.request));
  else if (way) event.respondWith(answer(event, way));
});

async function answer(event: Asking, way: "kept" | "new"): Promise<Response> {
  const { request, clientId } = event;
  const found = await kept[way === "kept" ? "keptFirst" : "newFirst"](request, (work) => event.waitUntil(work));
  if (request.url.startsWith(`${folder}assets/`) && isGone(found)) {
    (await worker.clients.get(clientId))?.postMessage(FILE_GONE);
    // The page shall know why before its script fails
    await waitPromise(HEARD);
  }
  return found;
}

/** How Tor is set outlives the worker, which browsers end whenever nobody asks for anything. */
function openRequests(): ShellRequests {
  const place = new URL("tor-mode", folder).href;
  const store = caches.open("tor");
  const read = async () => (await (await store).match(place))?.text() as Promise<TorMode | undefined>;
  return new ShellRequests({
    fetch: (...asked) => fetch(...asked),
    bridge: platform === "desktop" ? FetchReceiver.init("ExtendedFetch") : undefined,
    channel: new Broadcaster("ServiceWorker"),
    origin,
    mode: read().catch(() => undefined),
    keepMode: (mode) => void store.then((open) => open.put(place, new Response(mode))).catch(() => {}),
  });
}
