/** How the price of a thousand views comes about, in eight lines that anybody can follow. */
import type { Translate } from "../localization/texts";
import { html, type Template } from "../ui/html";

const LINES = [62, 63, 64, 65, 66, 67, 68, 69] as const;

export function boostPrice(e: Translate): Template {
  return html`
    <p>${e("boost_c61")}</p>
    <ol>
      ${LINES.map((line) => html`<li>${e(`boost_c${line}`)}</li>`)}
    </ol>
  `;
}
