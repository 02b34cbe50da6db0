/** How collections look wherever they are listed: a pile with a cover, and what becomes of those that are on their way. */
import type { Translate } from "../localization/texts";
import type { pCollection } from "../payloads/shown-collection";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { pictureAddress, showInstead } from "../ui/pictures";
import { element } from "../ui/html";
import "../ui/kit/collections.css";
import "../ui/kit/tiles.css";
import "../ui/kit/writing.css";

/** On its way to the chain, or refused; nothing for those that are there. */
export type CollectionState = "rejected" | "relay" | "temp" | undefined;

export function stateOf({ rejected, relay, temp }: pCollection): CollectionState {
  return rejected ? "rejected" : relay ? "relay" : temp ? "temp" : undefined;
}

/** Whether the collection's page can be opened. It has nothing to show before the collection has been sent. */
export function canOpen(collection: pCollection): boolean {
  const state = stateOf(collection);
  return collection.txid !== "" && state !== "relay" && state !== "rejected";
}

export function collectionHref({ txid }: Pick<pCollection, "txid">): string {
  return `collection?c=${encodeURIComponent(txid)}`;
}

const noCover = () => html`<span class="drop">${icon("stack")}</span>`;

export function pile({ image }: Pick<pCollection, "image">, sign: Content = nothing): Template {
  const address = pictureAddress(image);
  return html`<span class="pile">
    ${address ? html`<img src="${address}" alt="" loading="lazy" @error=${showInstead(() => element(noCover()))} />` : noCover()}${sign}
  </span>`;
}

/** The sign on the pile of a collection that the chain doesn't have yet. */
export function stateSign(collection: pCollection): Content {
  const state = stateOf(collection);
  if (!state) return nothing;
  return html`<span class="collection-sign">
    ${state === "rejected" ? icon("warning-circle", "small") : html`<span class="spinner" style="--spinner: 1.125rem"></span>`}
  </span>`;
}

export function countOf({ contentIds }: pCollection, e: Translate): string {
  return e("collectionCount", contentIds.length);
}
