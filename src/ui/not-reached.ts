/** Stands where something couldn't be loaded, and offers another try. */
import type { LabelKey, Translate } from "../localization/texts";
import { html, icon, type Template } from "./html";

interface Look {
  /** Why, where it isn't just the network. */
  readonly why?: LabelKey;
  /** With a ground of its own, where it doesn't lie in a window or a card. */
  readonly isCard?: boolean;
}

export function notReached(
  e: Translate,
  again: () => unknown,
  { why = "e13230", isCard = false }: Look = {},
): Template {
  return html`
    <div class="${isCard ? "card empty" : "empty"}" role="alert">
      ${icon("plugs")}
      <p>${e(why)}</p>
      <button class="button" @click=${again}>${e("tryagain")}</button>
    </div>
  `;
}
