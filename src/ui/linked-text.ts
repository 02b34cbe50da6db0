/**
 * Links in people's texts: clickable in what is shown, in the network's own short form in what is stored. Posts, comments and
 * profiles pass through here.
 */
import { registerCustomProtocol, tokenize, type MultiToken } from "linkifyjs";
import { changeWords } from "../base/markup-words";
import type { OwnLinks } from "../base/own-links";
import { markup, type SafeHtml } from "../base/safe-html";
import { safeUrl } from "../base/safe-url";
import { cut } from "../base/text";

export { donottrustLink } from "../base/markup-words";

registerCustomProtocol("tessarine");
registerCustomProtocol("corvella");

const LONGEST = 50;
/** Most texts hold no address; looking closely at all of them would be felt in a long feed. */
const PERHAPS_ADDRESS = /\.[^\s.]|:\//;

/** Makes every address a link. `nottrust` marks links from strangers, which open only after a warning. */
export function findAndReplaceLink(inputText: SafeHtml, links: OwnLinks, nottrust = false): SafeHtml {
  return changeWords(inputText, (words, inLink) => {
    if (inLink || !PERHAPS_ADDRESS.test(words)) return undefined;
    const pieces = tokenize(words);
    if (!pieces.some(isAddress)) return undefined;
    return pieces.map((piece) => (isAddress(piece) ? anchor(piece, links, nottrust) : piece.v));
  });
}

/** A plain text with its addresses passed through `rewrite`. E-mail addresses lose their "mailto:". */
export function findAndReplaceLinkClear(inputText: string, rewrite: (address: string) => string): string {
  return tokenize(inputText)
    .map((piece) => {
      if (!isAddress(piece)) return piece.v;
      const address = addressOf(piece);
      const rewritten = rewrite(address);
      // An address without a scheme stays as the person wrote it
      return (rewritten === address ? piece.v : rewritten).replace(/^mailto:/i, "");
    })
    .join("");
}

/** A plain text as it is stored, with links to the own site in the short form. */
export function findAndReplaceLinkClearReverse(inputText: string, links: OwnLinks): string {
  return findAndReplaceLinkClear(inputText, (address) => links.formatInternalLinkReverse(address));
}

function anchor(piece: MultiToken, links: OwnLinks, nottrust: boolean): SafeHtml {
  const href = links.formatInternalLinkHref(addressOf(piece));
  const shown = links.formatInternalLink(piece.v);
  const text = shown.length > LONGEST ? `${cut(shown, LONGEST)}…` : shown;
  // The phone's shell opens the link in the system's browser
  return nottrust
    ? markup`<a href="${href}" cordovalink="_system" donottrust="true">${text}</a>`
    : markup`<a href="${href}" cordovalink="_system">${text}</a>`;
}

function isAddress(piece: MultiToken): boolean {
  return (piece.t === "url" || piece.t === "email") && safeUrl(addressOf(piece)) !== "";
}

function addressOf(piece: MultiToken): string {
  return piece.toHref("https");
}
