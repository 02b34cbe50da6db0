/**
 * The payments of some addresses, the newest first: when, which way, how much. Those that wait in the queue stand at
 * the top.
 */
import type { Scope } from "../../base/scope";
import { openExplorer } from "../../frame/app-links";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { Payment } from "../../records/payments";
import { html, icon, nothing, type Template } from "../../ui/html";
import { notReached } from "../../ui/not-reached";
import { draw } from "../../ui/insert";
import { watchListEnd } from "../../ui/list-end";
import { LongList } from "../../ui/long-list";
import type { WindowDescriptor } from "../../ui/widgets";
import type { PaymentsListOptions } from "./options";
import { paymentRow } from "./row";
import "../../ui/kit/money.css";
import "./index.css";

type Filter = "all" | "in" | "out";
interface Data {
  readonly filter: Filter;
  readonly isPreview: boolean;
  readonly isEmpty: boolean;
  readonly hasFailed: boolean;
  readonly choose: (filter: Filter) => void;
  readonly again: () => void;
  readonly showAll: () => void;
}

const PAGE = 20;
const PREVIEW = 6;
/** How many pages the preview looks through: some people post a lot and hardly ever pay. */
const PREVIEW_PAGES = 5;
/** Pixels: how long before its place can be seen the next page is asked for, and how tall a row is. */
const AHEAD = "500px";
const ROW = 60;
const LABELS = { all: "paymentsAll", in: "paymentsIn", out: "paymentsOut" } as const;

export default nModule("transactionslist", { create: (screen) => new PaymentsList(screen), index });

class PaymentsList {
  readonly #screen: Screen<"transactionslist">;
  #options: PaymentsListOptions = {};
  #addresses: readonly string[] = [];
  #payments: readonly Payment[] = [];
  #filter: Filter = "all";
  #page = 0;
  #isWhole = false;
  #hasFailed = false;
  #isLoading = false;
  /** Grows whenever the list begins anew: answers for an earlier one come too late. */
  #round = 0;
  #block = 0;
  #clock: Intl.DateTimeFormat | undefined;
  /** The days that stand above payments, by the payment's id. */
  readonly #days = new Map<string, string>();
  #lastDay: number | undefined;
  readonly #asked = new Set<string>();
  /** Amounts of payments that came without one, by their ids. */
  readonly #amounts = new Map<string, number | undefined>();
  #lookAtEnd: (() => void) | undefined;
  #listScope: Scope | undefined;
  #list: LongList<Payment> | undefined;
  #started: Started<"transactionslist", Data> | undefined;

  constructor(screen: Screen<"transactionslist">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    return { class: "transactionlistwnd normalizedmobile maxheight", header: e("paymentsHistory"), noButtons: true };
  }

  getdata({ essenseData }: OpeningOf<"transactionslist">): Data {
    this.#options = essenseData;
    this.#addresses = essenseData.addresses ?? [this.#screen.user.address.value];
    this.#filter = "all";
    this.#begin();
    return this.#data;
  }

  async init(started: Started<"transactionslist", Data>): Promise<void> {
    const { Actions } = this.#screen;
    const { scope } = started;
    this.#started = started;
    this.#lookAtEnd = undefined;
    await this.#restart(scope);
    // When something is paid now, the list begins anew with it
    let waiting = this.#pending;
    const follow = () => {
      const isSame = waiting === (waiting = this.#pending);
      if (isSame && !this.#isBehind) return;
      this.#begin();
      void this.#restart(scope);
    };
    scope.own(Actions.on("change", follow));
  }

  get #pending(): string {
    const account = this.#screen.Actions.getCurrentAccount();
    const acts = ["transaction", "htls"].flatMap((type) => account?.getTempActions(type) ?? []);
    return acts.map(({ txid, relay, rejected }) => `${txid} ${String(relay)} ${String(rejected)}`).join(" ");
  }

  /**
   * Coins have come in a later block than those that the list goes by. Only the wallet's few latest payments begin anew then: the whole
   * history stays where somebody reads it.
   */
  get #isBehind(): boolean {
    const { Actions, platform } = this.#screen;
    const coins = this.#options.preview ? (Actions.getCurrentAccount()?.unspents.value ?? []) : [];
    return coins.some(
      ({ address, height }) =>
        height > this.#block && height <= platform.currentBlock && this.#addresses.includes(address),
    );
  }

