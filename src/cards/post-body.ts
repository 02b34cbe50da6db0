/** What a post says: words, link or video, pictures, what it reposts, and its tags. The same in feeds, on its own screen and inside another post. */
import { languageTag } from "../base/languages";
import { shortened } from "../base/text";
import { wordsOf } from "../payloads/article-text";
import { chosenArrangement, type PostPart } from "../payloads/arrangement";
import { text, texts } from "../payloads/reading";
import type { pShare } from "../payloads/shown-post";
import { html, joined, nothing, type Content, type Template } from "../ui/html";
import { pictureAddress } from "../ui/pictures";
import { barrier, gate } from "./post-barrier";
import type { CardHost } from "./host";
import { loadArticleCode } from "./late-article";
import { person } from "./person";
import { postLink } from "./post-link";
import { postPictures } from "./post-pictures";

/** `own`: it has a screen for itself, and nobody has to be led to it. */
export type PostForm = "card" | "own" | "inset";

/** Longer texts are cut, with a way to the rest. */
const LONGEST = 750;
const MOST_LINES = 15;
/** Far more than anybody may choose. A post has room for thousands, and each is looked for in its title. */
const MOST_TAGS = 100;
/** Where the author has chosen no order. */
const USUAL = ["cm", "r", "i", "u", "p"] as const;
/** Letters of an article's words that are shown, and of those that stand in for a missing title. */
const SOME = 480;
const FEW = 80;
/** Posts inside each other that are shown; what lies deeper is a press away. */
export const DEEPEST = 2;

interface BodyOptions {
  readonly depth?: number;
  readonly below?: Content;
  readonly filmAbove?: boolean;
}

export function postHref({ txid }: Pick<pShare, "txid">): string {
  return `post?s=${encodeURIComponent(txid)}`;
}

/** The post's words in the language in which the person reads them. */
export function wordsIn(post: pShare, { app }: CardHost): { readonly caption: string; readonly message: string } {
  const translated = app.sdk.translate.share.get(post.txid);
  return {
    caption: text(translated?.["c"]) || post.caption,
    message: wordsOf(text(translated?.["m"]) || post.message),
  };
}

/** The language of those words. Screen readers have to know it. */
export function languageIn(post: pShare, { app }: CardHost): string {
  return languageTag(app.sdk.translate.share.lang(post.txid) ?? post.language);
}

/** `below`: stands below what it reposts, inside the same frame. `filmAbove`: its video stands elsewhere already. */
export function postBody(
  post: pShare,
  host: CardHost,
  form: PostForm,
  { depth = 0, below = nothing, filmAbove = false }: BodyOptions = {},
): Content {
  if (post.itisarticle() && form !== "own") return articleCard(post, host);
  const { caption, message } = wordsIn(post, host);
  const parts: Readonly<Record<PostPart, Content>> = {
    cm: html`
      ${caption ? title(caption, post, host, form) : nothing}${shownWords(message, post, host, form)}${host.translation(post)}
    `,
    p: pollBlock(post.poll),
    u: post.url && !filmAbove ? postLink(post, host, form) : nothing,
    i: post.images.length === 0 ? nothing : postPictures(post, host),
    r: post.repost ? inset(post.repost, host, { depth: depth + 1, below }) : nothing,
  };
  const [first, second, third, fourth, fifth] = (chosenArrangement(post.settings.a) ?? USUAL).map(
    (part) => parts[part],
  );
  return html`${first}${second}${third}${fourth}${fifth}${tags(post, caption)}`;
}

export function title(caption: string, post: pShare, host: CardHost, form: PostForm): Template {
  const { own, words } = host;
  const lang = languageIn(post, host);
  if (form === "own")
    return own?.isPage
      ? html`<h1 class="post-title" dir="auto" lang="${lang}">${words(caption, true)}</h1>`
      : html`<h2 class="post-title" dir="auto" lang="${lang}">${words(caption, true)}</h2>`;
  const link = html`<a class="reach" href="${postHref(post)}">${caption}</a>`;
  return form === "inset"
    ? html`<strong class="post-title" dir="auto" lang="${lang}">${link}</strong>`
    : html`<h2 class="post-title" dir="auto" lang="${lang}">${link}</h2>`;
}

