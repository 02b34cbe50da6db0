/**
 * In Firefox a script that failed to load once is never asked for again, however often the page imports it: until the
 * page is reloaded, everything that needs the script fails. So people are offered a reload as soon as it can be loaded.
 */
import type { CorvellaApplication } from "./application";

/** Milliseconds until the page looks again whether the script can be loaded. */
const PAUSE = 3000;
/** The folder of all scripts. */
const FOLDER = new URL("./", import.meta.url).href;

export function heedLostCode(app: CorvellaApplication): void {
  if (!navigator.userAgent.includes("Firefox")) return;
  const observer = new PerformanceObserver((loaded) => {
    const files = loaded.getEntries() as PerformanceResourceTiming[];
    const lost = files.find(
      ({ initiatorType, name, responseStatus: status }) =>
        initiatorType !== "fetch" && name.startsWith(FOLDER) && name.endsWith(".js") && (status === 0 || status >= 500),
    );
    if (!lost) return;
    observer.disconnect();
    void offerReload(app, lost.name);
  });
  observer.observe({ type: "resource", buffered: true });
}

async function offerReload(app: CorvellaApplication, lost: string): Promise<void> {
  const { localization, nav, scope, widgets } = app;
  const isThere = await fetch(lost, { method: "HEAD" }).then(
    ({ ok }) => ok,
    () => false,
  );
  if (!isThere) return void scope.timeout(() => void offerReload(app, lost), PAUSE);
  const reload = () => location.reload();
  // The code that shows the offer may have failed to load as well
  await widgets.prepare().then(() => {
    const { e } = localization;
    // Later failures have the same cause
    nav.hush("notloaded");
    widgets.sitemessage(e("errorreload"), { delay: "inf", action: { text: e("tryagain"), do: reload } });
  }, reload);
}
