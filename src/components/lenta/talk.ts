/**
 * Below a post of a feed: its last comment and the button to write one. Both are drawn from what has come with the
 * post; no node is asked.
 */
import { face, nameOf } from "../../cards/person";
import type { PostHost } from "../../cards/post-host";
import type { pComment } from "../../payloads/shown-comment";
import type { pShare } from "../../payloads/shown-post";
import { hiddenComment } from "../../platform/people/hidden-comment";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";

/** Characters that fill two lines on wide pages. */
const QUOTED = 240;

export function talk(post: pShare, posts: PostHost): Content {
  const { app, e } = posts;
  if (posts.covered(post)) return nothing;
  const comment = lastComment(post, posts);
  const mayWrite = app.user.getstate() && !app.sdk.user.myaccauntdeleted() && !posts.hidden(post);
  if (!comment && !mayWrite) return nothing;
  const last = comment ? quoted(comment, posts) : nothing;
  // A feed draws this under each of its posts, so the markup is kept small
  if (!mayWrite) return html`<div class="feed-talk">${last}</div>`;
  return html`<div class="feed-talk"><button class="feed-write" data-comment>${e("comment")}</button>${last}</div>`;
}

/**
 * The post's last comment, unless the conversation would hide it: by somebody whom the reader has blocked, or of bad
 * repute.
 */
function lastComment({ txid }: pShare, { app }: PostHost): pComment | undefined {
  const { platform, sdk, zsdk } = app;
  const comment = zsdk.share.lastComment(txid);
  if (!comment || comment.deleted) return undefined;
  const { address } = comment;
  const isCovered =
    platform.api.bond(address).blocked ||
    sdk.user.reputationBlockedNotMe(address) ||
    (!comment.my(app.user) && hiddenComment(sdk.user, comment));
  return isCovered ? undefined : comment;
}

/** Leads to the conversation in which it stands. */
function quoted(comment: pComment, { app }: PostHost): Template {
  const { id, postid, parentid, address, message } = comment;
  const form = app.zsdk.userInfo.getShortForm(address);
  const parameters = new URLSearchParams({ s: postid, commentid: id, ...(parentid && { parentid }) });
  const words = message.slice(0, QUOTED).trim();
  return html`<a class="feed-comment" href="post?${parameters}"
    ><span class="avatar avatar-small">${face(form)}</span
    ><span class="clamp" style="--lines: 2" dir="auto"
      ><bdi>${nameOf(form)}</bdi>${words ? ` ${words}` : icon("image", "small")}</span
    ></a
  >`;
}
