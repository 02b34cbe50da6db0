/** Puts notices together by their age. "Today" and "yesterday" are the hours before now, whatever the calendar says. */
import { timeOf, type Notice } from "../../notify/notice";

export type Age = "ntnow" | "ntlasthour" | "nttoday" | "ntyesterday" | "ntmounth" | "ntearlier";
export interface Group<Row> {
  readonly age: Age;
  readonly rows: readonly Row[];
}

const HOUR = 3_600_000;

/** The newest first. `isArriving`: it has come while the list is open. */
export function grouped<Row extends { readonly notice: Notice }>(
  rows: readonly Row[],
  isArriving: (row: Row) => boolean,
  now: Date,
): readonly Group<Row>[] {
  const groups = new Map<Age, Row[]>();
  const ordered = rows.toSorted((one, other) => timeOf(other.notice) - timeOf(one.notice));
  for (const row of [...ordered.filter(isArriving), ...ordered.filter((one) => !isArriving(one))]) {
    const age = isArriving(row) ? "ntnow" : ageOf(new Date(timeOf(row.notice) * 1000), now);
    const group = groups.get(age);
    if (group) group.push(row);
    else groups.set(age, [row]);
  }
  return [...groups].map(([age, members]) => ({ age, rows: members }));
}

export function ageOf(date: Date, now: Date): Age {
  const hours = (now.getTime() - date.getTime()) / HOUR;
  if (hours < 1) return "ntlasthour";
  if (hours < 24) return "nttoday";
  if (hours < 48) return "ntyesterday";
  const isThisMonth = date.getMonth() === now.getMonth() && date.getFullYear() === now.getFullYear();
  return isThisMonth ? "ntmounth" : "ntearlier";
}
