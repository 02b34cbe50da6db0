/** When a post that comes later may appear. */

/** Milliseconds from now. Nobody can choose an earlier time. */
const LEAD = 30 * 60_000;

export function earliestTime(now = Date.now()): Date {
  return new Date(now + LEAD);
}

/** The time as the browser's own field takes it: "2026-03-05T15:04", in the person's time zone. */
export function fieldTime(date: Date): string {
  const two = (part: number) => String(part).padStart(2, "0");
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join("-");
  return `${day}T${two(date.getHours())}:${two(date.getMinutes())}`;
}
