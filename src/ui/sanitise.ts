/**
 * The sanitiser: markup from strangers goes in, harmless markup comes out. Whatever is shown as markup and is not ours has
 * passed here.
 */
import createDOMPurify, { type Config, type DOMPurify } from "dompurify";
import { strangersWords } from "../base/html-preview";
import { assumeSafe, escapeHtml, type SafeHtml } from "../base/safe-html";
import { OWN_SCHEMES } from "../base/safe-url";

/** Elements that may stay, each with its attributes. Of all others only the text is kept. */
export type AllowList = Readonly<Record<string, readonly string[]>>;

const PLAIN = `b i u s em strong strike del ins mark small sub sup br hr p div span blockquote q cite code pre kbd
  h1 h2 h3 h4 h5 h6 ul ol li dl dt dd table caption thead tbody tfoot tr th td`;
const FORMATTING: AllowList = {
  ...Object.fromEntries(PLAIN.split(/\s+/).map((tag) => [tag, []])),
  a: ["href", "title", "target", "cordovalink", "donottrust"],
};
const NOTHING: AllowList = {};

/** Relative addresses, and those with a scheme that links may have. */
const ADDRESSES = new RegExp(
  `^(?:(?:https?:|mailto:|skype:|${OWN_SCHEMES.join("|")})|[^a-z]|[a-z+.-]+(?:[^a-z+.\\-:]|$))`,
  "i",
);
/** Looks that cannot cover or move anything else on the page. */
const STYLES = ["color", "background-color", "font-style", "font-weight", "text-align", "text-decoration-line"];
const MOST_PASSES = 10;
const MOST_TAGS = 2000;

/**
 * Without a list of its own it keeps formatted text with links. A text with more than `most` tags becomes plain words: each pass takes longer with
 * the square of their depth, and nobody formats so much in one paragraph.
 */
export function superXSS(
  text: string | null | undefined,
  allowed: AllowList = FORMATTING,
  most: number = MOST_TAGS,
): SafeHtml {
  const config = configOf(allowed);
  let clean = text ?? "";
  if ((clean.match(/</g)?.length ?? 0) > most) return assumeSafe(escapeHtml(strangersWords(clean)));
  // A browser may read the cleaned markup differently. So it is cleaned again until it stays the same
  for (let pass = 0; clean !== "" && pass < MOST_PASSES; pass++) {
    const { length } = clean;
    clean = sanitiser().sanitize(clean, config);
    if (clean.length === length) break;
  }
  return assumeSafe(clean);
}

/** Only the text between the tags, still as markup; `decodeEntities` makes a plain text of it. */
export function clearStringXss(text: string | null | undefined): SafeHtml {
  return superXSS(text, NOTHING);
}

const configs = new WeakMap<AllowList, Config>();

function configOf(allowed: AllowList): Config {
  let config = configs.get(allowed);
  if (!config) {
    config = {
      ALLOWED_TAGS: Object.keys(allowed),
      ALLOWED_ATTR: [],
      ADD_ATTR: (attribute, tag) => allowed[tag]?.includes(attribute) ?? false,
      ALLOW_ARIA_ATTR: false,
      ALLOW_DATA_ATTR: false,
      ALLOWED_URI_REGEXP: ADDRESSES,
      FORBID_CONTENTS: [],
    };
    configs.set(allowed, config);
  }
  return config;
}

let purify: DOMPurify | undefined;

/** Made at the first use, for only a page has one. */
function sanitiser(): DOMPurify {
  if (!purify) {
    purify = createDOMPurify(window);
    purify.addHook("uponSanitizeAttribute", (_, attribute) => {
      if (attribute.attrName === "style") attribute.attrValue = harmlessStyle(attribute.attrValue);
    });
  }
  return purify;
}

function harmlessStyle(declarations: string): string {
  const { style } = document.createElement("span");
  style.cssText = declarations;
  return STYLES.filter((name) => style.getPropertyValue(name))
    .map((name) => `${name}: ${style.getPropertyValue(name)}`)
    .join("; ");
}
