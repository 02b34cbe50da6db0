/** Times as people say them ("3 hours ago", "14:05", "5 March, 14:05"), and the refresher that keeps those on the page true. */
import type { Scope } from "../base/scope";
import type { Localization } from "../localization/localization";
import { isMobile } from "./device";
import { rifticker } from "./ticker";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const REFRESH = MINUTE / 2;
/** With more times than this on the page, they aren't kept true: it would be too much work. */
const MANY = 30;

const FORMATS = {
  day: { day: "numeric", month: "long" },
  date: { day: "numeric", month: "long", year: "numeric" },
} as const satisfies Readonly<Record<string, Intl.DateTimeFormatOptions>>;
type Kind = keyof typeof FORMATS;
const MONTHS = "January February March April May June July August September October November December".split(" ");

type Unit = "second" | "minute" | "hour";

interface Distance {
  format(count: number, unit: Unit): string;
}

export class RelativeTimes {
  readonly #localization: Pick<Localization, "tag" | "e">;
  /** By language and kind, each made when it is needed first: they are slow to make. */
  readonly #formats = new Map<string, Intl.DateTimeFormat>();
  readonly #distances = new Map<string, Distance>([["en-GB", { format: inEnglish }]]);
  #stop = () => {};

  constructor(localization: Pick<Localization, "tag" | "e">) {
    this.#localization = localization;
  }

  /** Unreadable dates give an empty text. */
  readonly reltime = (date: Date | string = new Date()): string => {
    const then = new Date(date);
    if (Number.isNaN(then.getTime())) return "";
    const now = new Date();
    const since = now.getTime() - then.getTime();
    if (Math.abs(since) < 24 * HOUR && now.getDay() === then.getDay()) {
      return since < 12 * HOUR ? inWords(this.#distance, since) : clock(then);
    }
    if (now.getFullYear() !== then.getFullYear()) return this.#write("date", then);
    return this.#localization.e("timeAt", { day: this.#write("day", then), time: clock(then) });
  };

  /** Writes one date of each kind ahead, while the page is idle: browsers have to load much before the first one. */
  prepare(): void {
    this.reltime();
    this.#write("day", new Date());
    const { tag } = this.#localization;
    new Intl.DateTimeFormat(tag, { month: "long", year: "numeric" }).format();
    new Intl.NumberFormat(tag, { minimumFractionDigits: 1 }).format(0);
  }

  /**
   * Keeps the elements of the class `realtime` true. Their attribute `time` holds the date; with `utc="true"` it is one of
   * the chain, which `chainTime` puts into words.
   */
  realtime(chainTime: (date: string) => string, scope: Scope): void {
    this.#stop();
    // Phones are spared this work
    if (isMobile()) return;
    // Words that a browser has translated are never the same, and would be written and translated again each time
    const told = new WeakMap<Element, string>();
    this.#stop = scope.interval(() => {
      const elements = document.getElementsByClassName("realtime");
      if (elements.length > MANY) return;
      for (const element of elements) {
        const time = element.getAttribute("time") ?? "";
        const text = element.getAttribute("utc") === "true" ? chainTime(time) : this.reltime(time);
        if (!text || text === element.textContent.trim() || told.get(element) === time + text) continue;
        told.set(element, time + text);
        rifticker.add(() => write(element, text));
      }
    }, REFRESH);
  }

  get #distance(): Distance {
    const tag = this.#localization.tag;
    const known = this.#distances.get(tag);
    if (known) return known;
    const format = new Intl.RelativeTimeFormat(tag, { numeric: "auto" });
    this.#distances.set(tag, format);
    return format;
  }

  #write(kind: Kind, date: Date): string {
    const tag = this.#localization.tag;
    if (tag === "en-GB") return dayInEnglish(kind, date);
    const name = `${tag} ${kind}`;
    const format = this.#formats.get(name) ?? new Intl.DateTimeFormat(tag, FORMATS[kind]);
    this.#formats.set(name, format);
    return format.format(date);
  }
}

/** A distance in English. The browser's own format takes so long to load that the first post would come later. */
export function inEnglish(count: number, unit: Unit): string {
  if (count === 0) return unit === "second" ? "now" : `this ${unit}`;
  const length = `${Math.abs(count)} ${unit}${Math.abs(count) === 1 ? "" : "s"}`;
  return count < 0 ? `${length} ago` : `in ${length}`;
}

/** With the day before the month. */
function dayInEnglish(kind: Kind, date: Date): string {
  const day = `${date.getDate()} ${MONTHS[date.getMonth()]}`;
  return kind === "day" ? day : `${day} ${date.getFullYear()}`;
}

/** "14:05", as all our languages write it. */
function clock(date: Date): string {
  return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, "0")).join(":");
}

function inWords(distance: Distance, since: number): string {
  const length = Math.abs(since);
  if (length < MINUTE) return distance.format(0, "second");
  const [unit, name] = length < HOUR ? ([MINUTE, "minute"] as const) : ([HOUR, "hour"] as const);
  return distance.format(-Math.trunc(since / unit), name);
}

/**
 * Into the same node: the template that drew the words still holds on to it. Where a browser has translated them,
 * `ui/translated.ts` takes the new ones.
 */
function write(element: Element, text: string): void {
  const words = [...element.childNodes].find(
    (node) => node.nodeName === "FONT" || (node instanceof Text && node.data.trim() !== ""),
  );
  if (words) (words as Text).data = text;
  else element.append(text);
}
