/**
 * Gives 1 ZELT to the wallet from which a server gives coins away. It goes in two pieces, so that the server can pay
 * two people at the same time. Earlier gifts that may still be on their way are told first, and a question that is
 * older than a gift in another tab pays nothing.
 */
import { COIN, coinsOf, units } from "../../../base/amounts";
import { makeid } from "../../../base/ids";
import { Scope } from "../../../base/scope";
import type { Screen } from "../../../frame/screen";
import { exclusively } from "../../../page/taking-turns";
import type { ManyOutputsPayment } from "../../../platform/money/many-outputs";
import type { ServerOrders } from "../../../platform/settings/server-orders";
import { html, nothing, type Content } from "../../../ui/html";
import { WALLETS } from "../captions";

interface Host {
  readonly screen: Pick<Screen<"system16">, "app" | "e" | "sdk" | "user" | "widgets">;
  readonly orders: Pick<ServerOrders, "ask" | "refresh" | "title">;
}

const GIFT = { secret: "", amount: units(COIN), outputs: 2, message: "" };

/** Settles when the person knows what has become of it. */
export async function giveTo(receiver: string, host: Host): Promise<void> {
  const { e, widgets } = host.screen;
  const scope = new Scope();
  try {
    const prepared = await prepare(receiver, host, scope);
    if (!prepared) return;
    const { latest, sending } = prepared;
    const { payment } = sending;
    if (payment.problem || payment.fee === undefined) return void widgets.sitemessage(payment.problem || e("e13230"));
    if (!(await host.orders.ask(question(receiver, payment.fee, host), "accent"))) return;
    const isPaid = await latest.follow(async () => {
      await payment.pay("refuse");
      return payment.outcome !== undefined;
    });
    if (isPaid === undefined) return void widgets.sitemessage(WALLETS.elsewhere);
    if (payment.outcome?.status === "sent") {
      sending.leave();
      tell(WALLETS.sent, host);
    } else if (payment.outcome) tell(wordsFor(sending, host), host);
    else widgets.sitemessage(payment.problem);
    await host.orders.refresh();
  } catch (error) {
    host.screen.app.platform.errorHandler(error);
  } finally {
    scope.close();
  }
}

interface Prepared {
  readonly latest: LatestGift;
  readonly sending: ManyOutputsPayment;
}

/** Answers nothing if the person leaves it at what they have paid before. */
async function prepare(receiver: string, host: Host, scope: Scope): Promise<Prepared | undefined> {
  const { e, sdk, widgets } = host.screen;
  for (;;) {
    const latest = new LatestGift(receiver, host);
    const sending = await sdk.wallet.sendmanyoutputs({ ...GIFT, receiver }, { scope, changed: () => {} });
    if (!sending.earlier && !sending.payment.outcome) return { latest, sending };
    const { amount, receiver: paid } = sending.about;
    const words = html`
      <div class="stack">
        <p>${wordsFor(sending, host)}</p>
        <dl class="facts">
          <dt>${e("wsreciever")}</dt>
          <dd class="code">${paid}</dd>
          ${
            amount === undefined
              ? nothing
              : html`<dt>${e("wsamount")}</dt>
                  <dd class="amount">${coins(amount, host)}</dd>`
          }
        </dl>
      </div>
    `;
    const answers = {
      header: e("splitEarlier"),
      btn1text: e("walletAnother"),
      btn1kind: "",
      btn2text: e("close"),
    } as const;
    const wantsAnother = await widgets.ask(words, answers);
    // The person knows now of a payment that has arrived. One that is on its way is told again the next time
    if (wantsAnother || sending.payment.outcome?.status === "sent" || !sending.payment.outcome) sending.leave();
    if (!wantsAnother) return undefined;
  }
}

function wordsFor({ payment: { outcome, problem } }: ManyOutputsPayment, { screen: { e } }: Host): string {
  if (!outcome) return problem;
  if (outcome.status === "sent") return e("wssuccessfully");
  return e(outcome.status === "waiting" ? "walletWaits" : "walletUnclear");
}

function question(receiver: string, fee: number, host: Host): Content {
  return html`
    <div class="stack">
      <p>${WALLETS.sending}</p>
      <p class="code">${receiver}</p>
      <p class="note">${WALLETS.fee}: <span class="amount">${coins(fee, host)}</span></p>
    </div>
  `;
}

function coins(amount: number, { screen: { app } }: Host): string {
  return `${app.platform.mp.coin(coinsOf(units(amount)), { precision: 8 })} ZELT`;
}

function tell(words: string, { orders, screen: { widgets } }: Host): void {
  widgets.dialog({ header: orders.title, html: words, btn1text: "OK", class: "one" });
}

/** Knows which gift this device has given an address last, in whatever tab. */
class LatestGift {
  readonly #name: string;
  readonly #storage: Screen["app"]["deviceStorage"];
  /** The latest gift before earlier ones were looked for: the question tells of those. */
  readonly #known: string | null;

  constructor(receiver: string, { screen: { app, user } }: Host) {
    this.#name = `gift ${user.address.value} ${receiver}`;
    this.#storage = app.deviceStorage;
    this.#known = this.#storage.getItem(this.#name);
  }

  /** Pays, one tab at a time. Answers nothing if there has been another gift since. */
  follow(pay: () => Promise<boolean>): Promise<boolean | undefined> {
    return exclusively(this.#name, async () => {
      if (this.#storage.getItem(this.#name) !== this.#known) return undefined;
      // Noted before the payment: if the page closes, nobody here learns what has become of it
      this.#storage.setItem(this.#name, makeid());
      const isPaid = await pay();
      if (!isPaid) this.#restore();
      return isPaid;
    });
  }

  #restore(): void {
    if (this.#known === null) this.#storage.removeItem(this.#name);
    else this.#storage.setItem(this.#name, this.#known);
  }
}
