/** The feed around its posts: what is new, what comes, and what went wrong. */
import type { TemplateData } from "../../frame/screen";
import type { Translate } from "../../localization/texts";
import { html, icon, nothing, type Template } from "../../ui/html";
import { isSearch, type FeedMode, type FeedOptions } from "./options";

export interface Data {
  readonly options: FeedOptions;
  /** Cards stand side by side. */
  readonly isGrid: boolean;
}

/** What is said below the posts. */
export type Sign = "loading" | "nothing" | "end" | "failed" | undefined;

export function index({ options, isGrid, e }: TemplateData<Data, "lenta">): Template {
  const layout = options.horizontal ? "feed-strip" : isGrid ? "feed-grid" : "";
  const wanted = options.searchValue || options.searchTags?.map((tag) => `#${tag}`).join(" ");
  return html`
    <div class="feed ${layout}">
      ${
        wanted
          ? html`<div class="feed-search">
              <h2 class="clamp" style="--lines: 1">${wanted}</h2>
              <button class="icon-button" data-cancel-search aria-label="${e("clearField")}">${icon("x")}</button>
            </div>`
          : nothing
      }
      <p class="feed-offline notice" role="status" hidden>${icon("wifi-slash")}<span>${e("e13230")}</span></p>
      <div class="feed-body">
        <div class="feed-new" hidden><button class="button button-strong" data-new></button></div>
        <div class="feed-posts" role="feed" aria-label="${e("shares")}" aria-busy="true"></div>
      </div>
      <div class="feed-foot" aria-live="polite"></div>
      <div class="feed-more"></div>
    </div>
  `;
}

export function newPosts(e: Translate, count: number, hasTopics: boolean): Template {
  return html`${icon("caret-up", "small")}${e(hasTopics ? "lloadprevwithtags" : "lloadprev")}${
    count > 0 ? html` <span class="number">(${count})</span>` : nothing
  }`;
}

interface Around {
  readonly e: Translate;
  readonly isEmpty: boolean;
  readonly isOffline: boolean;
  readonly mode: FeedMode;
  readonly options: FeedOptions;
  /** Why the feed may be empty: the person has chosen topics, or is a visitor, who follows nobody. */
  readonly narrowed: "topics" | "visitor" | undefined;
}

export function foot(sign: Sign, { e, isEmpty, isOffline, mode, options, narrowed }: Around): Template {
  // The feed may have ended with all its posts left out, for example because the reader has blocked their authors
  switch (sign === "end" && isEmpty ? "nothing" : sign) {
    case "loading":
      return isEmpty
        ? html`${[1, 2, 3].map(shapeOfPost)}`
        : // Hidden from screen readers, which would announce every page
          html`<div class="feed-end" aria-hidden="true"><span class="spinner"></span></div>`;
    case "nothing":
      if (narrowed)
        return html`
          <div class="card empty">
            ${icon("compass")}
            <p>${e(narrowed === "topics" ? "zeroTopics" : "zeroFollowed")}</p>
            ${
              narrowed === "topics"
                ? html`<button class="button" data-all-topics>${e("e13136")}</button>`
                : html`<a class="button button-strong" href="authorization">${e("signin")}</a>`
            }
          </div>
        `;
      return html`
        <div class="card empty">
          ${icon(isSearch(options) ? "magnifying-glass" : "compass")}
          <p>${e(isSearch(options) ? "zeron" : mode === "jury" ? "juryEmpty" : "zerop")}</p>
          ${options.cancelsearch ? html`<button class="button" data-cancel-search>${e("e13136")}</button>` : nothing}
        </div>
      `;
    case "end":
      // A single post, such as one that an article shows, is no list
      if (options.txids?.length === 1) return html``;
      return html`<p class="feed-end note">${icon("check-circle", "small")}${e("lend")}</p>`;
    case "failed":
      return html`
        <div class="card empty" role="alert">
          ${icon("plugs")}
          <p>
            ${e(mode === "saved" ? "filesUnreachable" : isSearch(options) && !isOffline ? "searchFailed" : "e13230")}
          </p>
          <button class="button ${isEmpty ? "button-strong" : ""}" data-again>${e("tryagain")}</button>
        </div>
      `;
    case undefined:
      return html``;
  }
}

/** The grey shape of a post that is being loaded. */
function shapeOfPost(): Template {
  return html`
    <div class="card post feed-shape" aria-hidden="true">
      <div class="person">
        <span class="avatar skeleton"></span>
        <div class="stack" style="--gap: var(--space-2); flex: 1">
          <span class="skeleton" style="width: 40%"></span><span class="skeleton" style="width: 24%"></span>
        </div>
      </div>
      <span class="skeleton"></span><span class="skeleton" style="width: 72%"></span>
    </div>
  `;
}
