/** People who exchange coins for money, beside what somebody earns or spends. Who they are stands in the configuration. */
import type { Screen, Started } from "../frame/screen";
import type { LabelKey, Translate } from "../localization/texts";
import { html, nothing, type Content } from "../ui/html";
import "../ui/kit/desk.css";

type Label = "advertising_buychat" | "monetization_buychat";

/** Places for their cards, which `showExchangers` fills. Without any there is nothing. */
export function exchangers(addresses: readonly string[], caption: LabelKey, e: Translate): Content {
  if (addresses.length === 0) return nothing;
  return html`
    <section class="stack">
      <h2 class="section-title">${e(caption)}</h2>
      <div class="exchangers">${addresses.map((address) => html`<div data-exchanger="${address}"></div>`)}</div>
    </section>
  `;
}

/**
 * Fills the places with their cards. These get a button to talk as soon as there is a chat, which may come later than
 * they do.
 */
export function showExchangers(
  { embed, platform }: Pick<Screen, "embed" | "platform">,
  { el, scope }: Pick<Started, "el" | "scope">,
  label: Label,
): void {
  const { matrixchat } = platform;
  let canTalk: boolean | undefined;
  const show = () => {
    const { startchat } = matrixchat;
    if (canTalk === (canTalk = startchat !== undefined)) return;
    const action = ({ address }: { readonly address: string }) => void matrixchat.startchat?.(address);
    for (const place of el.querySelectorAll<HTMLElement>("[data-exchanger]")) {
      const id = place.dataset["exchanger"] ?? "";
      // Nobody misses a card that doesn't come
      embed("channel", place, { id, recommended: true, ...(canTalk && { customaction: { label, action } }) }).catch(
        () => place.remove(),
      );
    }
  };
  scope.hear(matrixchat.unread.clbks, show);
  show();
}
