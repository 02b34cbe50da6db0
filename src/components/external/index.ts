/**
 * Does what another site asks for: a payment or a sign-in. What the link says is shown in full, and nothing happens
 * without a press.
 */
import { coinsOf } from "../../base/amounts";
import { codeOf } from "../../base/coded-error";
import { codeForm, hexForm } from "../../base/request-links";
import { siteOf } from "../../frame/links";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { isLocked } from "../../net/locked-output";
import type { TransactionRecord } from "../../net/wire/records";
import { copycleartext } from "../../page/clipboard";
import { openTab } from "../../page/tabs";
import { rifticker } from "../../page/ticker";
import { messageOf } from "../../records/transaction-words";
import type { ExternalRequest } from "../../platform/money/outside-requests";
import { focused } from "../../ui/focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { Paying } from "./paying";
import { pageOf, signIn, signInPage } from "./seller";
import { index, type Data } from "./templates";
import "../../ui/kit/bill.css";
import "../../ui/kit/money.css";
import "./index.css";

/** Letters that a QR code has room for. */
const LONGEST_CODE = 2331;

export default nModule("external", { create: (screen) => new OutsideRequest(screen), index });

class OutsideRequest {
  readonly #screen: Screen<"external">;
  readonly clearparameters = ["ext", "etxid"];
  #request: ExternalRequest | undefined;
  #paying: Paying | undefined;
  #busy = false;
  #paidOn = "";
  #problem = "";
  #qr = "";
  /** Where a site wants to go on after the sign-in. */
  #next = "";
  #shown = "";
  #started: Started<"external", Data> | undefined;

