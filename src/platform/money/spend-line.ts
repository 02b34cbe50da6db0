/** Under a balance: which part of it can be spent now. */
import { html, nothing, type Content } from "../../ui/html";

export function spendLine(balance?: { readonly actual: number; readonly tempbalance: number }): Content {
  const { actual = 0, tempbalance = 0 } = balance ?? {};
  const available = Math.max(0, actual - tempbalance);
  if (actual <= 0 || available >= actual) return nothing;
  return html`<span class="spendLine"
    ><span class="line ${available === 0 ? "bad" : ""}" style="width: ${(100 * available) / actual}%"></span
  ></span>`;
}
