/**
 * In Firefox, and in Chromium at least up to version 153, a script that failed to load once is never asked for again,
 * however often the page imports it: until the page is reloaded, everything that needs the script fails. So people are
 * offered a reload as soon as it can be loaded.
 */
import { Scope } from "../base/scope";
import { openDeviceStorage } from "../page/device-storage";
import { hasWrittenText } from "../ui/in-use";
import type { CorvellaApplication } from "./application";

/**
 * Milliseconds until the page looks again whether the script can be loaded. Each pause is a little longer than the one
 * before: a content blocker, for one, may keep the script away for ever.
 */
const PAUSE = { first: 3000, growth: 1.1, longest: 60_000 };
/** The folder of all scripts. */
const FOLDER = new URL("./", import.meta.url).href;
/** Those that run in workers. Each worker asks for its own anew. */
const IN_WORKERS = /-worker-[^/]*$/;

/** Says in a tab's storage that its page has reloaded by itself. */
const RELOADED = "reloadedforcode";

/** `buffered`: also heeds what was lost before. */
export function heedLostCode(app: CorvellaApplication, buffered = true): void {
  const heeding = new Scope();
  const lose = (file: string) => {
    heeding.close();
    void offerReload(app, file);
  };
  const observer = new PerformanceObserver((loaded) => {
    const files = loaded.getEntries() as PerformanceResourceTiming[];
    const lost = files.find(
      ({ initiatorType, name, responseStatus: status }) =>
        initiatorType !== "fetch" &&
        name.startsWith(FOLDER) &&
        name.endsWith(".js") &&
        !IN_WORKERS.test(name) &&
        (status === 0 || status >= 500),
    );
    if (lost) lose(lost.name);
  });
  observer.observe({ type: "resource", buffered });
  heeding.own(() => observer.disconnect());
  // One that broke off on its way counts as answered there. Only the import that needs it fails, and names what it began with
  heeding.listen(window, "vite:preloadError", ({ payload }) => {
    const [file] = /https?:\S+\.js/.exec(payload.message) ?? [];
    if (file) lose(file);
  });
}

async function offerReload(app: CorvellaApplication, lost: string, pause = PAUSE.first): Promise<void> {
  const { localization, nav, scope, widgets } = app;
  const later = () =>
    void scope.timeout(() => void offerReload(app, lost, Math.min(pause * PAUSE.growth, PAUSE.longest)), pause);
  // A kept answer would say nothing about the connection
  const status = await fetch(lost, { method: "HEAD", cache: "no-store" }).then(
    (answer) => answer.status,
    () => 0,
  );
  // The site has a newer release, and people hear of that elsewhere
  if (status === 404) return heedLostCode(app, false);
  if (status !== 200) return later();
  const isLoaded = await import(/* @vite-ignore */ lost).then(
    () => true,
    () => false,
  );
  // This browser has asked for it again
  if (isLoaded) return heedLostCode(app, false);
  const reload = () => location.reload();
  await widgets.prepare().then(
    () => {
      const { e } = localization;
      // Later failures have the same cause
      nav.hush("notloaded");
      const action = { text: e("tryagain"), do: reload };
      widgets.sitemessage(e("errorreload"), { delay: "inf", class: "reload-offer", action });
    },
    () => {
      // The code that shows the offer has failed to load as well. Where that goes on, a page that reloads by itself would
      // never end doing so: each tab may do it once, if it can remember that
      const session = openDeviceStorage(() => sessionStorage);
      if (hasOwnWords() || session.getItem(RELOADED) || !session.setItem(RELOADED, "1")) later();
      else reload();
    },
  );
}

/** Whether a reload would take away what somebody has typed, or the words of a new account. */
function hasOwnWords(): boolean {
  const fields = document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(":is(input, textarea):read-write");
  return (
    [...fields].some((field) => field.value !== field.defaultValue) ||
    hasWrittenText(document) ||
    document.querySelector(".phrase") !== null
  );
}
