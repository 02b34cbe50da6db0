/**
 * Dates as compact digits, from the year down to the seconds, so that two of them compare as texts in the order of time.
 * Form values, the node's times and time stamps of other servers have this form.
 */

/** The number with a "0" in front when it is below 10. */
export function addZero<Digits extends number | string>(n: Digits): Digits | string {
  return Number(n) < 10 ? `0${n}` : n;
}

/** Year, month and day. */
export function dateToStrSmall(date = new Date()): string {
  return digits(date.getFullYear(), date.getMonth() + 1, date.getDate());
}

export function dateToStr(date = new Date()): string {
  return dateToStrSmall(date) + digits(date.getHours(), date.getMinutes());
}

export function dateToStrS(date = new Date()): string {
  return dateToStr(date) + digits(date.getSeconds());
}

export function dateToStrUtc(date = new Date()): string {
  return dateToStrUTCSS(date).slice(0, 12);
}

export function dateToStrUtcS(date = new Date()): string {
  return dateToStrUTCSS(date).slice(0, 14);
}

/** With three digits of milliseconds at the end, as `strToDateSS` reads them. */
export function dateToStrUTCSS(date = new Date()): string {
  return date.toISOString().replace(/\D/g, "");
}

/** Year, month, day, hours and minutes one by one; those below 10 are texts with a "0" in front. */
export function dateNow(date = new Date()): (number | string)[] {
  const parts = [date.getMonth() + 1, date.getDate(), date.getHours(), date.getMinutes()];
  return [date.getFullYear(), ...parts.map(addZero)];
}

const MONTHS = ["JAN", "FEB", "MAR", "APR", "MAY", "JUN", "JUL", "AUG", "SEP", "OCT", "NOV", "DEC"];

/** For display: "2024 MAR 15, 14:30". Shorter texts give the front part of it. */
export function convertDate(str: string): string {
  const [year = "", month, day, hours, minutes] = pieces(str);
  let text = year;
  if (month) text += ` ${MONTHS[Number(month) - 1]}`;
  if (day) text += ` ${day}`;
  if (hours) text += minutes ? `, ${hours}:${minutes}` : `, ${hours}H`;
  return text;
}

/** A duration as minutes and seconds, with hours in front when there are any: "01:02:05". */
export function secInTime(sec: number): string {
  const whole = Math.floor(sec);
  const hours = Math.floor(whole / 3600);
  const parts = [Math.floor(whole / 60) % 60, whole % 60];
  return (hours > 0 ? [hours, ...parts] : parts).map(addZero).join(":");
}

/** Year, month and day as they are written. */
export function strToDateArr(str: string): string[] {
  return pieces(str).slice(0, 3);
}

/** Midnight of the day, wherever the device is. */
export function strToDateSmall(str: string): Date {
  return strToDateSS(str.slice(0, 8));
}

export function strToDate(str: string): Date {
  return strToDateSS(str.slice(0, 14));
}

export function strToDateSS(str: string): Date {
  return new Date(...fields(str));
}

export function utcStrToDate(str: string): Date {
  return new Date(Date.UTC(...fields(str.slice(0, 14))));
}

/** A date whose local fields show what the clock in UTC shows. Older time stamps carry its milliseconds. */
export function utcnow(date = new Date()): Date {
  return new Date(date.getTime() + date.getTimezoneOffset() * 60_000);
}

/** The way back from `utcnow`. */
export function fromutc(date = new Date()): Date {
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
}

/** Like `utcnow`, in whole seconds. */
export function nowDateUtc(date = new Date()): Date {
  return strToDate(dateToStrUtcS(date));
}

function digits(...numbers: readonly number[]): string {
  return numbers.map(addZero).join("");
}

function pieces(str: string): string[] {
  return [str.slice(0, 4), str.slice(4, 6), str.slice(6, 8), str.slice(8, 10), str.slice(10, 12), str.slice(12, 14)];
}

function fields(str: string): [number, number, number, number, number, number, number] {
  const [year, month, day, hours, minutes, seconds] = pieces(str).map(Number);
  return [year ?? 0, (month ?? 0) - 1, day ?? 0, hours ?? 0, minutes ?? 0, seconds ?? 0, Number(str.slice(14, 17))];
}
