/**
 * What a proxy has told of itself over time, for charts. A server's whole report at each of a thousand moments would be tens of megabytes, so
 * only the figures are kept that some chart can show, each as one column.
 */
import { at, figure, membersOf } from "./server-report";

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
/** Of one "*": those that are used most. */
const MEMBERS = 100;
const READ = 1000;

export class ServerHistory {
  readonly #charted: readonly Way[];
  readonly #columns = new Map<string, Float32Array>();
  #times: number[] = [];
  /** By the page's own clock, whatever the server's says. */
  #added = -Infinity;
  #latest: unknown;

  constructor(charted: readonly Way[]) {
    this.#charted = charted;
  }

  get length(): number {
    return this.#times.length;
  }

  /** All points that the server has kept, in place of those before. Their times are instants in UTC; one that lies ahead becomes now. */
  take(points: readonly unknown[], now: number): void {
    this.#columns.clear();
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
    const column = this.#columns.get(keyOf(way));
    return this.#times.map((time, place) => ({ time, value: column?.[place] ?? 0 }));
  }

  /** What the newest report names there. */
  members(way: Way): readonly string[] {
    return namesIn(at(this.#latest, ...way));
  }

  #add(info: unknown, time: number): void {
    if (this.#times.length === MOST) {
      this.#times.shift();
      for (const column of this.#columns.values()) column.copyWithin(0, 1);
    }
    const place = this.#times.length;
    for (const column of this.#columns.values()) column[place] = 0;
    this.#times.push(time);
    this.#latest = info;
    for (const way of this.#charted) this.#note(info, way, 0, [], place);
  }

  #note(value: unknown, way: Way, step: number, names: readonly string[], place: number): void {
    const name = way[step];
    if (name === undefined) {
      const found = Array.isArray(value) ? value.length : figure(value);
      if (found === 0) return;
      const key = keyOf(names);
      let column = this.#columns.get(key);
      if (!column) this.#columns.set(key, (column = new Float32Array(MOST)));
      column[place] = found;
    } else if (name === "*") {
      for (const member of namesIn(value)) this.#note(at(value, member), way, step + 1, [...names, member], place);
    } else {
      // The length of a list is a figure, too
      const inner = name === "length" && Array.isArray(value) ? value.length : at(value, name);
      this.#note(inner, way, step + 1, [...names, name], place);
    }
  }
}

function keyOf(way: Way): string {
  return way.join("\n");
}

function namesIn(value: unknown): readonly string[] {
  const names: string[] = [];
  const members = membersOf(value);
  for (const name in members) {
    if (names.length === READ) break;
    if (Object.hasOwn(members, name)) names.push(name);
  }
  if (names.length <= MEMBERS) return names;
  const uses = new Map(names.map((name) => [name, figure(at(members[name], "users"))]));
  return names.toSorted((one, other) => (uses.get(other) ?? 0) - (uses.get(one) ?? 0)).slice(0, MEMBERS);
}

/** Texts without a zone are UTC, as everything that servers write. */
function timeOf(time: unknown): number {
  if (typeof time === "number") return time;
  if (typeof time !== "string") return NaN;
  return Date.parse(/(?:Z|[+-]\d\d:?\d\d)$/.test(time) ? time : `${time.replace(" ", "T")}Z`);
}
