/**
 * Templates for the whole product. `html` is lit-html made hard to misuse: values are escaped, `SafeHtml` enters as markup,
 * and a value that begins an address (`href`, `src` …) passes `safeUrl` by itself.
 *
 * Links are ordinary anchors; the frame opens them. Own ones are written as in the address, without a slash before them:
 * `<a href="post?s=…">`. What else a link may say:
 * `handler` (only the parameters change: tell the page instead of opening it anew), `replace` (take the place of the present
 * entry in the history), `external` (leave the application whatever the address), `donottrust` (from a stranger: ask before
 * leaving), `mobilepreview` (touch layout: a window instead, as JSON `{ id, essenseData }`).
 */
import { html as litHtml, noChange, nothing, render, type TemplateResult } from "lit-html";
import { unsafeHTML } from "lit-html/directives/unsafe-html.js";
import { SafeHtml } from "../base/safe-html";
import { safeUrl, type UrlUse } from "../base/safe-url";
import { drawnIcons } from "./drawn-icons";
import firstSheet from "./first-icons.svg?url";
import { firstIcons, type IconName } from "./icon-names";
import sheet from "./icons.svg?url";
import { fenced } from "./translated";

export { noChange, nothing, render };

export type Template = TemplateResult;

/** What pieces of the interface take as words: plain text, markup known to be safe, a template or a finished element. */
export type Content = string | number | SafeHtml | Template | Node | typeof nothing | readonly Content[];

export const html = (literals: TemplateStringsArray, ...values: readonly unknown[]): Template =>
  litHtml(fenced(literals), ...checked(literals, values));

const early: ReadonlySet<IconName> = new Set(firstIcons);

export function icon(name: IconName, size: "" | "small" = ""): Template {
  const style = size ? "icon icon-small" : "icon";
  if (isDrawn(name)) return drawnIcons[name](style);
  const address = `${early.has(name) ? firstSheet : sheet}#${name}`;
  return html`<svg class="${style}" aria-hidden="true"><use href="${address}" /></svg>`;
}

function isDrawn(name: IconName): name is keyof typeof drawnIcons {
  return Object.hasOwn(drawnIcons, name);
}

/** Fetches those that the first screen doesn't have, before somebody opens another one or loses the connection. */
export async function loadIcons(): Promise<void> {
  await fetch(sheet);
}

/** Content as a template: one that is a template already stays itself, so that drawing it again changes only what differs. */
export function templateOf(content: Content = nothing): Template {
  return typeof content === "object" && "_$litType$" in content ? content : html`${content}`;
}

const joints = new WeakMap<TemplateStringsArray, Map<number, TemplateStringsArray>>();

/**
 * Templates of one kind beside each other, as one: lists have two nodes more for each of their pieces. For short lists that keep their
 * length while somebody uses them, since another length draws all of them anew.
 */
export function joined(pieces: readonly Template[]): Template | typeof nothing {
  const [first] = pieces;
  if (!first) return nothing;
  const { strings } = first;
  if (pieces.some((piece) => piece.strings !== strings)) throw new TypeError("Pieces of several kinds");
  const known = joints.get(strings) ?? new Map<number, TemplateStringsArray>();
  joints.set(strings, known);
  const whole = known.get(pieces.length) ?? repeated(strings, pieces.length);
  known.set(pieces.length, whole);
  return { ...first, strings: whole, values: pieces.flatMap(({ values }) => values) };
}

function repeated(strings: TemplateStringsArray, count: number): TemplateStringsArray {
  const [start = "", ...others] = strings;
  const end = others.pop() ?? "";
  const all = [start, ...others];
  for (let piece = 1; piece < count; piece++) all.push(end + start, ...others);
  all.push(end);
  return Object.assign(all, { raw: all });
}

/** Draws a template into an element of its own kind, for callers that need an element and not a template. */
export function element<Kind extends Element = HTMLElement>(template: Template): Kind {
  const holder = document.createElement("div");
  render(template, holder);
  const first = holder.firstElementChild;
  if (!first) throw new TypeError("The template holds no element");
  first.remove();
  return first as Kind;
}

function checked(literals: TemplateStringsArray, values: readonly unknown[]): readonly unknown[] {
  let uses = urlUses.get(literals);
  if (!uses) urlUses.set(literals, (uses = findUrls(literals)));
  const needsWork = uses.length > 0 || values.some((value) => value instanceof SafeHtml);
  if (!needsWork) return values;
  return values.map((value, index) => {
    const url = uses.find((use) => use.index === index);
    if (url) return checkedUrl(value, url);
    return value instanceof SafeHtml ? unsafeHTML(value.toString()) : value;
  });
}

interface Url {
  readonly index: number;
  readonly use: UrlUse;
  /** What follows the value in the same attribute; it could complete a scheme. */
  readonly rest: string;
}

const urlUses = new WeakMap<TemplateStringsArray, readonly Url[]>();
const URL_ATTRIBUTES = /[\s.](?:xlink:)?(href|src|srcset|poster|action|formaction|data|ping)\s*=\s*["']?$/i;
const FORBIDDEN_ATTRIBUTES = /\s(on[a-z]+|srcdoc)\s*=\s*["']?[^"'<>]*$/i;

function findUrls(literals: TemplateStringsArray): readonly Url[] {
  const urls: Url[] = [];
  let before = "";
  for (let index = 0; index < literals.length - 1; index++) {
    before += literals[index];
    const tag = /<([a-z][\w-]*)[^<>]*$/i.exec(before)?.[1]?.toLowerCase();
    if (tag === undefined) continue;
    const forbidden = FORBIDDEN_ATTRIBUTES.exec(before)?.[1];
    if (forbidden) throw new TypeError(`No values in the attribute ${forbidden}`);
    const attribute = URL_ATTRIBUTES.exec(before)?.[1]?.toLowerCase();
    if (attribute === undefined) continue;
    const next = literals[index + 1] ?? "";
    if (next === "") throw new TypeError(`The attribute ${attribute} begins with two values; join them first`);
    urls.push({ index, use: useOf(tag, attribute), rest: /^[^"'\s>]*/.exec(next)?.[0] ?? "" });
  }
  return urls;
}

function useOf(tag: string, attribute: string): UrlUse {
  if (tag === "iframe" || tag === "embed" || tag === "object") return "frame";
  return attribute === "src" || attribute === "srcset" || attribute === "poster" ? "media" : "link";
}

function checkedUrl(value: unknown, { use, rest }: Url): unknown {
  if (value === nothing || value === undefined || value === null) return nothing;
  if (typeof value !== "string" && typeof value !== "number") throw new TypeError("An address has to be plain text");
  const text = String(value);
  // Without the attribute a link leads nowhere; an empty one would load the page again
  return safeUrl(text + rest, use) === "" ? nothing : text;
}
