/** A post as feeds show it. */
import { compressedNumber } from "../base/number-text";
import { shortened } from "../base/text";
import { parseUrl } from "../base/video-link";
import { wordsOf } from "../payloads/article-text";
import { text } from "../payloads/reading";
import type { pShare } from "../payloads/shown-post";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { pictureAddress } from "../ui/pictures";
import type { CardHost } from "./host";
import type { HiddenReason } from "./hidden-reason";
import { authorHref, nameOf, person } from "./person";
import { postLink, postVideo } from "./post-link";
import { postPictures } from "./post-pictures";

/** What the feed knows of a post. */
export interface PostMarks {
  readonly boosted?: boolean;
  readonly recommended?: boolean;
  readonly pinned?: boolean;
  /** The person has opened the whole text. */
  readonly whole?: boolean;
  /** The person has blocked the author and hasn't asked for this post all the same. */
  readonly covered?: boolean;
}

/** Longer texts are cut, with a way to the rest. */
const LONG = 700;
const CUT = 480;
const MOST_LINES = 14;

export function postHref({ txid }: Pick<pShare, "txid">): string {
  return `post?s=${txid}`;
}

export function postCard(post: pShare, host: CardHost, marks: PostMarks = {}): Template {
  const { e, app } = host;
  const form = app.zsdk.userInfo.getShortForm(post.address);
  const time = html`
    <a class="reach" href="${postHref(post)}"
      ><time class="realtime" time="${post.time.toISOString()}">${app.reltime(post.time)}</time></a
    >${post.edit ? html` · ${e("e13130")}` : nothing}
  `;
  return html`
    <article class="card post share_common" id="${post.txid}" aria-label="${e("postby")} ${nameOf(form)}">
      ${person(form, post.relay || post.temp ? e("postWaitConf") : time, beside(post, marks, host))}
      ${barrier(post, marks, host) ?? html`${body(post, host, marks.whole === true)}${figures(post, host)}`}
    </article>
  `;
}

/** What stands in the place of a post that isn't shown, or not yet. */
function barrier(post: pShare, { covered }: PostMarks, host: CardHost): Template | undefined {
  const { e } = host;
  if (post.deleted) return gate("trash", e("postRemoved"));
  const uncover = html`<button class="button" data-uncover>${e("showhiddenPost")}</button>`;
  if (covered) return gate("prohibit", e("e13131"), uncover);
  const reason = host.hidden(post);
  return reason ? closed(post, reason, host) : undefined;
}

/** At the end of the author's line: why the post is here, and the way to everything else. */
function beside(post: pShare, { boosted, recommended, pinned }: PostMarks, { e, controls, place }: CardHost): Content {
  const label = boosted
    ? html`<span class="label label-accent">${icon("lightning-fill")}${e("boosted")}</span>`
    : recommended || pinned
      ? html`<span class="label">${e(pinned ? "pinned" : "recommended")}</span>`
      : nothing;
  const { menu } = controls;
  if (!menu) return label;
  const open = ({ currentTarget }: Event) => menu(post, currentTarget as HTMLElement, place(currentTarget));
  return html`${label}<button class="icon-button" aria-label="${e("more")}" @click=${open}>
      ${icon("dots-three")}
    </button>`;
}

/** One of many videos side by side. */
export function videoCard(post: pShare, host: CardHost, marks: PostMarks = {}): Template {
  const href = postHref(post);
  const form = host.app.zsdk.userInfo.getShortForm(post.address);
  const title = post.caption || shortened(wordsOf(post.message), 80);
  return html`
    <article
      class="card post video-card share_common"
      id="${post.txid}"
      aria-label="${host.e("postby")} ${nameOf(form)}"
    >
      ${
        barrier(post, marks, host) ??
        html`
          ${postVideo(post, href, host)}
          <h2 class="clamp" style="--lines: 2" dir="auto"><a class="reach" href="${href}">${title}</a></h2>
        `
      }
      ${person(form, host.app.reltime(post.time))}
    </article>
  `;
}

function body(post: pShare, host: CardHost, whole: boolean): Content {
  const href = postHref(post);
  const hasVideo = Boolean(post.url && parseUrl(post.url).type);
  if (post.itisarticle()) return article(post, href, host);
  const tags = post.tags.filter((tag) => !post.caption.includes(`#${tag}`));
  const title = post.caption
    ? html`<h2 class="post-title" dir="auto"><a class="reach" href="${href}">${post.caption}</a></h2>`
    : nothing;
  const words = textOf(wordsOf(post.message), host, whole);
  const link = post.url ? postLink(post, href, host) : nothing;
  const pictures = hasVideo || post.images.length === 0 ? nothing : postPictures(post.images, href, host);
  const inset = post.repost ? repost(post.repost, host) : nothing;
  const hashtag = (tag: string) =>
    html`<a class="hashtag" href="index?sst=${encodeURIComponent(tag)}" handler>${`#${tag}`}</a>`;
  const subjects = tags.length > 0 ? html`<p class="post-tags">${tags.map(hashtag)}</p>` : nothing;
  return html`${title}${words}${link}${pictures}${inset}${subjects}`;
}

