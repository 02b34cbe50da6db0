/**
 * How ratings and reviews look: a taste of them before an app is installed, all of them, and the form for one's own.
 */
import { authorHref, face } from "../../cards/person";
import type { Translate } from "../../localization/texts";
import { tenths } from "../../page/tenths";
import type { ShortForm } from "../../records/profiles";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { RatingStats } from "./reviews-figures";
import "../../ui/kit/comments.css";
import "../../ui/kit/progress.css";
import "../../ui/kit/ratings.css";
import "../../ui/kit/strip.css";
import "./reviews.css";

export interface Review {
  readonly id: string;
  readonly person: ShortForm;
  readonly words: string;
  readonly date: string;
  readonly stars: number | undefined;
  readonly isMine: boolean;
  /** Not in a block yet. */
  readonly isWaiting: boolean;
  readonly translation: "loading" | "done" | undefined;
}

/** The person's own rating while it is being sent. */
export interface Sending {
  readonly stars: number;
  readonly words: string;
}

export interface View {
  readonly e: Translate;
  readonly me: ShortForm;
  readonly stats: RatingStats;
  /** The person's stars. */
  readonly own: number | undefined;
  readonly canRate: boolean;
  /** A review has been begun, and isn't sent. */
  readonly hasWords: boolean;
  readonly canTranslate: boolean;
  readonly sending: Sending | undefined;
  readonly reviews: readonly Review[];
  readonly on: Readonly<Record<"all" | "rate" | "cancel", () => void>> &
    Readonly<Record<"translate" | "remove", (id: string) => void>>;
}

const TASTE = { reviews: 2, letters: 100 };

export function preview(view: View): Template {
  const { e, on, reviews: all, stats } = view;
  const { averageRating, totalRatings } = stats;
  const tastes = all
    .filter(({ isWaiting }) => !isWaiting)
    .slice(0, TASTE.reviews)
    .map((review) => ({ ...review, words: `${review.words.slice(0, TASTE.letters)}...` }));
  return html`
    <section class="stack">
      <h2 class="section-title title-tools">
        ${e("ratingsAndReviews")}<button class="button button-small" @click=${on.all}>${e("allReviews")}</button>
      </h2>
      ${
        totalRatings === 0
          ? html`<p class="rating-line">${stars(e, 0)}<strong>${e("noRatingsYet")}</strong></p>
              <p class="note">${e("beFirstToRate")}</p>`
          : html`<p class="rating-line">
                <strong>${tenths(averageRating)}</strong> ${e("outOf5")} ${stars(e, Math.round(averageRating))}
                <span class="note">${e("ratingsCount", totalRatings)}</span>
              </p>
              ${tastes.map((review) => entry(view, review))}`
      }
    </section>
  `;
}

export function reviews(view: View): Template {
  const { e, reviews: all, sending } = view;
  return html`
    ${summary(view)} ${ownRating(view)}
    <h2 class="section-title">${e("ratingsAndReviews")}</h2>
    ${sending ? waiting(view, sending) : nothing} ${all.map((review) => entry(view, review, actions(view, review)))}
    ${all.length === 0 && !sending ? html`<p class="note">${e("noReviewsYet")}</p>` : nothing}
  `;
}

function summary({ e, stats }: View): Template {
  const { averageRating, distribution, totalRatings } = stats;
  const said = distribution
    .map(({ stars: value, percentage }) => e("labelled", { label: e("starsCount", value), value: `${percentage}%` }))
    .join(", ");
  return html`
    <div class="rating-sum">
      <p class="rating-average">
        <strong>${tenths(averageRating)}</strong>${stars(e, Math.round(averageRating))}
        <span class="note">${e("outOf5")}</span>
      </p>
      <div class="rating-bars" role="img" aria-label="${said}">
        ${distribution.map(
          ({ stars: value, percentage }) => html`
            <span>${value}</span><span class="progress" style="--done: ${percentage / 100}"></span
            ><span>${percentage}%</span>
          `,
        )}
      </div>
      <p class="note">${e("ratingsCount", totalRatings)}</p>
    </div>
  `;
}

function ownRating({ e, canRate, hasWords, on, own }: View): Content {
  if (!canRate) return nothing;
  if (own === undefined) return html`<button class="button button-strong" @click=${on.rate}>${e("rateApp")}</button>`;
  return html`
    <section class="card rated">
      <strong>${e("yourRating")}</strong>
      <p class="rating-line">${stars(e, own)}${own} ${e("outOf5")}</p>
      <p class="note">${e("youAlreadyRated")}</p>
      ${hasWords ? html`<button class="button" @click=${on.rate}>${e("writeComment")}</button>` : nothing}
    </section>
  `;
}

