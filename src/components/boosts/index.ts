/** Boosts that somebody has made, and those that others have made of their posts: the newest first. */
import { coinsOf, units, unitsOf } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import type { BoostRecord } from "../../net/wire/records";
import { html, icon, nothing, type Template } from "../../ui/html";
import { watchListEnd } from "../../ui/list-end";
import { LongList } from "../../ui/long-list";
import type { WindowDescriptor } from "../../ui/widgets";
import type { BoostsOptions, Direction } from "./options";
import { Pages, type Totals } from "./pages";
import { boostRow, COLUMNS } from "./row";
import "../../ui/kit/desk.css";
import "../../ui/kit/figures.css";
import "../../ui/kit/money.css";
import "./index.css";

interface Data {
  readonly stands: OpeningOf["stands"];
  readonly direction: Direction;
  readonly summary: Totals;
  readonly count: number;
  readonly progress: "loading" | "failed" | "more" | "whole";
  readonly choose: (direction: Direction) => void;
  readonly more: () => void;
}

const DIRECTIONS = ["both", "sent", "received"] as const;
/** Pixels: how long before its end can be seen the next page is asked for, and how tall a row is. */
const AHEAD = "500px";
const ROW = 57;

export default nModule("boosts", { create: (screen) => new Boosts(screen), index });

class Boosts {
  readonly #screen: Screen<"boosts">;
  readonly clearparameters = ["direction"];
  #options: BoostsOptions = {};
  #stands: OpeningOf["stands"] = "part";
  #pages: Pages;
  #summary: Totals = {};
  #rows: readonly BoostRecord[] = [];
  #progress: Data["progress"] = "loading";
  #list: LongList<BoostRecord> | undefined;
  #listScope: Scope | undefined;
  #started: Started<"boosts", Data> | undefined;

  constructor(screen: Screen<"boosts">) {
    this.#screen = screen;
    this.#pages = new Pages(screen.app, {});
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile maxheight", header: this.#screen.e("boosts_title"), noButtons: true };
  }

  getdata({ essenseData, parameters, stands }: OpeningOf<"boosts">): Data {
    const direction = essenseData.direction ?? DIRECTIONS.find((one) => one === parameters["direction"]) ?? "both";
    this.#options = { address: this.#screen.user.address.value, ...essenseData, direction };
    this.#stands = stands;
    this.#summary = {};
    this.#rows = [];
    this.#progress = "loading";
    this.#pages = new Pages(this.#screen.app, this.#options);
    return this.#data;
  }

  async init(started: Started<"boosts", Data>): Promise<void> {
    this.#started = started;
    this.#renew();
    await this.#more();
    this.#watchEnd(started);
  }

  #watchEnd({ el, scope }: Started<"boosts", Data>): void {
    const end = el.querySelector(".boosts-end");
    if (!end || scope.closed) return;
    const more = async () => {
      if (this.#progress !== "more") return false;
      await this.#more();
      return true;
    };
    watchListEnd(end, { ahead: AHEAD, more }, scope);
  }