  constructor(screen: Screen<"external">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { e } = this.#screen;
    const header = e(this.#request?.action === "auth" ? "authHeading" : "pay");
    const height = this.#screen.app.mobileview ? " maxheight" : "";
    return { class: `externalwnd normalizedmobile${height}`, header, noButtons: true };
  }

  async getdata({ essenseData: { request, time }, scope, stands }: OpeningOf<"external">): Promise<Data> {
    const { nav, redirect } = this.#screen;
    if (!request) {
      if (stands === "page") await redirect("index");
      throw notShown();
    }
    this.#request = request;
    this.#problem = this.#qr = this.#shown = this.#next = "";
    this.#busy = false;
    const claimed = new URLSearchParams(nav.get.href().split("?")[1]).get("etxid") ?? "";
    const draw = () => this.#draw();
    this.#paying =
      request.action === "pay" ? new Paying(this.#screen, request, { scope, draw, claimed, time }) : undefined;
    return this.#data;
  }

  init(started: Started<"external", Data>): void {
    const { Actions } = this.#screen;
    this.#started = started;
    started.scope.own(Actions.on("change", () => this.#draw()));
    void this.#paying?.start().catch(reportError);
  }

  #draw(): void {
    this.#started?.draw(this.#data);
    rifticker.add(() => this.#showTransaction());
  }

  /** Shows the transaction of the payment that was made. One that a link only claims is checked first. */
  #showTransaction(): void {
    const { txid: own, claimed, isPaid } = this.#paying ?? {};
    const place = this.#started?.el.querySelector<HTMLElement>(".external-transaction");
    const txid = own ?? claimed ?? "";
    // The bill is shown again, which has no place for it
    if (!place) this.#shown = this.#paidOn = "";
    if (!place || !isPaid || this.#shown === txid) return;
    this.#shown = txid;
    if (own) void this.#showDate(own).catch(() => {});
    const verify = own ? {} : { verify: (record: TransactionRecord) => this.#isTrue(record) };
    void this.#screen.embed("transactionview", place, { txid, checkauto: true, ...verify }).catch(() => {});
  }

  /** Says when it was paid: a code on a counter may have been paid yesterday, and not yet today. */
  async #showDate(txid: string): Promise<void> {
    const date = await this.#dateOf(txid);
    if (this.#shown !== txid) return;
    this.#paidOn = date;
    this.#draw();
  }

  async #dateOf(txid: string): Promise<string> {
    const { localization, zsdk } = this.#screen;
    const { nTime } = await zsdk.transaction.load(txid);
    return new Date(nTime * 1000).toLocaleString(localization.tag, {
      dateStyle: "long",
      timeStyle: "short",
      hourCycle: "h23",
    });
  }

  #isTrue(transaction: TransactionRecord): boolean {
    const plain = transaction.vout.filter((output) => !isLocked(output));
    const outputs = plain.map(({ scriptPubKey: { addresses }, value }) => ({
      address: addresses.length === 1 ? addresses[0] : undefined,
      value,
    }));
    const isTrue = this.#paying?.pays(outputs, messageOf(transaction)) === true;
    if (!isTrue) this.#problem = this.#screen.e("noMatchingPayment");
    this.#draw();
    return isTrue;
  }

  async #signIn(): Promise<void> {
    const { close, e, platform, user, widgets } = this.#screen;
    const request = this.#request;
    if (request?.action !== "auth" || this.#busy) return;
    this.#busy = true;
    this.#problem = "";
    this.#draw();
    try {
      const signature = await user.signature(`auth:${request.host}`);
      const page =
        request.c_url_type === "redirect" ? signInPage(request, signature) : await signIn(request, signature);
      // Somebody who has closed the window meanwhile doesn't want to go there
      if (this.#started?.scope.closed || this.#request !== request) return;
      widgets.successCheck();
      if (this.#leaveTo(page)) return close();
      this.#next = page;
    } catch (error) {
      const code = codeOf(error);
      this.#problem = code === "noredirect" ? e("signInRefused") : platform.errorHandlerSimple(code) || String(code);
    }
    this.#busy = false;
    this.#draw();
  }

  /** Opens a page of the site. Answers false if the browser would stop that: tabs open only soon after a press. */
  #leaveTo(address: string): boolean {
    const { browser } = this.#screen.app.shell.plugins;
    const { userActivation } = navigator as Partial<Navigator>;
    if (browser) browser.open(address, "_system");
    else if (userActivation?.isActive === false) return false;
    else openTab(address);
    return true;
  }

  /**
   * Asks before the same is paid once more, and says when it was paid last: somebody may only doubt whether they have
   * paid.
   */
  async #payAgain(): Promise<void> {
    const { e, platform, widgets } = this.#screen;
    const paying = this.#paying;
    if (!paying || this.#busy) return;
    this.#busy = true;
    try {
      await paying.findLatest();
      const { txid } = paying;
      if (!txid) return;
      const isWanted = await widgets.ask(e("payAgainQuestion", await this.#dateOf(txid)), { btn1text: e("payAgain") });
      if (isWanted && paying === this.#paying && paying.txid === txid) await paying.again();
    } catch (error) {
      platform.errorHandler(error);
    } finally {
      if (paying === this.#paying) this.#busy = false;
    }
  }

  async #pay(): Promise<void> {
    const paying = this.#paying;
    await paying?.pay();
    if (!paying?.txid) return;
    // The pressed button is gone, and the focus with it. Otherwise the next key could lead to paying again
    rifticker.add(() => {
      const news = this.#started?.el.querySelector<HTMLElement>(".external-paid");
      const place = focused();
      if (news && (!place || place.contains(news))) news.focus();
    });
  }

  async #copy(): Promise<void> {
    const { e, widgets } = this.#screen;
    if (await copycleartext(this.#paying?.request.address ?? "")) widgets.sitemessage(e("waddresswascop"));
  }

  async #share(): Promise<void> {
    const { app, nav } = this.#screen;
    const { request, shipping, txid } = this.#paying ?? {};
    if (!request) return;
    const { original } = request;
    // The link names the cost of the shipping, so that others find the payment right
    const href = txid
      ? `index?ext=${hexForm({ ...original, ...(shipping && { sv: coinsOf(shipping) }) })}&etxid=${txid}`
      : `index?ext=${hexForm(original)}`;
    const essenseData = { url: `${siteOf(app.options)}/${href}`, notincludedRef: true };
    await nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
  }

  /** What a QR code of the request holds. */
  get #code(): string {
    const { original = {} } = this.#paying?.request ?? {};
    return `${siteOf(this.#screen.app.options)}/index?ext=${codeForm(original)}`;
  }

  get #data(): Data {
    const { close } = this.#screen;
    return {
      request: this.#request ?? { action: "unknown", hash: "" },
      paying: this.#paying,
      isBusy: this.#busy,
      problem: this.#problem,
      paidOn: this.#paidOn,
      qr: this.#qr,
      hasQr: this.#code.length <= LONGEST_CODE,
      next: this.#next,
      on: {
        close: () => close(),
        copy: () => void this.#copy(),
        pay: () => void this.#pay(),
        signIn: () => void this.#signIn(),
        share: () => void this.#share(),
        again: () => void this.#payAgain(),
        qr: () => {
          this.#qr = this.#qr ? "" : this.#code;
          this.#draw();
          // On phones the code stands below the window's edge
          rifticker.add(() => this.#started?.el.querySelector(".qr")?.scrollIntoView({ block: "nearest" }));
        },
        seller: () => {
          if (!this.#paying) return;
          if (this.#leaveTo(pageOf(this.#paying.sale, this.#paying.entry))) this.#paying.told();
        },
      },
    };
  }
}