  #begin(): void {
    this.#round += 1;
    this.#clock = undefined;
    this.#isLoading = false;
    // All pages go by the same height of the chain: new blocks would move them
    this.#block = this.#screen.platform.currentBlock;
    this.#payments = [];
    this.#page = 0;
    this.#isWhole = false;
    this.#hasFailed = false;
  }

  async #restart(scope: Scope): Promise<void> {
    const { el } = this.#started ?? {};
    const end = el?.querySelector<HTMLElement>(".payments-end");
    if (!end) return;
    this.#renew();
    await this.#more();
    if (this.#options.preview) return this.#fillPreview();
    if (scope.closed) return;
    if (this.#lookAtEnd) return this.#lookAtEnd();
    const more = async () => {
      if (this.#isLoading || this.#isWhole) return false;
      await this.#more();
      return true;
    };
    this.#lookAtEnd = watchListEnd(end, { ahead: AHEAD, more }, scope);
  }

  /** Draws the wanted payments anew, from the first. */
  #renew(): void {
    const { el, scope } = this.#started ?? {};
    const rows = el?.querySelector<HTMLElement>(".payments");
    if (!rows || !scope) return;
    this.#listScope?.close();
    this.#listScope = scope.child();
    const place = document.createElement("div");
    rows.replaceChildren(place);
    this.#days.clear();
    this.#lastDay = undefined;
    this.#list = new LongList({
      el: place,
      scope: this.#listScope,
      key: ({ txid }) => txid,
      draw: (payment) => this.#row(payment),
      short: this.#options.preview === true,
      guess: ROW,
      scroller: rows.closest(".customscroll") ?? undefined,
    });
    this.#append(this.#payments);
  }

  #append(payments: readonly Payment[]): void {
    const room = this.#options.preview ? Math.max(0, PREVIEW - (this.#list?.length ?? 0)) : payments.length;
    const shown = payments.filter((payment) => this.#isWanted(payment)).slice(0, room);
    this.#noteDays(shown);
    void this.#findPeople(shown);
    for (const payment of shown) if (payment.amount === undefined) void this.#findAmount(payment);
    this.#list?.append(shown);
  }

  async #more(): Promise<void> {
    const { zsdk } = this.#screen;
    if (this.#isLoading || this.#isWhole) return;
    const { el, scope } = this.#started ?? {};
    const end = el?.querySelector<HTMLElement>(".payments-end");
    this.#isLoading = true;
    const round = this.#round;
    if (end) draw(end, html`<span class="spinner" role="status" aria-label="${this.#screen.e("loading")}"></span>`);
    const page = { addresses: this.#addresses, block: this.#block, page: this.#page, pagesize: PAGE };
    try {
      const found = await zsdk.transaction.loadPayments(page);
      if (round !== this.#round) return;
      const known = new Set(this.#payments.map(({ txid }) => txid));
      const fresh = found.filter(({ txid }) => !known.has(txid));
      this.#payments = [...this.#payments, ...fresh];
      this.#page += 1;
      this.#isWhole = found.filter(({ relay }) => !relay).length < PAGE;
      if (!scope?.closed) this.#append(fresh);
    } catch {
      if (round !== this.#round) return;
      this.#hasFailed = true;
      this.#isWhole = true;
    }
    this.#isLoading = false;
    if (end) draw(end, html``);
    this.#started?.draw(this.#data);
  }

  async #fillPreview(): Promise<void> {
    const needsMore = () => !this.#isWhole && this.#page < PREVIEW_PAGES && (this.#list?.length ?? 0) < PREVIEW;
    // If a page is being loaded already, that loading goes on until there are enough
    while (!this.#isLoading && !this.#started?.scope.closed && needsMore()) await this.#more();
  }

  /** Whether the list shows a payment. Posts and all else that moves no coins stand only in the whole history. */
  #isWanted({ act, amount, direction }: Payment): boolean {
    if (this.#options.preview && act && amount === 0) return false;
    return this.#filter === "all" || direction === this.#filter;
  }

  #row(payment: Payment): Template {
    const { app, e, localization, nav, platform, zsdk } = this.#screen;
    const { txid, confirmations, amount = this.#amounts.get(txid) } = payment;
    const open = () => {
      const essenseData = { txid, share: true, checkauto: confirmations === 0 };
      void nav.api.load({ id: "transactionview", inWnd: true, history: true, essenseData }).catch(() => {});
    };
    const explore = this.#options.preview ? undefined : () => openExplorer(app, `transaction/${txid}`);
    // Kept for all rows: making it takes longer than the rest of a row
    const time = (this.#clock ??= new Intl.DateTimeFormat(localization.tag, { timeStyle: "short", hourCycle: "h23" }));
    return paymentRow({ ...payment, amount }, this.#days.get(txid) ?? "", { time, e, platform, zsdk, open, explore });
  }

  /** Notes above which payments a day has to stand: the first ones of each. */
  #noteDays(payments: readonly Payment[]): void {
    const { e, localization } = this.#screen;
    const dayOf = (date: Date) => new Date(date).setHours(0, 0, 0, 0);
    const today = dayOf(new Date());
    const yesterday = dayOf(new Date(today - 1));
    for (const { txid, time } of payments) {
      const day = dayOf(time);
      if (day === this.#lastDay) continue;
      this.#lastDay = day;
      const words = day === today ? e("nttoday") : day === yesterday ? e("ntyesterday") : "";
      this.#days.set(txid, words || time.toLocaleDateString(localization.tag, { dateStyle: "long" }));
    }
  }

  /** Loads names, which come a moment later than the payments. Many addresses have none, so each is asked for once. */
  async #findPeople(payments: readonly Payment[]): Promise<void> {
    const named = payments.flatMap(({ people }) => (people.length === 1 ? people : []));
    const unknown = new Set(named.filter((address) => !this.#asked.has(address)));
    if (unknown.size === 0) return;
    for (const address of unknown) this.#asked.add(address);
    await this.#screen.sdk.users.get([...unknown], true).catch(() => {});
    const changed = this.#payments.filter(({ people: [first = ""] }) => unknown.has(first));
    if (!this.#started?.scope.closed) this.#list?.redraw(changed.map(({ txid }) => txid));
  }

  async #findAmount({ txid }: Payment): Promise<void> {
    const { transaction } = this.#screen.zsdk;
    if (this.#amounts.has(txid)) return;
    this.#amounts.set(txid, undefined);
    const record = await transaction.load(txid).catch(() => undefined);
    const { amount } = (record && (await transaction.readPayment(record, this.#addresses))) ?? {};
    this.#amounts.set(txid, amount);
    if (!this.#started?.scope.closed) this.#list?.redraw([txid]);
  }

  #choose(filter: Filter): void {
    this.#filter = filter;
    this.#renew();
    this.#started?.draw(this.#data);
    if (this.#options.preview) void this.#fillPreview();
    else if (!this.#isWhole && (this.#list?.length ?? 0) < PREVIEW) void this.#more();
  }

  #again(): void {
    this.#begin();
    this.#started?.draw(this.#data);
    if (this.#started) void this.#restart(this.#started.scope);
  }

  get #data(): Data {
    const isEmpty = this.#isWhole && !this.#hasFailed && !this.#payments.some((payment) => this.#isWanted(payment));
    return {
      filter: this.#filter,
      isPreview: this.#options.preview === true,
      isEmpty,
      hasFailed: this.#hasFailed,
      choose: (filter) => this.#choose(filter),
      again: () => this.#again(),
      showAll: () => {
        const essenseData = { addresses: this.#addresses };
        const opening = { id: "transactionslist", inWnd: true, history: true, essenseData } as const;
        void this.#screen.nav.api.load(opening).catch(() => {});
      },
    };
  }
}

function index({ e, filter, isPreview, isEmpty, hasFailed, ...on }: TemplateData<Data, "transactionslist">): Template {
  const tag = (value: Filter) => html`
    <button class="tag" aria-pressed="${filter === value}" @click=${() => on.choose(value)}>${e(LABELS[value])}</button>
  `;
  return html`
    <div class="stack payments-list">
      <div class="row">
        ${isPreview ? html`<h2 class="section-title">${e("paymentsHistory")}</h2>` : nothing}
        <span class="row ${isPreview ? "push" : ""}" style="--gap: var(--space-2)"
          >${tag("all")}${tag("in")}${tag("out")}</span
        >
      </div>
      <div class="list payments"></div>
      <div class="payments-end"></div>
      ${
        hasFailed
          ? notReached(e, on.again, { why: "paymentsFailed" })
          : isEmpty
            ? html`<div class="empty">
                ${icon("receipt")}
                <p>${e("paymentsNone")}</p>
              </div>`
            : isPreview
              ? html`<button class="button button-wide" @click=${on.showAll}>${e("showtransactionhistory")}</button>`
              : nothing
      }
    </div>
  `;
}
