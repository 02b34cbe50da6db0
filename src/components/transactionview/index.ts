/** The receipt of one transaction: who has paid whom, how much and what for. One that is on its way is waited for. */
import { coinsOf, unitsOf, units } from "../../base/amounts";
import { purposeOf } from "../../cards/payment-words";
import { authorHref, face, nameOf } from "../../cards/person";
import { openExplorer } from "../../frame/app-links";
import { siteOf } from "../../frame/links";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { TransactionRecord } from "../../net/wire/records";
import { copycleartext } from "../../page/clipboard";
import type { Payment } from "../../records/payments";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import type { TransactionOptions } from "./options";
import "../../ui/kit/money.css";
import "../../ui/kit/figures.css";
import "./index.css";

interface Side {
  readonly address: string;
  readonly coins: string;
}
interface Data {
  readonly txid: string;
  readonly transaction: TransactionRecord | undefined;
  /** Missing if the screen around it tells of the payment. */
  readonly payment: Payment | undefined;
  /** What a seller has asked for. */
  readonly bill: string;
  readonly payers: readonly string[];
  readonly receivers: readonly string[];
  readonly inputs: readonly Side[];
  readonly outputs: readonly Side[];
  readonly look: "waits" | "nothing" | "shown" | "hidden";
  readonly canShare: boolean;
  readonly on: Readonly<Record<"again" | "copy" | "explorer" | "share", () => void>>;
}

const PAUSE = 10_000;
const MOST = 10;
/** People who are named one by one; more are counted, and stand below. */
const NAMED = 3;

export default nModule("transactionview", { create: (screen) => new TransactionScreen(screen), index });

class TransactionScreen {
  readonly #screen: Screen<"transactionview">;
  #options: TransactionOptions = {};
  #txid = "";
  #transaction: TransactionRecord | undefined;
  #payment: Payment | undefined;
  #bill = "";
  #look: Data["look"] = "waits";
  #asked = 0;
  /** Counts questions: only the answer to the latest is taken. */
  #round = 0;
  #started: Started<"transactionview", Data> | undefined;

  constructor(screen: Screen<"transactionview">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    return { class: "transactionviewwnd normalizedmobile", header: e("transactionTitle"), noButtons: true };
  }

  async getdata({ essenseData, parameters, stands }: OpeningOf<"transactionview">): Promise<Data> {
    this.#options = { ...(parameters["node"] && { node: parameters["node"] }), ...essenseData };
    this.#txid = essenseData.txid ?? parameters["txid"] ?? parameters["stx"] ?? "";
    this.#transaction = undefined;
    this.#look = "waits";
    this.#asked = 0;
    if (!this.#txid) {
      if (stands === "page") await this.#screen.redirect("page404");
      else void this.#screen.nav.api.load({ href: "page404", history: true }).catch(() => {});
      throw notShown();
    }
    return this.#data;
  }

  init(started: Started<"transactionview", Data>): Promise<void> {
    this.#started = started;
    return this.#load();
  }

