/** What somebody has spent on boosts in a year, by posts or by months. Its address alone leads here. */
import { latestOnly, type LatestOnly } from "../../base/latest";
import { coinsOf, units } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import { exchangers, showExchangers } from "../../cards/exchangers";
import { showFigures, type FigureTableOptions } from "../../cards/figure-table";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { yearChoice } from "../../ui/year-choice";
import "../../ui/kit/tabs.css";
import { byMonths, byPosts, type Words } from "./rows";

const GROUPINGS = ["shares", "months"] as const;
type Grouping = (typeof GROUPINGS)[number];
type Figures = Pick<FigureTableOptions, "columns" | "rows" | "total">;

interface Data {
  readonly grouping: Grouping;
  readonly year: number;
  readonly last: number;
  readonly figures: "loading" | "failed" | "there";
  readonly people: readonly string[];
  readonly stands: OpeningOf["stands"];
  readonly on: {
    group(this: void, grouping: Grouping): void;
    year(this: void, year: number): void;
    again(this: void): void;
  };
}

const FIRST_YEAR = 2022;
const PEOPLE = 2;
const STORED = "advertising_groupBy";

export default nModule("advertising", { create: (screen) => new Advertising(screen), index });

class Advertising {
  readonly #screen: Screen<"advertising">;
  #stands: OpeningOf["stands"] = "page";
  #grouping: Grouping = "shares";
  #year = 0;
  #state: Data["figures"] = "loading";
  #asked: LatestOnly<Figures> | undefined;
  #tableScope: Scope | undefined;
  #started: Started<"advertising", Data> | undefined;

  constructor(screen: Screen<"advertising">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const header = this.#screen.e("advertising_Advertising");
    return { class: "normalizedmobile maxheight", header, noButtons: true };
  }

  getdata({ scope, stands }: OpeningOf<"advertising">): Data {
    this.#stands = stands;
    const stored = this.#screen.app.deviceStorage.getItem(STORED);
    this.#grouping = GROUPINGS.find((grouping) => grouping === stored) ?? "shares";
    this.#year = this.#thisYear;
    this.#state = "loading";
    this.#asked = latestOnly(scope);
    return this.#data;
  }

  async init(started: Started<"advertising", Data>): Promise<void> {
    this.#started = started;
    showExchangers(this.#screen, started, "advertising_buychat");
    await this.#load();
  }

  /** The year by the network's time. */
  get #thisYear(): number {
    return new Date(this.#screen.platform.currentTime() * 1000).getUTCFullYear();
  }

  async #load(): Promise<void> {
    this.#tableScope?.close();
    this.#state = "loading";
    this.#draw();
    await this.#asked?.(
      () => this.#ask(),
      (figures) => void this.#fill(figures),
    ).catch(() => {
      this.#state = "failed";
      this.#draw();
    });
  }

  async #ask(): Promise<Figures> {
    const { e, localization, platform, sdk, user } = this.#screen;
    const coin = (amount: number) => platform.mp.coin(coinsOf(units(amount)));
    const words: Words = { e, tag: localization.tag, coin, year: this.#year };
    const me = user.address.value;
    return this.#grouping === "shares"
      ? byPosts(await sdk.monetization.groupByPostsYear(me, this.#year), words)
      : byMonths(await sdk.monetization.getBoosts(me, this.#year, "groupByMonthYear"), words);
  }

  async #fill(figures: Figures): Promise<void> {
    const { app, e } = this.#screen;
    const { el, scope } = this.#started ?? {};
    this.#state = "there";
    this.#draw();
    const mine = (this.#tableScope = scope?.child());
    await rifticker.frame();
    const place = el?.querySelector<HTMLElement>(".advertising-table");
    if (!place || !mine || mine.closed) return;
    const caption = `${e("advertising_Advertising")}, ${this.#year}`;
    showFigures(app, { el: place, scope: mine, caption, ...figures });
  }

  #group(grouping: Grouping): void {
    if (grouping === this.#grouping) return;
    this.#grouping = grouping;
    this.#screen.app.deviceStorage.setItem(STORED, grouping);
    void this.#load();
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    return {
      grouping: this.#grouping,
      year: this.#year,
      last: this.#thisYear,
      figures: this.#state,
      stands: this.#stands,
      people: (this.#screen.app.meta.accounts?.exchangers ?? []).slice(0, PEOPLE),
      on: {
        group: (grouping) => this.#group(grouping),
        year: (year) => {
          this.#year = year;
          void this.#load();
        },
        again: () => void this.#load(),
      },
    };
  }
}

function index({ e, figures, grouping, last, on, people, stands, year }: TemplateData<Data, "advertising">): Template {
  return html`
    <div class="stack" aria-busy="${figures === "loading"}">
      <div class="desk-head">
        ${stands === "window" ? nothing : html`<h1 class="page-title">${e("advertising_Advertising")}</h1>`}
        ${yearChoice({ year, first: FIRST_YEAR, last, choose: on.year }, e)}
      </div>
      <div class="row">
        <span class="note">${e("grouping")}</span>
        <div class="segments" role="group" aria-label="${e("grouping")}">
          ${GROUPINGS.map(
            (one) => html`
              <button class="segment" aria-pressed="${one === grouping}" @click=${() => on.group(one)}>
                ${e(`groupBy_${one}`)}
              </button>
            `,
          )}
        </div>
      </div>
      ${
        figures === "failed"
          ? html`<section class="card empty" role="alert">
              ${icon("plugs")}
              <p>${e("e13230")}</p>
              <button class="button" @click=${on.again}>${e("tryagain")}</button>
            </section>`
          : figures === "loading"
            ? html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`
            : nothing
      }
      <div class="advertising-table" ?hidden=${figures !== "there"}></div>
      ${exchangers(people, "advertising_exchange", e)}
    </div>
  `;
}
