/** How the cabinet looks: all films in figures, those that wait for their post, and those that have one. */
import { formatBytes } from "../../base/table-text";
import type { Ratings } from "../../cards/film-ratings";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { Quota } from "../../video/peertubeHandler.service";
import { SORTS, type Sort } from "./posted";
import type { Progress } from "./posted-list";

/** "failed": nobody could say; another try may bring it. */
export type Asked<Answer> = Answer | "loading" | "failed";
export type Day = Pick<Quota, "videoQuotaDaily"> & { readonly videoQuotaRemainingDaily: number };

export interface Data {
  readonly stands: OpeningOf["stands"];
  readonly isRefused: boolean;
  readonly views: Asked<number>;
  readonly ratings: Asked<Ratings>;
  readonly quota: Asked<Day>;
  readonly unposted: {
    readonly count: number;
    readonly isLoading: boolean;
    /** Pixels that the list took when somebody saw it last. */
    readonly room: number;
    readonly hasMore: boolean;
    /** What is missing of the list. */
    readonly problems: readonly LabelKey[];
  };
  readonly posted: {
    readonly count: number;
    readonly progress: Progress;
    readonly words: string;
    readonly sort: Sort;
  };
  /** Servers that didn't answer. */
  readonly silent: readonly string[];
  readonly on: {
    upload(event: Event): void;
    stream(event: Event): void;
    search(words: string): void;
    order(sort: Sort): void;
    /** Shows all films that wait for their post, not only the first few. */
    all(): void;
    more(): void;
    /** Asks all again that didn't answer. */
    again(): void;
  };
}

type View = TemplateData<Data, "videoCabinet">;

export function index(view: View): Template {
  const { e, isRefused, on, stands } = view;
  const title = e("videoCabinet");
  return html`
    <div class="stack cabinet">
      <div class="desk-head">
        ${stands === "window" ? nothing : stands === "page" ? html`<h1 class="page-title">${title}</h1>` : html`<h2 class="page-title">${title}</h2>`}
        ${
          isRefused
            ? nothing
            : html`
                <button class="button push" @click=${on.stream}>${icon("broadcast")}${e("goLive")}</button>
                <button class="button button-strong" @click=${on.upload}>
                  ${icon("upload-simple")}${e("cabinet_upload")}
                </button>
              `
        }
      </div>
      ${figures(view)}
      ${
        isRefused
          ? html`<section class="card cabinet-refusal">
              <div data-refusal></div>
              <button class="button" @click=${on.again}>${icon("arrow-clockwise")}${e("tryagain")}</button>
            </section>`
          : nothing
      }
      ${unposted(view)} ${posted(view)}
    </div>
  `;
}

