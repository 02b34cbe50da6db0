/**
 * What a proxy has told of itself over time, for charts. A server's whole report at each of a thousand moments would be tens of megabytes, so
 * only the figures are kept that some chart can show, each as one column.
 */
import { at, figure, membersOf, namesIn } from "./server-report";

/** The names that lead to a figure in a report. "*" stands for every member: each node, each response code. */
export type Way = readonly string[];

export interface Point {
  /** Milliseconds since 1970. */
  readonly time: number;
  readonly value: number;
}

const MOST = 1000;
/** Milliseconds between points. */
const APART = 10_000;
/** A "*" stands for at most so many members: those that are used most. */
const MEMBERS = 100;
/** A server that names other members in each report fills no more columns than these. */
const COLUMNS = 5000;

/** All ways that begin alike, so that each report is gone through once. */
interface Wanted {
  isFigure: boolean;
  readonly inner: Map<string, Wanted>;
}

/** The figures that reports have had under such names. */
interface Found {
  column?: Float32Array;
  readonly inner: Map<string, Found>;
}

export class ServerHistory {
  readonly #wanted: Wanted = { isFigure: false, inner: new Map() };
  #found: Found = { inner: new Map() };
  #columns: Float32Array[] = [];
  #times: number[] = [];
  /** When the last point was added, by the page's own clock: the server's may be wrong. */
  #added = -Infinity;
  #latest: unknown;

  constructor(charted: readonly Way[]) {
    for (const way of charted) {
      let wanted = this.#wanted;
      for (const name of way) {
        const next = wanted.inner.get(name) ?? { isFigure: false, inner: new Map() };
        wanted.inner.set(name, next);
        wanted = next;
      }
      wanted.isFigure = true;
    }
  }

  get length(): number {
    return this.#times.length;
  }

  /** All points that the server has kept, in place of those before. Their times are instants in UTC; one that lies ahead becomes now. */
  take(points: readonly unknown[], now: number): void {
    this.#found = { inner: new Map() };
    this.#columns = [];
    this.#times = [];
    for (const point of points.slice(-MOST)) {
      const { time, info } = membersOf(point);
      const instant = timeOf(time);
      if (Number.isFinite(instant)) this.#add(info, Math.min(instant, now));
    }
    this.#added = performance.now();
  }

  /** The newest report. False when it came too soon after the last point to be one itself. */
  add(info: unknown, now: number): boolean {
    this.#latest = info;
    if (this.#times.length > 0 && performance.now() - this.#added < APART) return false;
    this.#added = performance.now();
    this.#add(info, now);
    return true;
  }

  /** Oldest first; 0 where the server said nothing. */
  points(way: Way): readonly Point[] {
    let found: Found | undefined = this.#found;
    for (const name of way) found = found?.inner.get(name);
    return this.#times.map((time, place) => ({ time, value: found?.column?.[place] ?? 0 }));
  }

  /** What the newest report names there. */
  members(way: Way): readonly string[] {
    return membersIn(at(this.#latest, ...way));
  }

  #add(info: unknown, time: number): void {
    if (this.#times.length === MOST) {
      this.#times.shift();
      for (const column of this.#columns) column.copyWithin(0, 1);
    }
    const place = this.#times.length;
    for (const column of this.#columns) column[place] = 0;
    this.#times.push(time);
    this.#latest = info;
    this.#note(info, this.#wanted, this.#found, place);
  }

  #note(value: unknown, wanted: Wanted, found: Found, place: number): void {
    if (wanted.isFigure) {
      const count = Array.isArray(value) ? value.length : figure(value);
      if (count !== 0) this.#put(count, found, place);
    }
    if (typeof value !== "object" || value === null) return;
    for (const [name, next] of wanted.inner)
      for (const member of name === "*" ? membersIn(value) : [name]) {
        // The length of a list is a figure, too
        const inner = Object.hasOwn(value, member) ? (value as Readonly<Record<string, unknown>>)[member] : undefined;
        if (inner === undefined || inner === null) continue;
        let held = found.inner.get(member);
        if (!held) {
          if (this.#columns.length >= COLUMNS) continue;
          found.inner.set(member, (held = { inner: new Map() }));
        }
        this.#note(inner, next, held, place);
      }
  }

  #put(count: number, found: Found, place: number): void {
    if (!found.column) {
      if (this.#columns.length >= COLUMNS) return;
      this.#columns.push((found.column = new Float32Array(MOST)));
    }
    found.column[place] = count;
  }
}

function membersIn(value: unknown): readonly string[] {
  const names = namesIn(value);
  if (names.length <= MEMBERS) return names;
  const uses = new Map(names.map((name) => [name, figure(at(value, name, "users"))]));
  return names.toSorted((one, other) => (uses.get(other) ?? 0) - (uses.get(one) ?? 0)).slice(0, MEMBERS);
}

/** Texts without a zone are UTC, as everything that servers write. */
function timeOf(time: unknown): number {
  if (typeof time === "number") return time;
  if (typeof time !== "string") return NaN;
  return Date.parse(/(?:Z|[+-]\d\d:?\d\d)$/.test(time) ? time : `${time.replace(" ", "T")}Z`);
}
