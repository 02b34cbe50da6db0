/** Reads what apps have sent. A value that is missing, empty or of another kind than the wanted one counts as missing. */
import { CodedError } from "../base/coded-error";
import { isAddress } from "../platform/money/receivers";
import type { Given } from "./action";
import { LONGEST } from "./questions";

const ID = /^[\da-f]{64}$/;
/** People or videos that are looked up at once. The page stands still while it takes in many. */
export const MOST_ASKED = 100;

export function missing(name: string): CodedError {
  return new CodedError(`parameters:missing:${name}`);
}

/** Fails with "parameters:missing:<name>", as all these do. */
export function textIn(given: Given, name: string): string {
  const { [name]: value } = given;
  if (typeof value !== "string" || value === "") throw missing(name);
  return atMost(LONGEST, value, name);
}

/** The id of a transaction, which is also that of a post. */
export function idIn(given: Given, name: string): string {
  const value = textIn(given, name).toLowerCase();
  if (!ID.test(value)) throw missing(name);
  return value;
}

export function addressIn(given: Given, name: string): string {
  const value = textIn(given, name);
  if (!isAddress(value)) throw missing(name);
  return value;
}

/** Nodes and older apps write numbers as texts, too. */
export function numberIn(given: Given, name: string): number {
  const { [name]: value } = given;
  const number = typeof value === "string" || typeof value === "number" ? Number(value) : 0;
  if (!Number.isFinite(number) || number === 0) throw missing(name);
  return number;
}

export function listIn(given: Given, name: string): readonly unknown[] {
  const { [name]: value } = given;
  if (!Array.isArray(value)) throw missing(name);
  return value as readonly unknown[];
}

/** `letters`: how many all texts may have together. */
export function textsIn(given: Given, name: string, most = Infinity, letters = LONGEST): readonly string[] {
  const list = atMost(most, listIn(given, name), name);
  if (!list.every((one) => typeof one === "string")) throw missing(name);
  atMost(letters, list.join(""), name);
  return list;
}

/** The list or text, unless it is longer: then fails with "<name>:max:<most>". */
export function atMost<Long extends { readonly length: number }>(most: number, given: Long, name: string): Long {
  if (given.length > most) throw new CodedError(`${name}:max:${most}`);
  return given;
}
