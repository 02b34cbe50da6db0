/** One transaction of the chain: whose coins went where. One that is on its way is waited for. */
import { coinsOf, unitsOf, units } from "../../base/amounts";
import { authorHref, face, nameOf } from "../../cards/person";
import { siteOf } from "../../frame/links";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import type { TransactionRecord } from "../../net/wire/records";
import { copycleartext } from "../../page/clipboard";
import { html, icon, nothing, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import type { TransactionOptions } from "./options";
import "../../ui/kit/money.css";
import "../../ui/kit/figures.css";

interface Side {
  readonly address: string;
  readonly coins: string;
}
interface Data {
  readonly txid: string;
  readonly transaction: TransactionRecord | undefined;
  readonly message: string;
  readonly inputs: readonly Side[];
  readonly outputs: readonly Side[];
  readonly look: "waits" | "nothing" | "shown" | "hidden";
  readonly canShare: boolean;
  readonly on: Readonly<Record<"again" | "copy" | "share", () => void>>;
}

const PAUSE = 10_000;
const MOST = 10;

export default nModule("transactionview", { create: (screen) => new TransactionScreen(screen), index });

class TransactionScreen {
  readonly #screen: Screen<"transactionview">;
  #options: TransactionOptions = {};
  #txid = "";
  #transaction: TransactionRecord | undefined;
  #message = "";
  #look: Data["look"] = "waits";
  #asked = 0;
  /** Only the latest question counts. */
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
      sdk.transactions.getOpreturn(found).then((message) => (this.#message = message)),
    ]).catch(() => {});
    this.#transaction = found;
    this.#look = "shown";
    this.#draw();
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  get #data(): Data {
    const { app, e, nav, widgets, platform } = this.#screen;
    const { vin = [], vout = [] } = this.#transaction ?? {};
    const coins = (sum: number) => platform.mp.coin(coinsOf(units(sum)), { precision: 8 });
    const sums = new Map<string, number>();
    for (const { address = "", value = 0 } of vin) sums.set(address, (sums.get(address) ?? 0) + unitsOf(value));
    return {
      txid: this.#txid,
      transaction: this.#transaction,
      message: this.#message,
      inputs: [...sums].map(([address, sum]) => ({ address, coins: sum > 0 ? coins(sum) : "" })),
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
  const { app, canShare, e, inputs, look, message, on, outputs, transaction, txid } = view;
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
      ${sides(view, "transactionFrom", inputs)} ${sides(view, "transactionTo", outputs)}
      <dl class="facts">
        ${
          message
            ? html`<dt>${e("wdmessage")}</dt>
                <dd dir="auto">${message}</dd>`
            : nothing
        }
        <dt>${e("paymentsDate")}</dt>
        <dd>${time}</dd>
        <dt>${e("transactionConfirmations")}</dt>
        <dd>${confirmations.toLocaleString(app.localization.tag)}</dd>
        <dt>${e("transactionId")}</dt>
        <dd class="code">${txid}</dd>
      </dl>
      <div class="row">
        <button class="button" @click=${on.copy}>${icon("copy")}${e("copy")}</button>
        ${canShare ? html`<button class="button" @click=${on.share}>${icon("share-fat")}${e("share")}</button>` : nothing}
      </div>
    </div>
  `;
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