function figures(view: View): Template {
  const { app, e, isRefused, on, quota, ratings, silent, views } = view;
  const { tag } = app.localization;
  const ofRatings = (show: (all: Ratings) => Content) => shown(ratings, show, e("ErrorLoadingRates"));
  const count = (number: number) => number.toLocaleString(tag);
  // Servers refuse whoever has never uploaded anything: that is no failure
  const viewed = isRefused && views === "failed" ? html`<strong>–</strong>` : shown(views, count, "–");
  const stars = ({ average, count: all }: Ratings) => {
    const words = average.toLocaleString(tag, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
    return all === 0 ? "–" : html`${words} <small>(${count(all)})</small>`;
  };
  return html`
    <section class="card figures" aria-label="${e("videoCabinet")}">
      ${stat("bonusProgramViews", viewed, e)} ${stat("bonusProgramRatings", ofRatings(stars), e)}
      ${stat(
        "UniqueUsers",
        ofRatings(({ people }) => count(people)),
        e,
      )}
      ${
        isRefused
          ? nothing
          : stat(
              "uploadQuota",
              shown(quota, (day) => left(day, view), e("cabinet_quotaMissing")),
              e,
            )
      }
      ${
        !isRefused && silent.length === 0 && [views, ratings, quota].includes("failed")
          ? html`<button class="button button-small figures-again" @click=${on.again}>${e("tryagain")}</button>`
          : nothing
      }
    </section>
  `;
}

function stat(label: LabelKey, content: Content, e: View["e"]): Template {
  return html`<div class="stat"><span class="note">${e(label)}</span>${content}</div>`;
}

/** Holds the place of a figure until it comes. */
function shown<Answer>(asked: Asked<Answer>, show: (answer: Answer) => Content, missing: string): Template {
  if (asked === "loading") return html`<strong><span class="skeleton">${"\u00a0".repeat(7)}</span></strong>`;
  if (asked === "failed") return html`<span class="stat-missing">${icon("warning-circle")}${missing}</span>`;
  return html`<strong>${show(asked)}</strong>`;
}

function left({ videoQuotaDaily: most, videoQuotaRemainingDaily: rest }: Day, { app, e }: View): Content {
  if (most < 0) return e("cabinet_noLimit");
  const words = e("cabinet_left", formatBytes(Math.max(rest, 0), 1, app.localization.tag));
  const done = Math.min(Math.max(rest / most, 0), 1);
  return html`${words}
    <span
      class="progress"
      role="progressbar"
      aria-label="${words}"
      aria-valuenow="${Math.round(done * 100)}"
      style="--done: ${done}"
    ></span>`;
}

function problem(words: string, { e, on }: View): Template {
  return html`<div class="notice" role="alert">
    ${icon("plugs")}
    <p>${words}</p>
    <button class="button button-small" @click=${on.again}>${e("tryagain")}</button>
  </div>`;
}

function spinner(e: View["e"]): Template {
  return html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`;
}

function unposted(view: View): Template {
  const { e, isRefused, on, unposted: films } = view;
  const { count, hasMore, isLoading, problems, room } = films;
  // While the list is loading it takes as much room as last time, so that the films below don't move
  const style = `--gap: var(--space-1); min-height: ${isLoading ? room : 0}px`;
  return html`
    <section class="card stack" style="${style}" ?hidden=${isRefused && count === 0} data-waiting>
      <h2 class="section-title">
        ${e("unPostedVideos")}${count > 0 ? html`<span class="note">${count}</span>` : nothing}
      </h2>
      <div class="films" data-unposted role="list" aria-label="${e("unPostedVideos")}" ?hidden=${count === 0}></div>
      ${hasMore ? html`<button class="button films-all" @click=${on.all}>${e("showAllButton")}</button>` : nothing}
      ${isLoading && count === 0 ? spinner(e) : nothing}
      ${!isLoading && count === 0 && problems.length === 0 ? html`<p class="note">${e("noUnposted")}</p>` : nothing}
      ${isLoading ? nothing : problems.map((one) => problem(e(one), view))}
    </section>
  `;
}

function posted(view: View): Template {
  const { app, e, on, posted: films, silent } = view;
  const { count, progress, sort, words } = films;
  const search = ({ currentTarget }: Event) => on.search((currentTarget as HTMLInputElement).value.trim());
  const servers = new Intl.ListFormat(app.localization.tag).format(silent);
  return html`
    <section class="card stack" style="--gap: var(--space-3)">
      <h2 class="section-title">
        ${e("postedVideos")}${progress === "whole" && count > 0 ? html`<span class="note">${count}</span>` : nothing}
      </h2>
      <div class="film-tools" ?hidden=${count === 0 && words === "" && progress !== "loading"}>
        <label class="input input-quiet">
          ${icon("magnifying-glass")}
          <input
            type="search"
            enterkeyhint="search"
            dir="auto"
            placeholder="${e("cabinet_search")}"
            aria-label="${e("cabinet_search")}"
            @change=${search}
            @search=${search}
          />
        </label>
        <select
          class="input"
          aria-label="${e("sortBy")}"
          @change=${({ currentTarget }: Event) => on.order((currentTarget as HTMLSelectElement).value as Sort)}
        >
          ${SORTS.map((one) => html`<option value="${one}" ?selected=${one === sort}>${e(`cabinet_${one.replace(" ", "_")}` as "cabinet_id_desc")}</option>`)}
        </select>
      </div>
      <p class="visually-hidden" role="status">
        ${words && progress !== "loading" ? e("labelled", { label: e("postedVideos"), value: String(count) }) : nothing}
      </p>
      <div class="films" data-posted role="list" aria-label="${e("postedVideos")}" ?hidden=${count === 0}></div>
      <div class="films-end">
        ${progress === "loading" ? spinner(e) : nothing}
        ${progress === "failed" ? problem(e("cabinet_postedMissing"), view) : nothing}
        ${
          progress === "more"
            ? html`<button class="button" @click=${on.more}>${e("boosts_loadmore")}</button>`
            : nothing
        }
        ${
          progress === "whole" && count === 0
            ? html`<p class="note">${e(words ? "cabinet_notFound" : "noPosted")}</p>`
            : nothing
        }
      </div>
      ${silent.length > 0 ? problem(e("cabinet_serversSilent", servers), view) : nothing}
    </section>
  `;
}
