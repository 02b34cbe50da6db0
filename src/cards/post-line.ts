/** A post in one line of a table or a list: its picture, its first words, and what else there is to say of it. */
import { nl2space, shortened } from "../base/text";
import type { Application } from "../frame/application";
import type { pShare } from "../payloads/shown-post";
import { html, nothing, type Content, type Template } from "../ui/html";
import { allowedPicture } from "./allowed-picture";
import { postHref } from "./post-body";
import { videoPicture } from "./post-link";
import "../ui/kit/post-line.css";

const QUOTED = 140;

type Host = Pick<Application, "localization" | "sdk" | "zsdk">;

/** Whoever may not read the post sees no word and no picture of it. `below` follows its words. */
export function postLine(post: pShare, { localization: { e }, sdk, zsdk }: Host, below: Content = nothing): Template {
  const isOpen = !post.deleted && sdk.node.shares.checkvisibility(post) === false;
  const picture = isOpen
    ? allowedPicture(videoPicture(post.url, zsdk.share.videos.get(post.url)) || (post.images[0] ?? ""))
    : "";
  return html`
    <a class="post-line" href="${postHref(post)}">
      ${picture ? html`<img src="${picture}" alt="" loading="lazy" decoding="async" />` : nothing}
      <span>
        <span class="clamp" style="--lines: 2" dir="auto">${isOpen ? wordsOf(post, e) : closedWords(post, e)}</span>
        ${below}
      </span>
    </a>
  `;
}

function wordsOf(post: pShare, e: Host["localization"]["e"]): string {
  return shortened(nl2space(post.renders.text()), QUOTED) || e(post.repost ? "reposted" : "postHeading");
}

/** What stands in place of the words for people who may not read the post. */
export function closedWords(post: pShare, e: Host["localization"]["e"]): string {
  if (post.deleted) return e("postRemoved");
  return e(post.visibility() === "paid" ? "fastmessagepaidsubscription_share" : "postHeading");
}
