/** What an author earns here: whether they take part, and the figures of a year by months, weeks and posts. */
import { Shared } from "../../base/async";
import { latestOnly, type LatestOnly } from "../../base/latest";
import { coinsOf, units } from "../../base/amounts";
import { exchangers, showExchangers } from "../../cards/exchangers";
import { showFigures } from "../../cards/figure-table";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Year } from "../../platform/money/earning-periods";
import type { EarningRecord, EarningTotal } from "../../platform/money/monetization.service";
import { rifticker } from "../../page/ticker";
import type { Scope } from "../../base/scope";
import type { LabelKey } from "../../localization/texts";
import { html, nothing, type Content, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import type { WindowDescriptor } from "../../ui/widgets";
import { yearChoice } from "../../ui/year-choice";
import { monthRow, noteOf, rowOf } from "./rows";
import "../../ui/kit/figures.css";

/** Whether the author takes part: not known yet, or it couldn't be asked. */
type Part = boolean | "asking" | "failed";

interface Data {
  readonly stands: OpeningOf["stands"];
  readonly canEarn: boolean;
  readonly part: Part;
  readonly year: number;
  readonly last: number;
  readonly total: Year<EarningRecord, EarningTotal>["total"] | "loading" | "failed";
  readonly people: readonly string[];
  readonly on: Readonly<Record<"join" | "leave" | "again", () => void>> & { year(year: number): void };
}

const FIRST_YEAR = 2023;

export default nModule("earnings", { create: (screen) => new Earnings(screen), index });

class Earnings {
  readonly #screen: Screen<"earnings">;
  #stands: OpeningOf["stands"] = "part";
  #canEarn = false;
  #part: Part = "asking";
  #year = 0;
  #total: Data["total"] = "loading";
  #tableScope: Scope | undefined;
  #figures: LatestOnly<Year<EarningRecord, EarningTotal>> | undefined;
  #started: Started<"earnings", Data> | undefined;
  /** A double press joins or leaves once. */
  readonly #changing = new Shared<void>();

  constructor(screen: Screen<"earnings">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    return { class: "normalizedmobile maxheight", header: e("monetization_Monetization"), noButtons: true };
  }

  async getdata({ scope, stands }: OpeningOf<"earnings">): Promise<Data> {
    this.#stands = stands;
    const { sdk, user } = this.#screen;
    const me = user.address.value;
    await sdk.users.get(me, true).catch(() => {});
    this.#canEarn = sdk.users.checkMonetizationOpportunity(me);
    this.#part = "asking";
    this.#year = this.#thisYear;
    this.#total = "loading";
    this.#figures = latestOnly(scope);
    return this.#data;
  }

  async init(started: Started<"earnings", Data>): Promise<void> {
    this.#started = started;
    if (!this.#canEarn) return;
    showExchangers(this.#screen, started, "monetization_buychat");
    await this.#show();
  }

  /** The year by the network's time. */
  get #thisYear(): number {
    return new Date(this.#screen.platform.currentTime() * 1000).getUTCFullYear();
  }

  async #show(): Promise<void> {
    const { sdk, user } = this.#screen;
    this.#part = await sdk.users.checkMonetization(user.address.value).catch(() => "failed" as const);
    this.#draw();
    if (this.#part === true) await this.#load();
  }

  async #load(): Promise<void> {
    const { sdk, user } = this.#screen;
    this.#tableScope?.close();
    this.#total = "loading";
    this.#draw();
    const ask = () => sdk.monetization.getEarnings(user.address.value, this.#year);
    await this.#figures?.(ask, (year) => void this.#fill(year)).catch(() => {
      this.#total = "failed";
      this.#draw();
    });
  }

  async #fill({ months, total }: Year<EarningRecord, EarningTotal>): Promise<void> {
    const { app, e, localization } = this.#screen;
    const { el, scope } = this.#started ?? {};
    this.#total = total;
    this.#draw();
    const mine = (this.#tableScope = scope?.child());
    await rifticker.frame();
    const place = el?.querySelector<HTMLElement>(".earnings-table");
    if (!place || !mine || mine.closed) return;
    const words = { e, tag: localization.tag, coin: this.#coin };
    showFigures(app, {
      el: place,
      scope: mine,
      caption: `${e("monetization_Monetization")}, ${this.#year}`,
      columns: [
        { label: e("monetization_Period") },
        { label: e("monetization_Publications"), isWide: true },
        { label: e("monetization_Ratings"), isWide: true },
        { label: e("monetization_Comments"), isWide: true },
        { label: e("monetization_Reward") },
      ],
      rows: months.filter(({ notIncluded }) => !notIncluded).map((month) => monthRow(month, words)),
      total: {
        key: "total",
        level: 0,
        name: String(this.#year),
        shortNote: noteOf(total, total.postsCount, words),
        figures: rowOf(total, total.postsCount, words),
      },
    });
  }

  readonly #coin = (amount: number): string => this.#screen.platform.mp.coin(coinsOf(units(amount)));

  async #join(): Promise<void> {
    await this.#change(true);
  }

  async #leave(): Promise<void> {
    const { e, widgets } = this.#screen;
    const answers = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("monetization_disable_question"), answers))) return;
    if (await this.#change(false))
      widgets.dialog({ html: e("monetization_disable_time"), btn1text: e("ok"), class: "one" });
  }

  /** Joins or leaves. Answers whether that has been sent; whoever sends it tells of refusals. */
  async #change(isIn: boolean): Promise<boolean> {
    const { e, sdk, widgets } = this.#screen;
    widgets.globalpreloader(true);
    try {
      const act = await sdk.users.setMonetization(isIn).catch(() => undefined);
      if (act?.relay) widgets.sitemessage(e("monetizationWaits"));
      await this.#show();
      return act !== undefined && !act.relay;
    } finally {
      widgets.globalpreloader(false);
    }
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    return {
      stands: this.#stands,
      canEarn: this.#canEarn,
      part: this.#part,
      year: this.#year,
      last: this.#thisYear,
      total: this.#total,
      people: this.#screen.app.meta.accounts?.exchangers ?? [],
      on: {
        join: () => void this.#changing.run("", () => this.#join()).catch(reportError),
        leave: () => void this.#changing.run("", () => this.#leave()).catch(reportError),
        again: () => void this.#show().catch(reportError),
        year: (year) => {
          this.#year = year;
          void this.#show().catch(reportError);
        },
      },
    };
  }
}

