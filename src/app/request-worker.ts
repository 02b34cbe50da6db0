/** Registers the worker that keeps the application's files, and says when the server no longer has those of this release. */
import { waitPromise } from "../base/wait";
import { FILE_GONE } from "../net/worker/kept-files";
import type { CorvellaApplication } from "./application";

/** Milliseconds. */
const PATIENCE = 5000;

let registered: Promise<void> | undefined;

/** Settles when this page's requests go through the worker. Browsers may refuse it; then nothing is kept, and nobody notices. */
export function registerWorker(app: CorvellaApplication): Promise<void> {
  return (registered ??= register(app));
}

async function register({ localization, meta, nav, shell, widgets }: CorvellaApplication): Promise<void> {
  const serviceWorker = findWorkers();
  if (!serviceWorker) return;
  // Another release or another build has another address, and so a worker of its own
  const release = new URLSearchParams({ appVersion: `${meta.version}-${meta.build}`, platform: shell.kind });
  const address = `worker.js?${release}`;
  serviceWorker.addEventListener("controllerchange", () => {
    const { controller } = serviceWorker;
    // This page's files were loaded before its worker was there, which keeps them now. If it is the worker of a newer
    // release, nobody will need them again
    if (controller?.scriptURL.endsWith(address)) controller.postMessage(loaded(), []);
  });
  let isSaid = false;
  serviceWorker.addEventListener("message", ({ data }) => {
    if (data !== FILE_GONE || isSaid) return;
    isSaid = true;
    nav.quiet.push("notloaded");
    const { e } = localization;
    const load = { text: e("newerReleaseLoad"), do: () => location.reload() };
    // People may close the message to save what they write first. Then it comes again with the next missing file
    const isOver = () => {
      isSaid = false;
      nav.quiet.splice(nav.quiet.indexOf("notloaded"), 1);
    };
    widgets.sitemessage(e("newerRelease"), { delay: "inf", action: load, func: isOver });
  });
  const taken = new Promise<void>((resolve) => {
    if (serviceWorker.controller) resolve();
    serviceWorker.addEventListener("controllerchange", () => resolve());
  });
  const asked = serviceWorker.register(address).then(({ active }) => {
    // After a forced reload the page has no worker. Any message makes the worker take the page over
    if (!serviceWorker.controller) active?.postMessage([], []);
    return taken;
  });
  await Promise.race([asked, waitPromise(PATIENCE)]).catch(() => {});
}

/** In some frames of other sites there are no workers, and even to ask for them fails. */
function findWorkers(): ServiceWorkerContainer | undefined {
  try {
    return (navigator as Partial<Navigator>).serviceWorker;
  } catch {
    return undefined;
  }
}

/** Addresses of this page's scripts, styles and pictures. */
function loaded(): readonly string[] {
  const files = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
  const icons = document.querySelectorAll<HTMLLinkElement>("link[rel=icon]");
  return [
    ...files.flatMap(({ initiatorType, name }) => (initiatorType === "fetch" ? [] : name)),
    ...Array.from(icons, ({ href }) => href),
  ];
}
