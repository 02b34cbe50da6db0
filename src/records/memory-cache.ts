/**
 * Keeps the latest answers for mini-apps, in the page's memory alone: they would fill the browser's database, and the
 * room that keys need beside it.
 */
import { CodedError } from "../base/coded-error";
import { now, type RecordCache } from "./expiring-cache";

const MOST = 100;
/** Letters of an answer, together with what was asked. */
const LONGEST = 1_000_000;
/** Seconds. */
const HOUR = 60 * 60;

export class MemoryCache implements Pick<RecordCache, "get" | "set"> {
  /** The latest stands last. */
  readonly #kept = new Map<string, { readonly data: unknown; readonly date: number; readonly until: number }>();

  get(_: string, id: string, getold = false): Promise<{ readonly data: unknown; readonly date: number }> {
    const kept = this.#kept.get(id);
    if (kept && (getold || now() < kept.until)) return Promise.resolve(kept);
    return Promise.reject(new CodedError("Data does not exist"));
  }

  set(_: string, seconds: number, id: string, data: unknown): Promise<true> {
    this.#kept.delete(id);
    const isSmall = id.length < LONGEST && id.length + JSON.stringify(data ?? null).length <= LONGEST;
    if (isSmall) this.#kept.set(id, { data, date: now(), until: now() + Math.min(seconds, HOUR) });
    const [oldest = ""] = this.#kept.keys();
    if (this.#kept.size > MOST) this.#kept.delete(oldest);
    return Promise.resolve(true);
  }
}