function index(view: TemplateData<Data, "earnings">): Template {
  const { canEarn, e, last, on, part, people, year } = view;
  if (!canEarn) return html``;
  return html`
    <div class="stack">
      <div class="desk-head">
        ${heading(view)} ${part === true ? yearChoice({ year, first: FIRST_YEAR, last, choose: on.year }, e) : nothing}
      </div>
      ${participation(view)}${exchangers(people, "monetization_exchange", e)}
    </div>
  `;
}

/** The heading, unless the name stands already in the bar of a window or, on phones, in the choice of pages. */
function heading({ e, stands }: TemplateData<Data, "earnings">): Content {
  const name = e("monetization_Monetization");
  if (stands === "window") return nothing;
  return stands === "page" ? html`<h1 class="page-title">${name}</h1>` : html`<h2 class="wide-only">${name}</h2>`;
}

function participation(view: TemplateData<Data, "earnings">): Content {
  const { e, on, part, total } = view;
  if (part === "asking") return html`<div class="page-spinner" role="status" aria-label="${e("loading")}"></div>`;
  if (part === "failed") return failure(view);
  if (!part)
    return html`
      <section class="card stack">
        <h3>${e("monetization_monetizationText")}</h3>
        <div class="row">
          <button class="button button-strong" deliberate @click=${on.join}>${e("monetization_enable")}</button>
        </div>
      </section>
    `;
  return html`
    ${total === "failed" ? failure(view) : sums(view, total === "loading" ? undefined : total)}
    <div class="earnings-table" ?hidden=${typeof total === "string"}></div>
    <div class="row">
      <button class="button" @click=${on.leave}>${e("monetization_disable")}</button>
    </div>
  `;
}

function failure({ e, on }: TemplateData<Data, "earnings">): Template {
  return notReached(e, on.again, { isCard: true });
}

/** The sums of the year. Their places stand until they come. */
function sums({ app, e, year }: TemplateData<Data, "earnings">, total?: Exclude<Data["total"], string>): Template {
  const figure = (label: LabelKey, text: string | undefined, unit: Content = nothing) => html`
    <div class="stat">
      <span class="note">${e(label)}</span>
      ${text === undefined ? html`<strong><span class="skeleton">${"\u00a0".repeat(7)}</span></strong>` : html`<strong>${text} ${unit}</strong>`}
    </div>
  `;
  const count = (label: LabelKey, value?: number) => figure(label, value?.toLocaleString(app.localization.tag));
  const reward = total && app.platform.mp.coin(coinsOf(units(total.reward)));
  return html`
    <section class="card figures" aria-label="${year}" aria-busy="${total === undefined}">
      ${figure("monetization_Reward", reward, html`<small>ZELT</small>`)}
      ${count("monetization_Publications", total?.postsCount)}${count("monetization_Ratings", total?.scores)}
      ${count("monetization_Comments", total?.comments)}
    </section>
    ${total ? nothing : html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`}
  `;
}
