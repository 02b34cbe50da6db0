/** The conversation around its comments: how many there are, in which order, where to write, and what went wrong. */
import type { TemplateData } from "../../frame/screen";
import type { LabelKey, Translate } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { CommentOrder } from "./ranking";

export interface View {
  /** Only the last comment is shown. */
  readonly isFolded: boolean;
  readonly canFold: boolean;
  /** All comments of the post; nothing while nobody knows. */
  readonly count: number | undefined;
  /** How many come when somebody wants all. */
  readonly others: number;
  /** One comment, with what it answers. */
  readonly isSingle: boolean;
  readonly isLoading: boolean;
  /** All comments are being loaded, while others stand. */
  readonly isBusy: boolean;
  readonly isEmpty: boolean;
  /** Nothing when there is little to put into order. */
  readonly order: CommentOrder | undefined;
  /** Came from others, and would move what is being read. */
  readonly news: number;
  readonly editor: Content;
  readonly unsent: readonly { readonly words: string; readonly goOn: () => void }[];
  /** The eye is drawn to the field. */
  readonly isCalling: boolean;
  readonly on: {
    showAll(): void;
    fold(): void;
    refresh(): void;
    order(order: CommentOrder): void;
    showNews(): void;
  };
}

export interface Data {
  readonly view: View;
}

const ORDERS: Readonly<Record<CommentOrder, LabelKey>> = {
  interesting: "comments_interesting",
  timeup: "comments_timeup",
  time: "comments_time",
};

export function signIn(e: Translate, press: () => void): Template {
  return html`<button type="button" class="button button-wide" @click=${press}>${e("signToComment")}</button>`;
}

export function index({ view, e }: TemplateData<Data, "comments">): Template {
  const { isFolded, canFold, isSingle, others, isLoading, isBusy, isEmpty, editor, unsent, isCalling, on } = view;
  // Those that fold stand under many posts, and single ones among others: as landmarks nobody could tell them apart
  const role = canFold || isSingle ? "group" : nothing;
  return html`
    <section
      class="comments ${isFolded ? "comments-folded" : "comments-whole"}"
      role=${role}
      aria-label="${e("commentsOf")}"
    >
      <div class="comments-banner"></div>
      ${isFolded ? nothing : head(view, e)}
      <div class="comments-editor ${isCalling ? "comments-calling" : ""}">${editor}</div>
      ${unsent.map(
        ({ words, goOn }) => html`
          <p class="notice">
            ${icon("pencil-simple")}<span>${words}</span>
            <button type="button" class="button button-small" @click=${goOn}>${e("rcontinue")}</button>
          </p>
        `,
      )}
      ${
        isFolded && others > 0
          ? html`<button
              type="button"
              class="button button-plain button-small comments-all"
              aria-busy="${isBusy ? "true" : nothing}"
              @click=${on.showAll}
            >
              ${e("commentsShowAll", others)}
            </button>`
          : nothing
      }
      <div class="comments-list" aria-busy="${isLoading}"></div>
      ${isEmpty && !isFolded ? html`<p class="note comments-none">${e("commentsNone")}</p>` : nothing}
    </section>
  `;
}

function head({ count, order, news, canFold, isBusy, on }: View, e: Translate): Template {
  const choice = (one: CommentOrder) => html`
    <button type="button" class="tag" aria-pressed="${one === order}" @click=${() => on.order(one)}>
      ${e(ORDERS[one])}
    </button>
  `;
  return html`
    <header class="comments-head">
      <h2 class="section-title" tabindex="-1">${count === undefined ? e("commentsOf") : e("commentsCount", count)}</h2>
      ${
        order
          ? html`<div class="row comments-order" role="group" aria-label="${e("commentsOrderLabel")}">
              ${(["interesting", "timeup", "time"] as const).map(choice)}
            </div>`
          : nothing
      }
      <span class="row comments-tools" role="status">
        ${
          news > 0
            ? html`<button type="button" class="button button-small" @click=${on.showNews}>
                ${icon("chat-circle")}${e("commentsNew", news)}
              </button>`
            : nothing
        }
        ${
          order
            ? html`<button type="button" class="icon-button" aria-label="${e("refresh")}" @click=${on.refresh}>
                ${isBusy ? html`<span class="spinner"></span>` : icon("arrow-clockwise", "small")}
              </button>`
            : nothing
        }
        ${
          canFold
            ? html`<button type="button" class="icon-button" aria-label="${e("commentsFold")}" @click=${on.fold}>
                ${icon("caret-up", "small")}
              </button>`
            : nothing
        }
      </span>
    </header>
  `;
}

/** While a level is loading. */
export function loading(isAnswer: boolean): Template {
  return html`
    <div class="comment ${isAnswer ? "comment-answer" : ""}" aria-hidden="true">
      <span class="avatar avatar-small skeleton"></span>
      <span class="stack"><span class="skeleton comments-name"></span><span class="skeleton"></span></span>
    </div>
  `;
}

export function failed(e: Translate, parent: string): Template {
  return html`
    <p class="notice notice-bad ${parent ? "comment-answer" : ""}" role="alert">
      ${icon("warning-circle")}<span>${e("commentsNotLoaded")}</span>
      <button type="button" class="button button-small" data-load="${parent}">${e("tryagain")}</button>
    </p>
  `;
}

export function more(e: Translate, parent: string, left: number): Template {
  return html`
    <div class="${parent ? "comment-answer" : ""}">
      <button type="button" class="button button-wide" data-more="${parent}">${e("comments_next")} (${left})</button>
    </div>
  `;
}