function shownWords(message: string, post: pShare, host: CardHost, form: PostForm): Content {
  const { e, words, whole } = host;
  const { txid } = post;
  const calm = message.trim().replace(/\n\s*\n\s*\n+/g, "\n\n");
  if (calm === "") return nothing;
  const lang = languageIn(post, host);
  const lines = calm.split("\n");
  const isLong = calm.length > LONGEST || lines.length > MOST_LINES;
  if (form === "own" || !isLong || whole(txid))
    return html`<p class="post-text" dir="auto" lang="${lang}">${words(calm)}</p>`;
  const start = shortened(lines.slice(0, MOST_LINES).join("\n"), LONGEST).replace(/\s*(?:\.\.\.)?$/, "…");
  return html`
    <p class="post-text" dir="auto" lang="${lang}">
      ${words(start)} <button class="text-button" data-whole="${txid}">${e("e13021")}</button>
    </p>
  `;
}

/** A question and its answers, for whoever writes one and whoever reads it. */
export function pollBlock(poll: pShare["poll"]): Content {
  const [question, answers] = [text(poll["title"]), texts(poll["list"])];
  if (!question && answers.length === 0) return nothing;
  return html`<div class="inset">
    <strong dir="auto">${question}</strong>${answers.map((one) => html`<p dir="auto">${one}</p>`)}
  </div>`;
}

export function tags(post: pShare, caption: string): Content {
  const others = post.tags.slice(0, MOST_TAGS).filter((tag) => !caption.includes(`#${tag}`));
  if (others.length === 0) return nothing;
  const hashtag = (tag: string) =>
    html`<a class="hashtag" href="index?sst=${encodeURIComponent(tag)}" handler>${`#${tag}`}</a>`;
  return html`<p class="post-tags">${joined(others.map(hashtag))}</p>`;
}

/** Loads the code for articles when the finger goes down. It is there when the press opens the article. */
const prepare = () => void loadArticleCode().catch(() => {});

function articleCard(post: pShare, host: CardHost): Template {
  const cover = text(post.settings.image);
  const picture = pictureAddress(cover.startsWith("http") ? cover : (post.images[0] ?? ""));
  const { caption, message } = wordsIn(post, host);
  const words = message.replaceAll("\n", " ");
  const lang = languageIn(post, host);
  return html`
    <div class="article-card" @pointerdown=${prepare}>
      ${picture ? html`<img src="${picture}" alt="" loading="lazy" decoding="async" />` : nothing}
      <h2 dir="auto" lang="${lang}">
        <a class="article-link" href="${postHref(post)}">${caption || shortened(words, FEW)}</a>
      </h2>
      <p class="post-text clamp" dir="auto" lang="${lang}">${shortened(words, SOME)}</p>
      <span class="note">${host.e("readarticle")}</span>
    </div>
  `;
}

/** Another's post inside this one. */
export function inset(
  txid: string,
  host: CardHost,
  { depth = 1, below = nothing }: { readonly depth?: number; readonly below?: Content } = {},
): Template {
  const { app, e } = host;
  const post = app.zsdk.share.get(txid);
  if (!post && host.gone(txid)) return html`<div class="inset note">${e("postNotFound")}</div>`;
  if (!post) return html`<div class="inset"><span class="skeleton"></span><span class="skeleton"></span></div>`;
  const form = app.zsdk.userInfo.getShortForm(post.address);
  const time = html`<a class="reach" href="${postHref(post)}">${app.reltime(post.time)}</a>`;
  if (depth > DEEPEST) return html`<div class="inset">${person(form, host, time)}</div>`;
  if (app.sdk.user.reputationBlockedNotMe(post.address))
    return html`<div class="inset">${gate("prohibit", e("lockedaccounta"))}</div>`;
  return html`
    <div class="inset" data-post="${txid}">
      ${barrier(post, host) ?? html`${person(form, host, time)}${postBody(post, host, "inset", { depth })}`}${below}
    </div>
  `;
}