  /** Begins the list anew. */
  #renew(): void {
    const { el, scope } = this.#started ?? {};
    const place = el?.querySelector<HTMLElement>(".boosts-rows");
    if (!place || !scope) return;
    this.#listScope?.close();
    this.#listScope = scope.child();
    place.replaceChildren();
    this.#list = new LongList({
      el: place,
      scope: this.#listScope,
      key: ({ direction, txid }) => `${direction} ${txid}`,
      draw: (boost) => boostRow(boost, this.#screen),
      guess: ROW,
      scroller: place.closest(".customscroll") ?? undefined,
    });
  }

  /** Loads the next page; after a failure the same one once more. */
  async #more(): Promise<void> {
    const pages = this.#pages;
    const isPresent = () => pages === this.#pages && !this.#started?.scope.closed;
    this.#progress = "loading";
    this.#draw();
    try {
      const { received, receivedAmount, sent, sentAmount } = this.#summary;
      const isKnown = Boolean(sent || received) && (sentAmount ?? receivedAmount) !== undefined;
      if (!isKnown && this.#rows.length === 0) this.#summary = await pages.summary();
      if (!isPresent()) return;
      this.#draw();
      const boosts = await pages.next();
      const people = boosts.flatMap(({ boostAddress, contentAddress }) => [boostAddress, contentAddress]);
      await this.#screen.sdk.users.get([...new Set(people.filter(Boolean))], true).catch(() => {});
      if (!isPresent()) return;
      if (pages.direction === "both") this.#summary = pages.totals;
      this.#rows = [...this.#rows, ...boosts];
      this.#list?.append(boosts);
      this.#progress = pages.isWhole ? "whole" : "more";
    } catch {
      if (!isPresent()) return;
      this.#progress = "failed";
    }
    this.#draw();
  }

  #choose(direction: Direction): void {
    if (direction === this.#pages.direction) return;
    this.#pages = new Pages(this.#screen.app, { ...this.#options, direction, topHeight: 0 });
    this.#rows = [];
    this.#renew();
    void this.#more();
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    const loaded = (direction: Direction) =>
      coinsOf(
        units(
          this.#rows
            .filter((boost) => boost.direction === direction)
            .reduce((total, { boostAmount }) => total + unitsOf(boostAmount || 0), 0),
        ),
      );
    const { sentAmount, receivedAmount } = this.#summary;
    return {
      stands: this.#stands,
      direction: this.#pages.direction,
      summary: {
        ...this.#summary,
        sentAmount: sentAmount ?? loaded("sent"),
        receivedAmount: receivedAmount ?? loaded("received"),
      },
      count: this.#rows.length,
      progress: this.#progress,
      choose: (direction) => this.#choose(direction),
      more: () => void this.#more(),
    };
  }
}

function index(view: TemplateData<Data, "boosts">): Template {
  const { choose, count, direction, e, progress, stands, summary } = view;
  const { received = 0, receivedAmount = 0, sent = 0, sentAmount = 0 } = summary;
  const title = e("boosts_title");
  return html`
    <div class="stack">
      ${stands === "window" ? nothing : stands === "page" ? html`<h1 class="page-title">${title}</h1>` : html`<div class="desk-head wide-only"><h2>${title}</h2></div>`}
      <div class="boosts-sums">
        ${summed("boosts_sent", sent, sentAmount, view)}${summed("boosts_received", received, receivedAmount, view)}
      </div>
      <div class="row" style="--gap: var(--space-2)" role="group" aria-label="${e("boosts_direction")}">
        ${DIRECTIONS.map(
          (one) => html`
            <button class="tag" aria-pressed="${one === direction}" @click=${() => choose(one)}>
              ${e(`boosts_${one}`)}
            </button>
          `,
        )}
      </div>
      <div
        class="boosts-table"
        role="table"
        aria-label="${title}"
        aria-rowcount="${progress === "whole" ? count + 1 : -1}"
        ?hidden=${count === 0}
      >
        <div role="rowgroup">
          <div class="boost-row boosts-head" role="row">
            ${COLUMNS.map((column) => html`<div role="columnheader">${e(column)}</div>`)}
          </div>
        </div>
        <div class="boosts-rows" role="rowgroup"></div>
      </div>
      <div class="boosts-end">${afterRows(view)}</div>
    </div>
  `;
}

function summed(label: LabelKey, count: number, coins: number, { app, e }: TemplateData<Data, "boosts">): Template {
  const amount = app.platform.mp.coin(coins);
  return html`
    <div class="stat">
      <span class="note">${e(label)}</span><strong>${e("boosts_summary_stat", { count, amount })}</strong>
    </div>
  `;
}

/** What follows the rows. */
function afterRows({ count, e, more, progress }: TemplateData<Data, "boosts">): Template {
  if (progress === "loading") return html`<span class="spinner" role="status" aria-label="${e("loading")}"></span>`;
  const button = html`<button class="button" @click=${more}>${e("boosts_loadmore")}</button>`;
  if (progress === "more") return button;
  if (progress === "failed")
    return html`<div class="notice" role="alert">
      ${icon("wifi-slash")}
      <p>${e("boosts_error")}</p>
      ${button}
    </div>`;
  if (count > 0) return html``;
  return html`<div class="empty">
    ${icon("lightning")}
    <p>${e("boosts_empty")}</p>
  </div>`;
}
