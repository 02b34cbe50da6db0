/** One film in the cabinet: its picture, its words, how it does, and what can be done with it. */
import { lengthOf } from "../../cards/post-link";
import type { Translate } from "../../localization/texts";
import type { IconName } from "../../ui/icon-names";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import { showInstead } from "../../ui/pictures";

export interface FilmRow {
  readonly name: string;
  readonly picture: string | undefined;
  /** Seconds. */
  readonly duration: number | undefined;
  /** Something happens with it. */
  readonly isBusy?: boolean;
  readonly label?: { readonly sign: IconName; readonly words: string; readonly isBad?: boolean } | undefined;
  readonly note?: string | undefined;
  readonly words: string;
  /** Long words are cut until somebody wants to read them all. */
  readonly reading: "short" | "cut" | "whole";
  readonly figures?: {
    /** Nothing while nobody can say. */
    readonly views: number | undefined;
    readonly stars: number;
    readonly ratings: number;
    readonly comments: number;
  };
  /** Beside the words. */
  readonly action?: Content;
  readonly read: () => void;
  /** Nothing where nothing can be done. */
  readonly more: ((anchor: HTMLElement) => void) | undefined;
}

/** `tag` writes numbers as the reader's language does. */
export function filmRow(film: FilmRow, e: Translate, tag: string): Template {
  const { action, duration, isBusy = false, label, more, name, note, picture, reading, read, words } = film;
  return html`
    <div class="film" role="listitem" aria-busy="${isBusy}">
      <span class="video ink">
        ${
          picture
            ? html`<img src="${picture}" alt="" loading="lazy" @error=${showInstead(noPicture)} />`
            : icon("video-camera")
        }
        ${isBusy ? html`<span class="spinner" style="--spinner: 2rem"></span>` : nothing}
        ${duration && !isBusy ? html`<span class="video-time">${lengthOf(duration)}</span>` : nothing}
      </span>
      <div class="film-text">
        <strong class="clamp" style="--lines: 2" dir="auto">${name}</strong>
        ${label ? html`<span class="label ${label.isBad ? "label-bad" : ""}">${icon(label.sign)}${label.words}</span>` : nothing}
        ${note ? html`<span class="note">${note}</span>` : nothing}
        ${words ? html`<span class="note film-words ${reading === "cut" ? "clamp" : ""}" style="--lines: 2" dir="auto">${words}</span>` : nothing}
        ${
          reading === "short"
            ? nothing
            : html`<button class="text-button" aria-expanded="${reading === "whole"}" @click=${read}>
                ${e(reading === "whole" ? "hideAllButton" : "showAllButton")}
              </button>`
        }
        ${film.figures ? figures(film.figures, e, tag) : nothing}
      </div>
      ${action ?? nothing}
      ${
        more
          ? html`<button
              class="icon-button"
              aria-label="${e("cabinet_more", name)}"
              aria-haspopup="menu"
              @click=${({ currentTarget }: Event) => more(currentTarget as HTMLElement)}
            >
              ${icon("dots-three")}
            </button>`
          : nothing
      }
    </div>
  `;
}

/** Stands in place of a picture whose server doesn't answer. */
function noPicture(): Element {
  const place = document.createElement("span");
  place.className = "film-blank";
  return place;
}

function figures(
  { comments, ratings, stars, views }: FilmRow["figures"] & object,
  e: Translate,
  tag: string,
): Template {
  const count = (number: number) => number.toLocaleString(tag);
  const average = (stars / ratings).toLocaleString(tag, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  const figure = (sign: IconName, label: "totalViews" | "totalStars" | "totalComments", words: string) => html`
    <li title="${e(label)}">${icon(sign)}<span class="visually-hidden">${e(label)}: </span>${words}</li>
  `;
  return html`
    <ul class="film-figures">
      ${figure("eye", "totalViews", views === undefined ? "–" : count(views))}
      ${figure("star", "totalStars", ratings > 0 ? `${average} (${count(ratings)})` : "–")}
      ${figure("chat-circle", "totalComments", count(comments))}
    </ul>
  `;
}
