/** What posts say while somebody fills a collection: whether they are in it, with the way in and out, and back to the collection. */
import { html, icon, type Template } from "../ui/html";
import type { CardHost } from "./host";
import "./collecting.css";

/** Milliseconds for which a card moves when its button was pressed. */
const ANSWER = 700;

export function collecting(txid: string, { app, e }: Pick<CardHost, "app" | "e">): Template {
  const { collections } = app.sdk;
  const isIn = collections.checkItemId(txid);
  const press = ({ currentTarget }: Event) => {
    const card = (currentTarget as Element).closest(".post");
    const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
    if (!isCalm) card?.animate({ scale: [1, isIn ? 0.97 : 1.02, 1] }, { duration: ANSWER, easing: "ease-out" });
    void (isIn ? collections.removeItem(txid) : collections.addItem(txid));
  };
  return html`
    <div class="notice collecting ${isIn ? "notice-accent" : ""}">
      ${icon(isIn ? "check-circle" : "stack")}
      <span
        ><button class="text-button" @click=${() => void collections.showwindow()}>${e("collectionMode")}</button></span
      >
      <button class="button button-small" aria-pressed="${isIn}" @click=${press}>
        ${e(isIn ? "removeFromCollection" : "addToCollection")}
      </button>
    </div>
  `;
}
