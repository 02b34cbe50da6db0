/**
 * The wallet: what somebody has, where it went, and the way to send and to get coins. Other screens open it for a
 * payment alone.
 */
import type { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { rifticker } from "../../page/ticker";
import { showPayment } from "../../platform/money/payment-news";
import { orderOf, type KnownRequest } from "../../platform/money/payments.service";
import { loadPrices, priceOf } from "../../platform/money/prices";
import { focused } from "../../ui/focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { canGetCoins } from "./getting";
import { addressesOf, balanceOf, LABELS, type GroupId } from "./groups";
import { Locking } from "./locking";
import type { WalletOptions } from "./options";
import { Receiving } from "./receiving";
import { Sending } from "./sending";
import { index, TITLES, type Data, type Task } from "./templates";
import "../../ui/kit/money.css";
import "../../ui/kit/figures.css";
import "./index.css";

const GROUPS: readonly GroupId[] = ["total", "tsrnwallet", "wallet"];
/**
 * Tasks that an address may name. Old addresses also name others, which are screens of their own now or aren't offered.
 */
const TASKS: ReadonlyMap<string | undefined, Task> = new Map([
  ["send", "send"],
  ["recieve", "receive"],
  ["buy", "buy"],
  ["stake", "stake"],
]);

export default nModule("wallet", { create: (screen) => new Wallet(screen), index });

class Wallet {
  readonly #screen: Screen<"wallet">;
  readonly clearparameters = ["action"];
  #options: WalletOptions = {};
  /** The form was filled in by the page's address: somebody else may have written it. */
  #isFromLink = false;
  #stands: OpeningOf["stands"] = "page";
  #task: Task | undefined;
  #sending: Sending | undefined;
  #step: Sending["step"] = "form";
  #receiving: Receiving | undefined;
  #purchase: Data["purchase"];
  #locking: Locking | undefined;
  #earned: Data["earned"] = [];
  #paid: Data["paid"] = [];
  /** US dollars for a coin; 0 where nobody knows. */
  #price = 0;
  #started: Started<"wallet", Data> | undefined;

  constructor(screen: Screen<"wallet">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const isOther = this.#task && this.#task !== "send" && this.#task !== "receive";
    const header = this.#screen.e(this.#isSimple && isOther ? TITLES[this.#task ?? "buy"] : "rwallet");
    // A single form needs no more room than it takes
    const height = this.#isSimple && !this.#screen.app.mobileview ? "" : " maxheight";
    return { class: `walletwnd normalizedmobile${height}`, header, noButtons: true };
  }

  getdata({ essenseData, parameters, scope, stands }: OpeningOf<"wallet">): Data {
    // Whoever opens the wallet for something has nothing to do with the address of the page around it
    const link = essenseData.action === undefined ? parameters : {};
    const { address, amount, message } = link;
    // Older links name only whom to pay
    const action = link["action"] ?? (address ? "send" : undefined);
    this.#isFromLink = action === "send" && Boolean(address || amount || message);
    const linked = action ? { ...(address && { address }), ...(message && { message }) } : {};
    this.#options = { ...linked, ...essenseData };
    this.#stands = stands;
    this.#earned = this.#paid = [];
    const draw = () => this.#draw();
    this.#sending = new Sending(
      this.#screen,
      { ...linked, ...(action && amount && { amount }), ...essenseData },
      scope,
      {
        draw,
        sent: (txid) => {
          essenseData.sendclbk?.({ txid });
          if (this.#isSimple) this.#goOn(txid);
        },
      },
    );
    this.#step = "form";
    this.#receiving = new Receiving(this.#screen, scope, draw);
    this.#task = TASKS.get(essenseData.action ?? action) ?? (this.#isSimple ? "send" : undefined);
    this.#purchase = undefined;
    if (essenseData.action === "crowdfunding") void this.#openPurchase(scope).catch(reportError);
    if (essenseData.action === "htls") this.#openLocking(essenseData.htls ?? "", scope);
    return this.#data;
  }

  async init(started: Started<"wallet", Data>): Promise<void> {
    const { app, Actions, errors, sdk, user } = this.#screen;
    const { el, scope } = started;
    this.#started = started;
    const draw = () => this.#draw();
    const follow = () => {
      draw();
      if (!this.#isSimple) void this.#listPaid();
    };
    scope.own(Actions.on("change", follow));
    scope.hear(errors.clbks, draw);
    scope.hear(sdk.newmaterials.clbks.update, draw);
    // Draws what came while the window was opening
    draw();
    // No notice has told of coins that came or went while the page was being loaded
    void Actions.getCurrentAccount()
      ?.updateUnspents(0)
      .catch(() => {});
    if (this.#task === "receive") void this.#receiving?.start();
    if (!this.#isSimple || this.#task === "send")
      void this.#sending?.resume(this.#isSimple ? this.#options.address : undefined).then((isFound) => {
        if (isFound) this.#task = "send";
        draw();
      }, reportError);
    if (this.#isSimple) return;
    void sdk.addresses.prove().then(draw);
    void this.#listPaid();
    if (!app.zeltdisable) void this.#findPrice();
    const place = el.querySelector<HTMLElement>(".wallet-history");
    const options = { addresses: addressesOf(this.#screen, "total"), preview: true };
    if (place) void this.#screen.embed("transactionslist", place, options).catch(() => {});
    const prices = el.querySelector<HTMLElement>(".wallet-prices");
    // Without a column for them the prices are hidden here: the account's hub shows them
    if (prices?.checkVisibility()) void this.#screen.embed("staking", prices, {}).catch(() => {});
    void sdk.user
      .getaccountearning(user.address.value)
      .then((figures) => {
        this.#earned = Object.entries(figures).filter(([, coins]) => coins > 0);
        draw();
      })
      .catch(() => {});
  }

  /**
   * Ends a wallet that was opened for a payment alone. The person doesn't see the window any more, so a message says
   * that the coins are sent.
   */
  #goOn(txid: string): void {
    const { answer, app, e, widgets } = this.#screen;
    const action = { text: e("gototransaction"), do: () => showPayment(app, txid) };
    widgets.sitemessage(e("wssuccessfully"), { action });
    answer({ txid });
  }

  async #findPrice(): Promise<void> {
    const prices = await loadPrices(this.#screen).catch(() => ({}));
    this.#price = priceOf(prices, "USD");
    this.#draw();
  }

  async #listPaid(): Promise<void> {
    const { orders, payments } = this.#screen.sdk;
    const known = await payments.get().catch(() => []);
    const look = async (request: KnownRequest) => {
      const outcome = await orders.find(orderOf(request.info, request.time)).catch(() => undefined);
      return { ...request, isLost: outcome?.status === "refused" };
    };
    this.#paid = await Promise.all(known.map(look));
    this.#draw();
  }

  /** Opens the purchase at the exchange desk. Its code is loaded only for this. */
  async #openPurchase(scope: Scope): Promise<void> {
    this.#task = "deal";
    const [{ Purchase }, { purchasePanel }] = await Promise.all([import("./purchase"), import("./purchase-templates")]);
    const purchase = new Purchase(this.#screen, scope, () => this.#draw());
    this.#purchase = () => purchasePanel(this.#screen.e, purchase);
    await purchase.start();
  }

  /**
   * Opens a locked transfer. No address leads here, only other code does: nothing in the application gets such coins
   * out again.
   */
  #openLocking(post: string, scope: Scope): void {
    this.#task = "lock";
    const host = { draw: () => this.#draw(), sent: (txid: string) => this.#isSimple && this.#goOn(txid) };
    this.#locking = new Locking(this.#screen, post, scope, host);
    void this.#locking.load();
  }

  get #isSimple(): boolean {
    return this.#options.simple === true || this.#options.api === true;
  }

  #draw(): void {
    this.#started?.draw(this.#data);
    const { step = "form" } = this.#sending ?? {};
    if (step === this.#step) return;
    this.#step = step;
    rifticker.add(() => this.#showTask());
  }

  /**
   * Scrolls to the beginning of the task. The button that led here is often gone, and the focus with it: people who
   * hear the page go on at what has happened.
   */
  #showTask(): void {
    const task = this.#started?.el.querySelector<HTMLElement>(".wallet-task");
    task?.scrollIntoView({ block: "nearest" });
    const news = task?.querySelector<HTMLElement>("[role=status] > p");
    const present = focused();
    if (!present || present === task) (news ?? task)?.focus({ preventScroll: true });
  }

  #turnTo(task: Task | undefined): void {
    const opener = this.#started?.el.querySelector<HTMLElement>('.balance-buttons [aria-pressed="true"]');
    this.#task = task;
    if (task === "receive") void this.#receiving?.start();
    // A payment that isn't settled yet stays in sight, or somebody would make it again
    if (task === "send" && this.#sending?.payment.outcome?.status === "sent") this.#sending.again();
    // Whoever turned away from a payment has to look at it again: it doesn't come back with the button that sends it
    if (task !== "send" && this.#sending?.step === "plan") this.#sending.back();
    this.#draw();
    rifticker.add(() => {
      this.#showTask();
      if (task === "send") this.#sending?.form.control("reciever")?.focus();
      if (!task && !focused()) opener?.focus();
    });
  }

  get #data(): Data {
    const { app, e, nav, sdk, user, widgets, Actions } = this.#screen;
    const balances = GROUPS.map((id) => {
      const addresses = addressesOf(this.#screen, id);
      return { id, name: e(LABELS[id]), ...balanceOf(this.#screen, addresses) };
    });
    const single = (address: string) => ({ address, coins: balanceOf(this.#screen, [address]).actual });
    return {
      balances,
      price: this.#price,
      isKnown: Boolean(Actions.getCurrentAccount()?.unspents.updated),
      isOffline: app.errors.connection(),
      account: single(user.address.value),
      wallet: user.wallet.map(({ address }) => single(address)),
      earned: this.#earned,
      paid: this.#paid,
      isSimple: this.#isSimple,
      isPage: this.#stands === "page",
      isFromLink: this.#isFromLink,
      canGet: canGetCoins(app),
      purchase: this.#purchase,
      locking: this.#locking,
      task: this.#task,
      sending: this.#sending,
      receiving: this.#receiving,
      on: {
        turnTo: (task) => this.#turnTo(task),
        scan: () => void nav.api.load({ id: "qrscanner", inWnd: true, history: true }).catch(() => {}),
        copy: (address) =>
          void copycleartext(address).then((isCopied) => isCopied && widgets.sitemessage(e("waddresswascop"))),
        add: () =>
          void sdk.addresses
            .add()
            .then(() => Actions.getCurrentAccount()?.loadUnspents())
            .catch(() => {})
            .finally(() => this.#draw()),
        open: ({ info, time }) => void sdk.external.open(info.hash, time).catch(reportError),
        forget: (hash) => void sdk.payments.remove(hash).then(() => this.#listPaid()),
      },
    };
  }
}
