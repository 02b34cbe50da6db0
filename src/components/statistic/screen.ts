/**
 * The screen `statistic`: who has commented on somebody in a span of time, what that may have earned them, and how
 * their videos were rated. The table of screens doesn't name it and nothing opens it, so no build has it. An `index.ts`
 * beside this file would make a screen of it.
 */
import { latestOnly, type LatestOnly } from "../../base/latest";
import { allRatings, type Ratings } from "../../cards/film-ratings";
import type { ScreenParts } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { ScreenId } from "../../frame/screen-ids";
import { debounce } from "../../page/pace";
import { Form } from "../../ui/forms/form";
import { date } from "../../ui/forms/other-fields";
import { html, icon, nothing, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { commentators, dayOf, estimate, monthBefore, type Commentators } from "./commentators";
import "../../ui/kit/desk.css";
import "../../ui/kit/figures.css";

/** Milliseconds after the last letter until a date counts: people write a year digit by digit. */
const PAUSE = 500;

interface Data {
  readonly fields: Template;
  readonly records: readonly Commentators[] | "loading" | "failed";
  readonly ratings: Ratings | "loading" | "failed";
  readonly isVerified: boolean;
  readonly again: () => void;
}

export const parts: ScreenParts<ScreenId, Data> = { create: (screen) => new Statistics(screen), index };

class Statistics {
  readonly #screen: Screen;
  #records: Data["records"] = "loading";
  #ratings: Data["ratings"] = "loading";
  #latest: LatestOnly<readonly Commentators[]> | undefined;
  #draw = () => {};
  #ask = () => {};
  readonly #form = new Form(
    ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
    () => {
      const { e, platform } = this.#screen;
      const today = dayOf(new Date(platform.currentTime() * 1000));
      return {
        from: date({ label: e("from"), value: monthBefore(today), most: today }),
        to: date({ label: e("to"), value: today, most: today }),
      };
    },
    { draw: () => this.#typed() },
  );

  constructor(screen: Screen) {
    this.#screen = screen;
  }

  getdata({ scope }: OpeningOf): Data {
    this.#latest = latestOnly(scope);
    this.#ask = debounce(() => void this.#load(), PAUSE, scope);
    return this.#data;
  }

  async init({ draw }: Started<ScreenId, Data>): Promise<void> {
    this.#draw = () => draw(this.#data);
    await Promise.all([this.#load(), this.#loadRatings()]);
  }

  #typed(): void {
    this.#draw();
    this.#ask();
  }

  async #load(): Promise<void> {
    this.#records = "loading";
    this.#draw();
    const show = (records: Data["records"]) => {
      this.#records = records;
      this.#draw();
    };
    await this.#latest?.(() => commentators(this.#screen.app, this.#form.values), show).catch(() => show("failed"));
  }

  async #loadRatings(): Promise<void> {
    this.#ratings = await allRatings(this.#screen.app).catch(() => "failed" as const);
    this.#draw();
  }

  get #data(): Data {
    const { user, zsdk } = this.#screen;
    return {
      fields: this.#form.draw(),
      records: this.#records,
      ratings: this.#ratings,
      isVerified: zsdk.userInfo.getShortForm(user.address.value).real,
      again: () => void this.#load(),
    };
  }
}

function index(view: TemplateData<Data>): Template {
  const { again, e, fields, isVerified, records } = view;
  return html`
    <div class="stack">
      <h1 class="page-title">${e("rstatistic")}</h1>
      <form class="row" @submit=${(event: Event) => event.preventDefault()}>${fields}</form>
      ${isVerified ? html`<p><span class="label">${icon("seal-check-fill")}${e("stpreal")}</span></p>` : nothing}
      ${
        records === "failed"
          ? notReached(e, again)
          : html`<section class="card figures" aria-busy="${records === "loading"}">${figures(view)}</section>`
      }
    </div>
  `;
}

function figures({ app, e, ratings, records }: TemplateData<Data>): Template {
  const { tag } = app.localization;
  const stat = (label: string, figure: number | undefined, digits = 0) => html`
    <div class="stat">
      <span class="note">${label}</span>
      <strong>${figure === undefined ? "–" : figure.toLocaleString(tag, { maximumFractionDigits: digits })}</strong>
    </div>
  `;
  const known = Array.isArray(records) ? (records as readonly Commentators[]) : [];
  const rated = typeof ratings === "object" ? ratings : undefined;
  return html`
    ${stat(e("earnings2"), known.length > 0 ? estimate(known) : undefined, 2)}
    ${known.map(({ depth, count }) => stat(e("commentatorsCount", depth), count))}
    ${
      ratings === "failed"
        ? html`<p class="stat">${icon("warning-circle")}${e("ErrorLoadingRates")}</p>`
        : html`${stat(e("bonusProgramRatings"), rated?.average, 1)} ${stat(e("UniqueUsers"), rated?.people)}`
    }
  `;
}
