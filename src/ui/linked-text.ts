/**
 * Links in people's texts: clickable in what is shown, in the network's own short form in what is stored. Posts, comments and
 * profiles pass through here.
 */
import { addressesIn, type FoundAddress } from "../base/addresses-in-text";
import { changeWords } from "../base/markup-words";
import type { OwnLinks } from "../base/own-links";
import { markup, type SafeHtml } from "../base/safe-html";
import { safeUrl } from "../base/safe-url";
import { cut } from "../base/text";

const LONGEST = 50;
/** Most texts hold no address; looking closely at all of them would be felt in a long feed. */
const PERHAPS_ADDRESS = /\.[^\s.]|:\//;

/** Makes every address a link. `nottrust` marks links from strangers, which open only after a warning. */
export function findAndReplaceLink(inputText: SafeHtml, links: OwnLinks, nottrust = false): SafeHtml {
  return changeWords(inputText, (words, inLink) => {
    if (inLink || !PERHAPS_ADDRESS.test(words)) return undefined;
    const pieces = replaced(words, (address) => anchor(address, links, nottrust));
    return pieces.length > 1 ? pieces : undefined;
  });
}

/** A plain text with its addresses passed through `rewrite`. E-mail addresses lose their "mailto:". */
export function findAndReplaceLinkClear(inputText: string, rewrite: (address: string) => string): string {
  return replaced(inputText, ({ text, href }) => {
    const rewritten = rewrite(href);
    // An address without a scheme stays as the person wrote it
    return (rewritten === href ? text : rewritten).replace(/^mailto:/i, "");
  }).join("");
}

/** A plain text as it is stored, with links to the own site in the short form. */
export function findAndReplaceLinkClearReverse(inputText: string, links: OwnLinks): string {
  return findAndReplaceLinkClear(inputText, (address) => links.formatInternalLinkReverse(address));
}

function anchor({ text, href }: FoundAddress, links: OwnLinks, nottrust: boolean): SafeHtml {
  const target = links.formatInternalLinkHref(href);
  const shown = links.formatInternalLink(text);
  const label = shown.length > LONGEST ? `${cut(shown, LONGEST)}…` : shown;
  // The phone's shell opens the link in the system's browser
  return nottrust
    ? markup`<a href="${target}" cordovalink="_system" donottrust="true">${label}</a>`
    : markup`<a href="${target}" cordovalink="_system">${label}</a>`;
}

/** A text in pieces: its addresses, replaced, and what stands around them. */
function replaced<Piece>(words: string, replace: (address: FoundAddress) => Piece): (string | Piece)[] {
  let end = 0;
  const pieces = addressesIn(words)
    .filter(({ href }) => safeUrl(href) !== "")
    .flatMap((address) => {
      const before = words.slice(end, address.start);
      end = address.start + address.text.length;
      return [before, replace(address)];
    });
  return [...pieces, words.slice(end)];
}
