/**
 * Pictures from strangers' servers. Any of them may be a drawing that holds the page for minutes, even long after it
 * came, and no page can tell it from a photograph before. So a page that shows such pictures notes again and again that
 * it is alive, until it is left. After one that fell silent this device shows none for a while: such a drawing stops a
 * reader once, and not with each reload.
 */
import { openDeviceStorage } from "../page/device-storage";

const REFUSED = "strangersRefused";
/** Milliseconds from one such note to the next, and after which a page counts as silent. */
const OFTEN = 2000;
const SILENT = 5000;
/** Milliseconds. After a longer silence the computer has more likely been switched off. */
const LONG_AGO = 600_000;
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const storage = openDeviceStorage(() => localStorage);
let areShown: boolean | undefined;

/**
 * Whether this page shows pictures from strangers' servers. The answer stays the same for as long as the page lives.
 */
export function showsStrangers(): boolean {
  return (areShown ??= begin());
}

/** Whether a page before this one fell silent, so that their pictures are refused for a while. */
export function refusesStrangers(): boolean {
  if (wasHeld(Date.now() - readNote())) refuse();
  return refusedUntil() > Date.now();
}

function begin(): boolean {
  if (refusesStrangers()) return false;
  // Another tab may have made the latest note. Then this one doesn't remove it
  let own = 0;
  const say = () => writeNote((own = Date.now() + Math.random()));
  const leave = () => {
    // A page that is closed while a drawing holds it hears of that only when the drawing is done. It counts as silent
    if (Date.now() - own < SILENT && readNote() === own) writeNote(0);
  };
  const look = () => (document.hidden ? leave() : say());
  // Noted at once, in a hidden page, too: the very first picture may be such a drawing
  say();
  setInterval(look, OFTEN);
  document.addEventListener("visibilitychange", () => {
    // Somebody may come here from another tab, which a drawing holds. Only that tab's note tells of it
    if (!document.hidden && readNote() !== own && wasHeld(Date.now() - readNote())) refuse();
    look();
  });
  addEventListener("pagehide", leave);
  // Somebody may have waited until such a drawing was done, so the page goes on. The next one shows no more of them
  new PerformanceObserver((tasks) => {
    if (tasks.getEntries().some(({ duration }) => wasHeld(duration))) refuse();
  }).observe({ type: "longtask" });
  return true;
}

const wasHeld = (silence: number) => silence > SILENT && silence < LONG_AGO;

/**
 * When a page last noted that it is alive. The note is a cookie that ends with the browser: a page that ended together
 * with the browser, as when the computer is shut down, wasn't held by a drawing.
 */
function readNote(): number {
  try {
    return Number(/(?:^|; )strangersShown=([\d.]+)/.exec(document.cookie)?.[1] ?? 0);
  } catch {
    // Other sites may show the page in a sandbox, which has no cookies: then nothing is noted
    return 0;
  }
}

function writeNote(time: number): void {
  try {
    document.cookie = `strangersShown=${time}; samesite=strict`;
  } catch {
    // The same
  }
}

const refusedUntil = () => Number(storage.getItem(REFUSED));

/**
 * A page may also have ended by accident. So the pictures are refused for an hour, and for a day only if it happens
 * again within one.
 */
function refuse(): void {
  const now = Date.now();
  const until = refusedUntil();
  if (until < now) storage.setItem(REFUSED, String(now + (now - until < DAY ? DAY : HOUR)));
}