  async #load(): Promise<void> {
    const { sdk, zsdk } = this.#screen;
    const { checkauto, node, verify } = this.#options;
    const { scope } = this.#started ?? {};
    const round = ++this.#round;
    const options = node === undefined ? {} : { node };
    const answer = await zsdk.transaction.load(this.#txid, this.#asked > 0, options).catch(() => undefined);
    const found = Array.isArray(answer) ? (answer as readonly TransactionRecord[])[0] : answer;
    if (round !== this.#round || scope?.closed) return;
    if (!found) {
      const waits = checkauto === true && this.#asked < MOST;
      this.#look = waits ? "waits" : "nothing";
      this.#draw();
      this.#asked += 1;
      if (waits) scope?.timeout(() => void this.#load(), PAUSE);
      return;
    }
    if (verify && !verify(found)) {
      this.#look = "hidden";
      return this.#draw();
    }
    const people = [...found.vin.map(({ address }) => address), ...found.vout.map(receiverOf)];
    await Promise.all([
      sdk.users.get(
        [...new Set(people.filter((address) => address !== undefined && address !== ""))] as string[],
        true,
      ),
      zsdk.transaction.readPayment(found, this.#sideOf(found)).then((payment) => (this.#payment = payment)),
      this.#findBill(),
    ]).catch(() => {});
    this.#transaction = found;
    this.#look = "shown";
    this.#draw();
  }

  /** The addresses from whose side the payment is told: the reader's, or else those of whoever has paid. */
  #sideOf({ vin, vout }: TransactionRecord): readonly string[] {
    const { user } = this.#screen;
    const mine = [user.address.value, ...user.wallet.map(({ address }) => address)];
    const payers = vin.flatMap(({ address }) => address ?? []);
    return [...payers, ...vout.map(receiverOf)].some((address) => address && mine.includes(address)) ? mine : payers;
  }

  async #findBill(): Promise<void> {
    const bills = await this.#screen.sdk.payments.get();
    const { store, description = "" } = bills.find(({ txid }) => txid === this.#txid)?.info ?? {};
    this.#bill = [store?.name, description].filter(Boolean).join(": ");
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    const { app, e, nav, widgets, platform } = this.#screen;
    const { vin = [], vout = [] } = this.#transaction ?? {};
    const coins = (sum: number) => platform.mp.coin(coinsOf(units(sum)), { precision: 8 });
    const payers = [...new Set(vin.flatMap(({ address }) => address || []))];
    const side = this.#transaction ? this.#sideOf(this.#transaction) : [];
    const paid = new Set(vout.flatMap((output) => (output.value > 0 && receiverOf(output)) || []));
    const isIncoming = this.#payment?.direction === "in";
    return {
      txid: this.#txid,
      transaction: this.#transaction,
      payment: this.#started?.stands === "part" ? undefined : this.#payment,
      bill: this.#bill,
      payers: this.#payment?.reward ? [] : payers,
      // Change isn't paid to anybody
      receivers: [...paid].filter((address) => !payers.includes(address) && side.includes(address) === isIncoming),
      inputs: payers.map((address) => ({ address, coins: "" })),
      outputs: vout
        .filter(({ value }) => value !== 0)
        .map((output) => ({ address: receiverOf(output) ?? "", coins: coins(unitsOf(output.value)) })),
      look: this.#look,
      canShare: this.#options.share === true || this.#started?.stands === "page",
      on: {
        again: () => {
          this.#asked = 1;
          this.#look = "waits";
          this.#draw();
          void this.#load();
        },
        copy: () =>
          void copycleartext(this.#txid).then((isCopied) => isCopied && widgets.sitemessage(e("successcopied"))),
        explorer: () => openExplorer(app, `transaction/${this.#txid}`),
        share: () => {
          const essenseData = { url: `${siteOf(app.options)}/transactionview?stx=${this.#txid}`, notincludedRef: true };
          void nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
        },
      },
    };
  }
}

function receiverOf({ scriptPubKey }: TransactionRecord["vout"][number]): string | undefined {
  return scriptPubKey.addresses[0];
}

function index(view: TemplateData<Data, "transactionview">): Template {
  const { app, canShare, e, inputs, look, on, outputs, payers, payment, receivers, transaction, txid } = view;
  if (look === "hidden") return html``;
  if (!transaction)
    return html`
      <div class="empty" role="status">
        ${look === "waits" ? html`<span class="spinner"></span>` : icon("magnifying-glass")}
        <p>${e(look === "waits" ? "transactionloading" : "transactionnotfound")}</p>
        ${look === "waits" ? nothing : html`<button class="button" @click=${on.again}>${e("tryagain")}</button>`}
      </div>
    `;
  const { confirmations = 0, nTime } = transaction;
  const time = new Date(nTime * 1000).toLocaleString(app.localization.tag, {
    dateStyle: "long",
    timeStyle: "short",
    hourCycle: "h23",
  });
  return html`
    <div class="stack">
      ${payment ? headline(view, payment) : nothing}
      <dl class="facts">
        ${names(view, "transactionFrom", payers)} ${names(view, "transactionTo", receivers)}
        <dt>${e("paymentsDate")}</dt>
        <dd>${time}</dd>
        <dt>${e("transactionConfirmations")}</dt>
        <dd>${confirmations}</dd>
        <dt>${e("transactionId")}</dt>
        <dd class="code">${txid}</dd>
      </dl>
      <details class="receipt-sides">
        <summary>${e("information")}</summary>
        ${sides(view, "transactionFrom", inputs)} ${sides(view, "transactionTo", outputs)}
      </details>
      <div class="row">
        <button class="button" @click=${on.copy}>${icon("copy")}${e("copy")}</button>
        ${canShare ? html`<button class="button" @click=${on.share}>${icon("share-fat")}${e("share")}</button>` : nothing}
        <button class="button" @click=${on.explorer}>${icon("arrow-square-out")}${e("e13182")}</button>
      </div>
    </div>
  `;
}

function headline({ app, bill, e }: TemplateData<Data, "transactionview">, payment: Payment): Template {
  const { act, amount = 0, direction } = payment;
  const sign = { in: "+", out: "\u2212", change: "" }[direction];
  const sum = amount > 0 && `${sign}${app.platform.mp.coin(coinsOf(units(amount)), { suffix: " ZELT" })}`;
  const purpose = bill || purposeOf(payment, e);
  return html`<div>
    ${sum ? html`<p class="receipt-sum amount ${direction === "in" ? "amount-in" : ""}">${sum}</p>` : nothing}
    <p class="${sum || !act ? "" : "receipt-sum"}">${purpose === nothing && !sum ? e("paymentsOwn") : purpose}</p>
  </div>`;
}

function names(
  { e, zsdk }: TemplateData<Data, "transactionview">,
  title: "transactionFrom" | "transactionTo",
  addresses: readonly string[],
): Content {
  if (addresses.length === 0) return nothing;
  const one = (address: string) => {
    const form = zsdk.userInfo.getShortForm(address);
    return form.name
      ? html`<a href="${authorHref(form)}">${nameOf(form)}</a>`
      : html`<span class="code">${address}</span>`;
  };
  return html`<dt>${e(title)}</dt>
    <dd>
      ${addresses.length > NAMED ? e("manyCount", addresses.length) : addresses.map((address) => html`<div>${one(address)}</div>`)}
    </dd>`;
}

function sides(
  { e, zsdk }: TemplateData<Data, "transactionview">,
  title: "transactionFrom" | "transactionTo",
  all: readonly Side[],
) {
  if (all.length === 0) return nothing;
  const one = ({ address, coins }: Side) => {
    const form = zsdk.userInfo.getShortForm(address);
    const isPerson = form.name !== "";
    return html`
      <div class="list-row" role="listitem">
        <span class="avatar">${isPerson ? face(form) : icon("wallet")}</span>
        <span class="person-text">
          ${isPerson ? html`<a class="person-name" href="${authorHref(form)}"><span>${nameOf(form)}</span></a>` : nothing}
          <span class="code">${address}</span>
        </span>
        ${coins ? html`<span class="sum amount">${coins}</span>` : nothing}
      </div>
    `;
  };
  return html`<section>
    <h2 class="section-title">${e(title)}</h2>
    <div class="list" role="list">${all.map(one)}</div>
  </section>`;
}
