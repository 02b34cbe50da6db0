/**
 * Sells the posts that an author writes only for people who pay: until when, what is missing for it, and one press.
 * After paying, people are led to follow the author.
 */
import { nameOf } from "../../cards/person";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { exactCoins } from "../../platform/money/exact-coins";
import { html, nothing } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { Purchase, type Offer } from "./purchase";
import { index, type Data } from "./templates";
import "../../ui/kit/bill.css";
import "../../ui/kit/choices.css";
import "../../ui/kit/fields.css";
import "../../ui/kit/money.css";
import "./index.css";

/** So many milliseconds people see that it has worked. */
const FAREWELL = 400;

export default nModule("getpaidsubscription", { create: (screen) => new SubscriptionWindow(screen), index });

class SubscriptionWindow {
  readonly #screen: Screen<"getpaidsubscription">;
  #opening: OpeningOf<"getpaidsubscription"> | undefined;
  #author = "";
  #purchase: Purchase | undefined;
  #isFollowing = false;
  #draw = () => {};

  constructor(screen: Screen<"getpaidsubscription">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("getpaidsubscription"), noButtons: true };
  }

  async getdata(opening: OpeningOf<"getpaidsubscription">): Promise<Data> {
    const { sdk, user, zsdk, Actions } = this.#screen.app;
    const { essenseData, hear, scope } = opening;
    const { address = "" } = essenseData;
    this.#opening = opening;
    this.#author = address;
    this.#isFollowing = false;
    if (!address || user.isItMe(address)) throw notShown();
    const purchase = new Purchase(this.#screen, address, {
      scope,
      changed: () => this.#draw(),
      paid: () => void this.#finish(),
    });
    this.#purchase = purchase;
    hear(sdk.paidsubscription.updatepaiddata, (author, status) => {
      if (author === this.#author) purchase.hear(status);
    });
    // Right after the start the queue doesn't know the account yet
    await Promise.allSettled([sdk.users.get([address], true), sdk.user.get(), Actions.prepare()]);
    if (!zsdk.userInfo.getmy()) throw notShown();
    return this.#dataOf(purchase);
  }

  async init({ draw, scope }: Started<"getpaidsubscription", Data>): Promise<void> {
    const purchase = this.#purchase;
    if (!purchase) return;
    const { iclbks, platform } = this.#screen;
    this.#draw = () => draw(this.#dataOf(purchase));
    scope.hear(platform.api.changed, () => this.#draw());
    scope.hear(iclbks, () => {
      if (purchase.status?.error) void purchase.load();
    });
    await purchase.load();
  }

  async #pay(event: Event): Promise<void> {
    event.preventDefault();
    const { e, widgets } = this.#screen;
    const purchase = this.#purchase;
    if (!purchase || purchase.isPaying) return;
    const { fee, offer } = purchase;
    if (!offer) return void widgets.sitemessage(e("getpaidsubscription_select_option"));
    // Only what has been seen with its fee is paid
    if (fee === undefined) return purchase.plan();
    if (await this.#ask(offer)) await purchase.pay(offer);
  }

  /** Asks before paying and following. Without an offer everything is paid, and the person only wants to follow. */
  async #ask(offer?: Offer): Promise<boolean> {
    const { e, user, widgets } = this.#screen;
    const me = user.address.value;
    const name = nameOf(this.#screen.zsdk.userInfo.getShortForm(this.#author));
    const acts = [
      ...(offer ? [e("getpaidsubscription_acceptQuestion_paid", { name, amount: exactCoins(offer.missing) })] : []),
      ...(this.#follows ? [] : [e("getpaidsubscription_acceptQuestion_subscribe", { name })]),
    ].map((act, place) => html`${place > 0 ? ", " : ""}${act}`);
    const until = offer?.given ? "getpaidsubscription_option_p" : "getpaidsubscription_until";
    const isSure = await widgets.ask(
      html`
        <p>${e("getpaidsubscription_acceptQuestion")}${acts}?</p>
        ${offer ? html`<p class="note">${e(until, this.#dayOf(offer.until))}</p>` : nothing}
      `,
      { btn1text: e("daccept"), ...(offer && { btn1kind: "accent" }) },
    );
    // Another account may have signed in while the question stood
    return isSure && me === user.address.value;
  }

  /** The network has the coins: now the author's posts may come to the reader. */
  async #finish(): Promise<void> {
    const { e, widgets } = this.#screen;
    const isDone = this.#follows || (await this.#follow());
    widgets.sitemessage(e("wssuccessfully"));
    widgets.successCheck();
    if (isDone) this.#opening?.scope.timeout(() => this.#screen.close(), FAREWELL);
  }

  async #follow(): Promise<boolean> {
    const { platform } = this.#screen;
    this.#isFollowing = true;
    this.#draw();
    try {
      await platform.api.actions.notificationsTurnOn(this.#author);
      return true;
    } catch (error) {
      platform.errorHandler(error);
      return false;
    } finally {
      this.#isFollowing = false;
      this.#draw();
    }
  }

  async #followOnly(): Promise<void> {
    if (this.#isFollowing || !(await this.#ask())) return;
    if (await this.#follow()) this.#opening?.scope.timeout(() => this.#screen.close(), FAREWELL);
  }

  readonly #on: Data["on"] = {
    again: () => void this.#purchase?.load(),
    choose: ({ key }) => this.#purchase?.choose(key),
    pay: (event) => void this.#pay(event),
    follow: () => void this.#followOnly(),
  };

  get #follows(): boolean {
    return this.#screen.platform.api.known(this.#author).follows;
  }

  readonly #dayOf = (date: Date): string => {
    const { tag } = this.#screen.localization;
    return new Intl.DateTimeFormat(tag, { dateStyle: "long" }).format(date);
  };

  #dataOf(purchase: Purchase): Data {
    return {
      author: this.#screen.zsdk.userInfo.getShortForm(this.#author),
      purchase,
      follows: this.#follows,
      isFollowing: this.#isFollowing,
      dayOf: this.#dayOf,
      on: this.#on,
    };
  }
}
