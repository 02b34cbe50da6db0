/** A post on its own screen: whole, with its conversation below it, and on wide pages its author beside it. */
import type { ArticleHost } from "../../cards/article";
import { articleCover } from "../../cards/article-cover";
import type { ArticleCode } from "../../cards/late-article";
import type { PostHost } from "../../cards/post-host";
import { nameOf, person } from "../../cards/person";
import { barrier, gate } from "../../cards/post-barrier";
import { inset, languageIn, postBody, tags, title, wordsIn } from "../../cards/post-body";
import { menuButton, since } from "../../cards/post-card";
import { figures } from "../../cards/post-figures";
import { postVideo } from "../../cards/post-link";
import { relationButtons } from "../../cards/relation";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import { chosenArrangement } from "../../payloads/arrangement";
import { isRecorded } from "../../payloads/post-kinds";
import { pShare } from "../../payloads/shown-post";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { authorBeside } from "./author-beside";

export interface View {
  readonly txid: string;
  readonly post: pShare | undefined;
  /** Why there is no post. */
  readonly lack: "loading" | "failed" | "unknown" | undefined;
  readonly host: PostHost;
  /** What draws articles. */
  readonly article: ArticleCode | "loading" | "failed";
  readonly stands: OpeningOf["stands"];
  /** Inside the post that reposts it. */
  readonly isInset: boolean;
  /** Only its video, in the small window. */
  readonly isFilm: boolean;
  /** Not published yet. */
  readonly isPreview: boolean;
  readonly isLocked: boolean;
  /** Posts whose conversations are shown: its own, and that of a post which it only passes on. */
  readonly threads: { readonly own: boolean; readonly original: boolean };
  /** The texts for following people are here. */
  readonly canFollow: boolean;
  /** Other posts of the author. */
  readonly others: readonly pShare[];
  /** How many watch, while it is live. */
  readonly viewers: number | undefined;
  /** Videos that go with its own. They move with their element when the layout changes. */
  readonly otherFilms: HTMLElement;
}

export interface Data {
  readonly view: View;
}

/** Stands where the words will be. */
const LINES = html`<span class="skeleton"></span><span class="skeleton"></span
  ><span class="skeleton" style="width: 72%"></span>`;

export function index({ view, e, app }: TemplateData<Data, "post">): Template {
  const { post, txid, stands, isInset, threads, host } = view;
  if (isInset)
    return html`<div class="post-screen">${inset(txid, host, { below: threads.own ? thread(txid) : nothing })}</div>`;
  if (view.isFilm) return html`<div class="post-film">${post ? postVideo(post, host, "own") : nothing}</div>`;
  const main = html`
    ${post ? whole(post, view) : html`<div class="card post post-whole">${instead(view, e)}</div>`}
    ${
      post && isRecorded(post)
        ? html`<div data-saving></div>
            <div data-chat></div>`
        : nothing
    }
    ${threads.own ? html`<section class="card post-thread">${thread(txid)}</section>` : nothing}
  `;
  const isSeen = post?.itisvideo() && !view.isPreview && !view.isLocked && !barrier(post, host);
  const others = isSeen ? view.otherFilms : nothing;
  if (stands !== "page") return html`<div class="post-screen">${main}${stands === "window" ? others : nothing}</div>`;
  const links = { e, modes: modesFor(app), counts: app.sdk.newmaterials.storage };
  const isWide = post !== undefined && hasFilmAbove(post, view);
  return html`
    <div class="columns post-page">
      ${isWide ? nothing : html`<div class="column-left">${sideLinks(links)}</div>`}
      <div class="column-main ${isWide ? "column-film" : ""}">${main}${app.mobileview ? others : nothing}</div>
      ${post && !view.isLocked ? html`<aside class="column-right">${authorBeside(post, view)}${app.mobileview ? nothing : others}</aside>` : nothing}
    </div>
  `;
}

/**
 * Whether the video stands above everything else: whoever opens its post comes for it. If the author has chosen an
 * order of the parts, that holds.
 */
function hasFilmAbove(post: pShare, { host, isLocked, isPreview }: View): boolean {
  return post.itisvideo() && !isPreview && !isLocked && !chosenArrangement(post.settings.a) && !barrier(post, host);
}