function textOf(message: string, { e, words }: CardHost, whole: boolean): Content {
  const calm = message.trim().replace(/\n\s*\n\s*\n+/g, "\n\n");
  if (calm === "") return nothing;
  const lines = calm.split("\n");
  const isLong = calm.length > LONG || lines.length > MOST_LINES + 2;
  if (whole || !isLong) return html`<p class="post-text" dir="auto">${words(calm)}</p>`;
  const start = shortened(lines.slice(0, MOST_LINES).join("\n"), CUT).replace(/\s*(?:\.\.\.)?$/, "…");
  return html`
    <p class="post-text" dir="auto">${words(start)} <button class="text-button" data-whole>${e("e13021")}</button></p>
  `;
}

function article(post: pShare, href: string, { e }: CardHost): Template {
  const cover = text(post.settings.image);
  const picture = pictureAddress(cover.startsWith("http") ? cover : (post.images[0] ?? ""));
  const words = wordsOf(post.message).replaceAll("\n", " ");
  return html`
    <a class="article-card" href="${href}">
      ${picture ? html`<img src="${picture}" alt="" loading="lazy" decoding="async" />` : nothing}
      <h2 dir="auto">${post.caption || shortened(words, 80)}</h2>
      <p class="post-text clamp" dir="auto">${shortened(words, CUT)}</p>
      <span class="note">${e("readarticle")}</span>
    </a>
  `;
}

/** Another's post inside this one. */
function repost(txid: string, host: CardHost): Template {
  const { app, e } = host;
  const post = app.zsdk.share.get(txid);
  if (!post && host.gone(txid)) return html`<div class="inset note">${e("postNotFound")}</div>`;
  if (!post) return html`<div class="inset"><span class="skeleton"></span><span class="skeleton"></span></div>`;
  const closedBy = barrier(post, {}, host);
  if (closedBy) return html`<div class="inset">${closedBy}</div>`;
  const form = app.zsdk.userInfo.getShortForm(post.address);
  const picture = pictureAddress(post.images[0] ?? "");
  return html`
    <div class="inset">
      ${person(form, app.reltime(post.time))}
      <a href="${postHref(post)}" class="stack" style="--gap: var(--space-2)">
        ${post.caption ? html`<strong dir="auto">${post.caption}</strong>` : nothing}
        <span class="post-text clamp" style="--lines: 6" dir="auto">${shortened(wordsOf(post.message), CUT)}</span>
        ${
          picture
            ? html`<span class="pictures"
                ><span class="picture"><img src="${picture}" alt="" loading="lazy" /></span
              ></span>`
            : nothing
        }
      </a>
    </div>
  `;
}

function figures(post: pShare, { e, controls, app, place }: CardHost): Template {
  const { score, scnt, myVal, comments, address } = post;
  const average = scnt > 0 ? score / scnt : 0;
  const canRate = controls.rate !== undefined && !myVal && address !== app.zsdk.userInfo.getmy()?.address;
  const says = myVal ? e("ownRating", myVal) : scnt > 0 ? e("averageRating", average.toFixed(1)) : e("notRated");
  const star = (value: number) => html`
    <button
      class="star"
      aria-label="${e("starsCount", value)}"
      @click=${({ currentTarget }: Event) => void controls.rate?.(post, value, place(currentTarget))}
    ></button>
  `;
  return html`
    <footer class="post-actions">
      <div
        class="stars"
        role="${canRate ? "group" : "img"}"
        aria-label="${says}"
        style="--rating: ${myVal ?? average.toFixed(2)}"
      >
        ${canRate ? [1, 2, 3, 4, 5].map(star) : nothing}
      </div>
      ${
        scnt > 0
          ? html`<span class="count-button"
              ><strong>${average.toFixed(1)}</strong> <span class="wide-post">${e("ratingsCount", scnt)}</span></span
            >`
          : nothing
      }
      <a class="count-button push" href="${postHref(post)}" aria-label="${e("commentsCount", comments)}"
        >${icon("chat-circle")}${compressedNumber(comments, 1) || ""}</a
      >
      ${
        controls.donate
          ? html`<button class="icon-button" aria-label="${e("donate")}" @click=${() => controls.donate?.(post)}>
              ${icon("hand-coins")}
            </button>`
          : nothing
      }
      ${
        controls.share
          ? html`<button
              class="icon-button"
              aria-label="${e("share")}"
              @click=${({ currentTarget }: Event) => controls.share?.(post, place(currentTarget))}
            >
              ${icon("share-fat")}
            </button>`
          : nothing
      }
    </footer>
  `;
}

/** In the place of a post that isn't for everybody, with the way to it. */
function closed(post: pShare, reason: HiddenReason, { e, controls }: CardHost): Template {
  const kind = post.itisarticle() ? "article" : post.itisvideo() ? "video" : "post";
  if (reason === "reg") {
    const signIn = html`<a class="button button-strong" href="authorization">${e("signin")}</a>`;
    return gate("user", e(`sharevisibilitylabel_reg_${kind}`), signIn);
  }
  if (reason === "sub") {
    const press = ({ currentTarget }: Event) => controls.follow?.(post.address, currentTarget as Element);
    const follow = controls.follow
      ? html`<button class="button button-strong" @click=${press}>${e("sub")}</button>`
      : html`<a class="button" href="${authorHref(post)}">${e("rprofile")}</a>`;
    return gate("users", e(`sharevisibilitylabel_sub_${kind}`), follow);
  }
  if (reason === "paid_error") return gate("lock-simple", e("sharevisibilitylabel_paid_error"));
  return gate("lock-simple", e(`sharevisibilitylabel_paid_${kind}`));
}

function gate(sign: Parameters<typeof icon>[0], words: Content, way: Content = nothing): Template {
  return html`<div class="gate">${icon(sign)}<span>${words}</span>${way}</div>`;
}
