/**
 * Addresses of pages and people in what somebody has written. What counts as one is the same everywhere in the network: with a scheme nearly
 * anything, without one only a domain that ends as real ones do. Feeds look through every text with it, so it keeps no tables of its own.
 */
import { LATIN_ENDINGS, OTHER_ENDINGS } from "./domain-endings";

export interface FoundAddress {
  readonly start: number;
  /** As it was written. */
  readonly text: string;
  readonly kind: "url" | "email";
  /** With a scheme. */
  readonly href: string;
}

/**
 * Pieces of a text that may hold addresses: none goes beyond a space or one of these signs. Chinese and Japanese sentences go on behind
 * theirs without a space.
 */
const RUN = /[^\s\ufffc・。、，！？：；（）「」『』【】《》＜＞]+/g;
const PERHAPS = /[.:@]|localhost/i;
/**
 * Letters of any script, with the marks that belong to them, numbers and emoji. It ends with a "*", since for a "+"
 * browsers would write the long table of letters twice.
 */
const LETTERS = /(?:[\p{L}\d\p{Emoji_Presentation}\p{Extended_Pictographic}][\p{M}\u200d]*)*/uy;
const WORD = /[\p{L}\p{M}\d]*/uy;
const LATIN = /[a-z\d]+/iy;
const SCHEME = /(?:https?|ftps?|tessarine|corvella):\/\/(?=[^':,.!?";<>{}[\]()])/iy;
const SHORT_SCHEME = /(?:file|mailto):/iy;
/** What stands before the "@". */
const NAME = /[^@.:,!";<>[\]()]+(?:\.[^@.:,!";<>[\]()]+)*/y;
const HYPHENS = /-+/y;
const PORT = /:\d+/y;
/** Sentences go on with these, so no address ends with them. */
const BETWEEN = "':,.!%?\";<>{}[]()«»‹›“”„‘’…";
const BRACKETS: Readonly<Record<string, string>> = { "{": "}", "[": "]", "(": ")", "<": ">" };
/** Letters of the longest ending that isn't Latin. */
const LONGEST_ENDING = 11;

export function addressesIn(text: string): readonly FoundAddress[] {
  return [...text.matchAll(RUN)].flatMap(({ 0: run, index }) =>
    PERHAPS.test(run) ? inRun(run).map((found) => ({ ...found, start: index + found.start })) : [],
  );
}

/** What is known of a run already. So a long one is looked through once, not anew from each of its words. */
interface Passed {
  /** Up to this place no more domain has a real ending. */
  barren: number;
  /** Up to this place no e-mail address begins. */
  nameless: number;
}

function inRun(run: string): FoundAddress[] {
  const found: FoundAddress[] = [];
  const passed: Passed = { barren: 0, nameless: 0 };
  for (let place = 0; place < run.length;) {
    const domain = domainAt(run, place, passed.barren);
    const address = domain && addressAt(run, place, domain.endings, passed);
    if (address) found.push(address);
    // If this domain has real endings, the address has taken the last of them: none is left up to the domain's end
    if (domain) passed.barren = Math.max(passed.barren, domain.end);
    // None begins within a Latin word
    place = address ? place + address.text.length : endOf(LATIN, run, place) || place + 1;
  }
  return found;
}

function addressAt(run: string, start: number, endings: readonly number[], passed: Passed): FoundAddress | undefined {
  const take = (kind: FoundAddress["kind"], end: number, scheme: string): FoundAddress => {
    const text = run.slice(start, end);
    return { start, text, kind, href: scheme + text };
  };
  const path = endOf(SCHEME, run, start) || endOfShortScheme(run, start);
  if (path) return take("url", endOfPath(run, path), "");
  const page = endOfPage(run, endings);
  if (page?.isWhole) return take("url", page.end, "https://");
  const person = endOfPerson(run, start, passed);
  if (person) return take("email", person, "mailto:");
  return page && take("url", page.end, "https://");
}

function endOfPerson(run: string, start: number, passed: Passed): number {
  if (start < passed.nameless) return 0;
  const at = endOf(NAME, run, start);
  passed.nameless = at;
  return at && run[at] === "@" ? (domainAt(run, at + 1)?.endings.at(-1) ?? 0) : 0;
}

function endOfShortScheme(run: string, start: number): number {
  const end = endOf(SHORT_SCHEME, run, start);
  return end && (/[/?]/.test(run[end] ?? "") || endOf(LETTERS, run, end)) ? end : 0;
}

/**
 * Where the address of a page ends: a domain with what may follow it. If it isn't whole, the same words may begin an
 * e-mail address.
 */
function endOfPage(
  run: string,
  endings: readonly number[],
): { readonly end: number; readonly isWhole: boolean } | undefined {
  let last = 0;
  for (const end of endings) {
    const behind = endOf(PORT, run, end);
    const port = behind && !endOf(WORD, run, behind) ? behind : end;
    if (run[port] === "/") return { end: endOfPath(run, port), isWhole: true };
    if (run[end] === ":") return { end: port, isWhole: true };
    last = end;
  }
  return last ? { end: last, isWhole: false } : undefined;
}

interface Domain {
  readonly end: number;
  /** Places where it could end as well. */
  readonly endings: readonly number[];
}

/** The domain that begins at a place. Up to `barren` it is known to have no real ending. */
function domainAt(run: string, start: number, barren = 0): Domain | undefined {
  if (start >= barren && run[start] !== "~" && !endOf(LETTERS, run, start)) return undefined;
  const local = endOfLocalhost(run, start);
  const endings = local ? [local] : [];
  // A tilde begins somebody's name, but no domain
  let end = start < barren ? barren : endOfLabel(run, start) || start;
  while (run[end] === "." && end >= barren) {
    const ending = endOfEnding(run, end + 1);
    if (ending) endings.push(ending);
    const next = endOfLabel(run, end + 1);
    if (!next) break;
    end = next;
  }
  return { end, endings };
}

function endOfLocalhost(run: string, start: number): number {
  const end = endOf(LATIN, run, start);
  return run.slice(start, end).toLowerCase() === "localhost" ? end : 0;
}

/** Words with hyphens between them. */
function endOfLabel(run: string, start: number): number {
  let end = endOf(LETTERS, run, start);
  for (let next = end; next; next = endOf(LETTERS, run, endOf(HYPHENS, run, end) || run.length)) end = next;
  return end;
}

function endOfEnding(run: string, start: number): number {
  const latin = endOf(LATIN, run, start);
  if (latin) return LATIN_ENDINGS.includes(` ${run.slice(start, latin).toLowerCase()} `) ? latin : 0;
  for (let end = Math.min(start + LONGEST_ENDING, run.length); end > start; end--)
    if (OTHER_ENDINGS.includes(` ${run.slice(start, end)} `)) return endOf(WORD, run, end) ? 0 : end;
  return 0;
}

/** Brackets that were opened in an address belong to it. */
function endOfPath(run: string, start: number): number {
  let end = start;
  let closing: string | undefined;
  for (let place = start; place < run.length; place++) {
    const letter = run[place] ?? "";
    if (letter === closing) closing = undefined;
    else if (closing === undefined && letter in BRACKETS) {
      closing = BRACKETS[letter];
      continue;
    } else if (BETWEEN.includes(letter)) continue;
    end = place + 1;
  }
  return end;
}

/** Where the pattern ends that begins at this place; 0 when something else stands there. */
function endOf(pattern: RegExp, run: string, start: number): number {
  pattern.lastIndex = start;
  return pattern.test(run) && pattern.lastIndex > start ? pattern.lastIndex : 0;
}