function waiting({ e, me, on }: View, { stars: value, words }: Sending): Template {
  const wait = html`<span class="note comment-wait"
    ><span class="spinner" style="--spinner: 0.875rem"></span>${e("e13017")}</span
  >`;
  const cancel = html`<div class="comment-actions">
    <button class="count-button" @click=${on.cancel}>${e("cancel")}</button>
  </div>`;
  return framed(e, me, wait, words, value, cancel);
}

function entry({ e }: View, review: Review, below: Content = nothing): Template {
  const { date, isWaiting, person, stars: value, translation, words } = review;
  const when = isWaiting
    ? html`<span class="note comment-wait">${icon("clock", "small")}${e("e13017")}</span>`
    : html`<span class="note">${date}</span>`;
  return framed(e, person, when, words, value, below, translation === "loading");
}

function framed(
  e: Translate,
  person: ShortForm,
  when: Template,
  words: string,
  value: number | undefined,
  below: Content,
  isTranslating = false,
): Template {
  const href = authorHref(person);
  return html`
    <article class="comment">
      <a class="avatar" href="${href}" tabindex="-1" aria-hidden="true">${face(person)}</a>
      <p class="comment-head">
        <a class="person-name" href="${href}"><span>${person.name || e("reviewAnonymous")}</span></a
        >${when}
      </p>
      <div class="review">
        ${value === undefined ? nothing : stars(e, value)}
        ${words ? html`<p class="review-words ${isTranslating ? "translating" : ""}" dir="auto">${words}</p>` : nothing}
      </div>
      ${below}
    </article>
  `;
}

function actions({ e, canTranslate, on }: View, { id, isMine, isWaiting, translation, words }: Review): Content {
  const hasTranslation = canTranslate && words !== "" && translation !== "done";
  if (isWaiting || !(hasTranslation || isMine)) return nothing;
  return html`
    <div class="comment-actions">
      ${
        hasTranslation
          ? html`<button class="count-button" aria-busy="${translation === "loading"}" @click=${() => on.translate(id)}>
              ${icon("translate", "small")}${e("translatePost")}
            </button>`
          : nothing
      }
      ${
        isMine
          ? html`<button class="count-button" @click=${() => on.remove(id)}>
              ${icon("trash", "small")}${e("delete")}
            </button>`
          : nothing
      }
    </div>
  `;
}

function stars(e: Translate, value: number): Template {
  return html`<span
    class="stars stars-small"
    role="img"
    aria-label="${e("starsCount", value)}"
    style="--rating: ${value}"
  ></span>`;
}

interface RatingForm {
  readonly e: Translate;
  readonly icon: string;
  readonly stars: number;
  /** The stars are out already; only the words aren't. */
  readonly isGiven: boolean;
  readonly field: Template;
  readonly problem: string | undefined;
  readonly isBusy: boolean;
  readonly on: { choose(stars: number): void; cancel(): void; send(event: Event): void };
}

export function rating({ e, icon: sign, stars: value, isGiven, field, problem, isBusy, on }: RatingForm): Template {
  const says = value > 0 ? `${e("yourRating")}: ${value} ${e("outOf5")}` : e("clickStarToRate");
  return html`
    <form class="stack rate" @submit=${on.send}>
      <div class="rate-stars">
        <img class="app-icon" src="${sign}" alt="" />
        <div class="stars" role="group" aria-label="${says}" style="--rating: ${value}; --pitch: min(3rem, 15vw)">
          ${[1, 2, 3, 4, 5].map(
            (star) =>
              html`<button
                type="button"
                class="star"
                aria-label="${e("starsCount", star)}"
                aria-pressed="${value === star}"
                ?disabled=${isGiven}
                @click=${() => on.choose(star)}
              ></button>`,
          )}
        </div>
        <p aria-live="polite">${says}</p>
      </div>
      ${problem ? html`<p class="notice" role="status">${icon("info")}<span>${problem}</span></p>` : nothing} ${field}
      <p class="row rate-buttons">
        <button type="button" class="button" @click=${on.cancel}>${e("cancel")}</button>
        <button class="button button-strong" deliberate ?disabled=${value === 0} aria-busy="${isBusy}">
          ${e(isGiven ? "submitReview" : "submitRating")}
        </button>
      </p>
    </form>
  `;
}
