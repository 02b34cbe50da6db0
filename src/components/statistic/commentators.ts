/** How many people have commented on somebody, by how often each has, and what that may have earned. */
import type { Application } from "../../frame/application";

export interface Commentators {
  /** How many comments each of them has written at least. */
  readonly depth: number;
  readonly count: number;
}

/** Days as eight digits, both included. */
interface Span {
  readonly from: string;
  readonly to: string;
}

/** How many coins a commentator counts, by how often they have commented. */
const WORTH = new Map([
  [1, 1],
  [3, 1 / 2],
  [7, 1 / 4],
]);
/** The chain grows by about a block a minute. */
const MINUTE = 60_000;

export async function commentators(
  { platform, sdk, user }: Pick<Application, "platform" | "sdk" | "user">,
  { from, to }: Span,
): Promise<readonly Commentators[]> {
  if (!platform.currentBlock) await sdk.node.get.time();
  const now = platform.currentTime() * 1000;
  const end = Math.min(now, Number(startOf(to, 1)));
  const height = platform.currentBlock - Math.round((now - end) / MINUTE);
  const blocks = Math.max(0, Math.round((end - Number(startOf(from))) / MINUTE));
  const records = [...WORTH.keys()].map(async (depth) => {
    const record = await sdk.user.statistic(user.address.value, blocks, { height, depth });
    return { depth, count: Number(record?.["commentators"]) || 0 };
  });
  return Promise.all(records);
}

/** What these commentators may have earned somebody, in coins. */
export function estimate(records: readonly Commentators[]): number {
  return records.reduce((sum, { depth, count }) => sum + count * (WORTH.get(depth) ?? 0), 0);
}

export function dayOf(date: Date): string {
  const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
  return `${year}${String(month).padStart(2, "0")}${String(day).padStart(2, "0")}`;
}

/** The same day a month earlier; if that month is shorter, its last day. */
export function monthBefore(day: string): string {
  const start = startOf(day);
  const last = new Date(start.getFullYear(), start.getMonth(), 0);
  return dayOf(new Date(last.getFullYear(), last.getMonth(), Math.min(start.getDate(), last.getDate())));
}

function startOf(day: string, later = 0): Date {
  return new Date(Number(day.slice(0, 4)), Number(day.slice(4, 6)) - 1, Number(day.slice(6)) + later);
}
