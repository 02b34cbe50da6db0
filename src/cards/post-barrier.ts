/** What stands in the place of a post that isn't shown: removed, closed to this reader, or by somebody whom they have blocked. */
import type { pShare } from "../payloads/shown-post";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import type { HiddenReason } from "./hidden-reason";
import type { CardHost } from "./host";
import { authorHref } from "./person";

/** What stands in the post's place; nothing when the post can be read. */
export function barrier(post: pShare, host: CardHost): Template | undefined {
  const { e, controls } = host;
  if (post.deleted) return gate("trash", e("postRemoved"));
  if (host.covered(post)) {
    const { unblock } = controls;
    const ways = html`
      <span class="row" style="--gap: var(--space-2)">
        <button class="button" data-uncover="${post.txid}">${e("showhiddenPost")}</button>
        ${unblock ? html`<button class="button" @click=${() => unblock(post.address)}>${e("unblock")}</button>` : nothing}
      </span>
    `;
    return gate("prohibit", e("e13131"), ways);
  }
  const reason = host.hidden(post);
  return reason ? closed(post, reason, host) : undefined;
}

/** Says for whom the post is, with the way to become one of them. */
function closed(post: pShare, reason: HiddenReason, { app, e, controls, own }: CardHost): Template {
  const kind = post.itisarticle() ? "article" : post.itisvideo() ? "video" : "post";
  const { signUp, follow, subscribe } = controls;
  const strong = (words: string, press: (pressed: Element) => void) => html`
    <button class="button button-strong" @click=${({ currentTarget }: Event) => press(currentTarget as Element)}>
      ${words}
    </button>
  `;
  if (reason === "reg") {
    const way = signUp
      ? strong(e("signin"), () => signUp(post, own !== undefined))
      : html`<a class="button button-strong" href="authorization">${e("signin")}</a>`;
    return gate("user", e(`sharevisibilitylabel_reg_${kind}`), way);
  }
  // Some have paid, and left before they were led to follow the author. They are asked to follow, not to pay again
  const hasPaid =
    reason === "paid" && app.sdk.paidsubscription.checkvisibilityCache(post.address)?.result === "paid_success";
  if (reason === "sub" || hasPaid) {
    const way = follow
      ? strong(e("sub"), (pressed) => follow(post.address, pressed))
      : html`<a class="button" href="${authorHref(post)}">${e("rprofile")}</a>`;
    return gate("users", e(`sharevisibilitylabel_sub_${kind}`), way);
  }
  if (reason === "paid_error") return gate("lock-simple", e("sharevisibilitylabel_paid_error"));
  const canPay = subscribe && reason === "paid";
  const way = canPay ? strong(e("getpaidsubscription"), () => subscribe(post.address)) : nothing;
  return gate("lock-simple", e(`sharevisibilitylabel_paid_${kind}`), way);
}

export function gate(sign: Parameters<typeof icon>[0], words: Content, way: Content = nothing): Template {
  return html`<div class="gate">${icon(sign)}<span>${words}</span>${way}</div>`;
}
