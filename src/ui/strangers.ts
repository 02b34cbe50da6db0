/**
 * Pictures from strangers' servers. Any of them may be a drawing that holds the page for minutes, even long after it came, and no page can tell it
 * from a photograph before. So a page that shows some says all the time that it lives, until it is left. After one that fell silent this device shows
 * none for a while: such a drawing stops a reader once, and not with each reload.
 */
import { openDeviceStorage } from "../page/device-storage";

const ALIVE = "strangersShown";
const REFUSED = "strangersRefused";
/** Milliseconds. */
const OFTEN = 2000;
const SILENT = 5000;
/** Who comes back later has more likely switched the computer off. */
const LONG_AGO = 600_000;
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const storage = openDeviceStorage(() => localStorage);
let areShown: boolean | undefined;

/** The same for as long as the page lives. */
export function showsStrangers(): boolean {
  return (areShown ??= begin());
}

function begin(): boolean {
  const now = Date.now();
  const silence = now - Number(storage.getItem(ALIVE) ?? now);
  if (silence > SILENT && silence < LONG_AGO) refuse();
  if (refusedUntil() > now) return false;
  // Another window may have said something later
  let said = "";
  const say = () => storage.setItem(ALIVE, (said = String(Date.now() + Math.random())));
  const leave = () => {
    // A page that is closed while it is held hears of that when it is over
    const isAlive = Date.now() - Number(said) < SILENT;
    if (isAlive && storage.getItem(ALIVE) === said) storage.removeItem(ALIVE);
  };
  const look = () => (document.hidden ? leave() : say());
  // In the background, too: the first picture may be the one
  say();
  setInterval(look, OFTEN);
  document.addEventListener("visibilitychange", look);
  addEventListener("pagehide", leave);
  // Somebody may have waited until it was over
  new PerformanceObserver((tasks) => {
    if (tasks.getEntries().some(({ duration }) => duration > SILENT)) refuse();
  }).observe({ type: "longtask" });
  return true;
}

const refusedUntil = () => Number(storage.getItem(REFUSED));

/** A page may also end in an accident. That costs an hour; a day only if it happens again within one. */
function refuse(): void {
  const now = Date.now();
  const until = refusedUntil();
  if (until < now) storage.setItem(REFUSED, String(now + (now - until < DAY ? DAY : HOUR)));
}