/** The place for a conversation, which a screen of its own draws. */
const thread = (txid: string) => html`<div data-thread="${txid}"></div>`;

function whole(post: pShare, view: View): Template {
  const { host, stands, isPreview, isLocked } = view;
  const { e, app } = host;
  const form = app.zsdk.userInfo.getShortForm(post.address);
  const name = e("postBy", nameOf(form));
  const isPage = stands === "page";
  const blocked = isLocked ? gate("prohibit", e("lockedaccounta")) : undefined;
  const closed = blocked ?? barrier(post, host);
  // Every page has a heading, also for those who can't see it
  const heading =
    isPage && (closed || !wordsIn(post, host).caption) ? html`<h1 class="visually-hidden">${name}</h1>` : nothing;
  const follow = view.canFollow && !isPreview ? relationButtons(form, { e, people: app.platform.api }) : nothing;
  const about = html`${follow}${isPreview ? nothing : menuButton(post, host)}`;
  return html`
    <article
      class="card post post-whole share_common"
      id="${isPage ? post.txid : nothing}"
      data-post="${post.txid}"
      aria-label="${name}"
    >
      ${hasFilmAbove(post, view) ? postVideo(post, host, "own") : nothing}${viewers(view)}${post.itisarticle() && !closed ? articleCover(post.images) : nothing}${heading}${isLocked ? nothing : person(form, host, since(post, host), about)}
      ${closed ?? html`${bodyOf(post, view)}${isPreview ? nothing : figures(post, host)}`}
    </article>
  `;
}

function viewers({ viewers: count, canFollow, host }: View): Content {
  if (count === undefined || !canFollow) return nothing;
  return html`<p class="note">${host.e("labelled", { label: host.e("viewers"), value: count })}</p>`;
}

function bodyOf(post: pShare, view: View): Content {
  const { host, threads, article } = view;
  if (!post.itisarticle())
    return postBody(post, host, "own", {
      below: threads.original ? thread(post.repost) : nothing,
      filmAbove: hasFilmAbove(post, view),
    });
  const { caption } = wordsIn(post, host);
  const translated = host.app.sdk.translate.share.get(post.txid)?.["m"];
  const message = typeof translated === "string" && translated ? translated : post.message;
  const body = () => {
    if (article === "loading") return LINES;
    if (article === "failed") return instead({ lack: "failed", stands: "window" }, host.e);
    return html`<div lang="${languageIn(post, host)}">${article.articleBody(message, articleHost(host))}</div>`;
  };
  return html`
    ${caption ? title(caption, post, host, "own") : nothing}${host.translation(post)}${body()}${tags(post, caption)}
  `;
}

function articleHost(host: PostHost): ArticleHost {
  const { app, e, words } = host;
  const { nav } = app;
  return {
    e,
    words,
    film: (url) => postVideo(pShare.from({ url, txid: url }), host, "own"),
    inApp: (link) => nav.thisSiteLink(link),
    openPicture: (pressed, all) => {
      const essenseData = { images: all.map((src) => ({ src })), idName: "src", initialValue: pressed } as const;
      void nav.api.load({ id: "imagegallery", inWnd: true, history: true, essenseData }).catch(() => {});
    },
  };
}

function instead({ lack, stands }: Pick<View, "lack" | "stands">, e: Translate): Template {
  const said = (words: string) => (stands === "page" ? html`<h1>${words}</h1>` : html`<p>${words}</p>`);
  if (lack === "loading")
    return html`
      <div class="person" aria-hidden="true">
        <span class="avatar skeleton"></span>
        <div class="stack" style="--gap: var(--space-2); flex: 1">
          <span class="skeleton" style="width: 40%"></span><span class="skeleton" style="width: 24%"></span>
        </div>
      </div>
      ${LINES}
    `;
  if (lack === "failed")
    return html`
      <div class="empty" role="alert">
        ${icon("plugs")}${said(e("postNotLoaded"))}
        <button class="button button-strong" data-again>${e("tryagain")}</button>
      </div>
    `;
  return html`
    <div class="empty">
      ${icon("compass")}${said(e("postNotFound"))}
      ${stands === "page" ? html`<a class="button" href="index">${e("e13136")}</a>` : nothing}
    </div>
  `;
}
