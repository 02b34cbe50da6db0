/**
 * For forms that pay, give or burn coins. One `OnePayment` is one payment, from the moment the form knows what it is to what has
 * become of it. Whoever wants to pay once more gets a new one.
 *
 *     const untold = new Untold<string>("boost", this.#screen);      // by a name of the form's own
 *     const payment = new OnePayment(this.#screen, {
 *       scope,
 *       changed: () => this.#draw(),
 *       untold: { add: (order) => untold.add(order, post.txid), remove: (order) => untold.remove(order) },
 *     });
 *     // When it opens: is one of an earlier visit still on its way, then it shows that
 *     for (const [order, txid] of untold.orders) if (txid === post.txid && (await payment.resume(order))) return;
 *
 *     const boost = new ContentBoost(post.txid);                     // or a `Transaction`, or whatever else costs coins
 *     boost.amount.set(coinsOf(amount));
 *     await payment.plan(boost);                                     // after each change; now `fee` or `problem` can be read
 *     await payment.pay("refuse");                                   // with the press; now there is an `outcome`, or a `problem`
 *
 * - With an `outcome` the form is done: "sent", "waiting" (it goes by itself) or "unclear" (it may have arrived). `paymentNews` has the words.
 *   Without one nothing was paid, `problem` says why, and the same form may be pressed again, also with another sum.
 * - `untold` finds a payment again whose tab was closed too soon. It keeps what the form needs to show it: for whom it was, and how much. Once
 *   somebody has read that it waits, and wants another one, `untold.remove(payment.order)` lets go of it.
 * - Where `resume` answers false, `problem` may still say that another payment has arrived in the place of that one. `plan` clears it, so show it in
 *   a message: `settled` is called then.
 * - A kind of act that never cost coins before needs its row in `queue/options.ts`: what it costs, and whom it pays or what it burns them for.
 * - Where what is paid has an id of its own, a shop's bill or the words of a comment, `sdk.orders` is enough.
 *
 * Why nobody pays twice: all presses of a form are one order, and of an order's acts only one can count (`queue/orders.ts`). What was refused
 * may still arrive, so a form goes on with the order of whichever form was refused for the same people or the same post (`unsettled.ts`).
 * Each act names the form that has pressed it and what it pays: so a form can tell its own payment from an earlier one that has arrived in its
 * place, and says that instead.
 */
import type { Units } from "../../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../../base/coded-error";
import { quickMark } from "../../base/fingerprints";
import { makeid } from "../../base/ids";
import { Scope } from "../../base/scope";
import type { Services } from "../../frame/services";
import type { Payload } from "../../payloads/payload";
import type OrdersService from "./orders.service";
import type { Order, Outcome } from "./orders.service";
import { isHurried } from "../../ui/deliberate";
import { isBeginning, isUnheard, orderFor, refusedOf, Unsettled, type Moment } from "./unsettled";
import { pressIn, textOf } from "./untold";

type Refusal = Extract<Outcome, { readonly status: "refused" }>;
/** The coins have gone, or will go by themselves. */
export type Held = Exclude<Outcome, Refusal>;

interface Host {
  readonly scope: Scope;
  changed(): void;
  /** Remembers the order from the press until it is settled, for `resume`. */
  readonly untold?: { add(order: string): void; remove(order: string): void };
  /** Settled at the first attempt or later: it was sent, or refused after all. */
  settled?(txid: string | undefined): void;
  /** `settled` also hears of one that is sent only after the form has gone. */
  readonly outlasts?: boolean;
}

/** A key that somebody has typed in has an address and orders of its own. */
export interface Payer extends Pick<Services, "localization" | "platform"> {
  readonly user: { readonly address: { readonly value: string } };
  readonly sdk: {
    readonly orders: Pick<OrdersService, "awaitCoins" | "estimate" | "find" | "findArrived" | "follow" | "pay">;
  };
}

/** For a payment it is no matter which of its own addresses an account has no coins on. */
const NO_COINS: readonly unknown[] = ["actions_noinputs", "actions_noinputs_on_address"];

/** Milliseconds that people need to read what they are told. A press before that belongs to a double click. */
const READING = 2000;
const LOOKS = 4;

export class OnePayment {
  /** The network's fee; missing until it is known. */
  fee: Units | undefined;
  /** Nothing that is known now holds it back. */
  isWorkedOut = false;
  /** Why nothing was paid, or what will hold it back. */
  problem = "";
  code: ErrorCode | undefined;
  isPaying = false;
  outcome: Held | undefined;

  readonly #services: Payer;
  readonly #host: Host;
  readonly #unsettled: Unsettled;
  readonly #form = makeid();
  /** The order may have been another form's: see `#goOnWithEarlier`. */
  #order = makeid();
  /**
   * The form that its acts name. One that shows a payment of an earlier visit goes on under the earlier form's name.
   */
  #mark = this.#form;
  /** The payment was pressed in an earlier visit. Whichever form has pressed it since, the person wants it once. */
  #isFound = false;
  #payload: Payload | undefined;
  /** Since when people can read what it costs. */
  #known = 0;
  /** The address that was signed in when the payment was planned. */
  #author: string | undefined;
  /** The content of the latest press: `contentOf` its payload. */
  #pressed = "";
  /** The order's acts that were refused, in this form or another. One of them may have arrived all the same. */
  readonly #refused = new Set<string>();
  /** When the order was noted before the latest press. */
  #before: Moment | undefined;
  /** When the form said that an earlier payment has arrived in the place of this one. */
  #toldOfEarlier = 0;

  constructor(services: Payer, host: Host) {
    this.#services = services;
    this.#host = host;
    this.#unsettled = new Unsettled(services);
  }

  /** By which `resume` finds it again, and knows it from what other forms have paid with the same order. */
  get order(): string {
    return textOf({ order: this.#order, form: this.#mark, content: this.#pressed });
  }

  /** Its payload may change until it is paid. */
  async plan(payload: Payload): Promise<void> {
    if (this.isPaying || this.outcome) return;
    this.#payload = payload;
    this.#toldOfEarlier = 0;
    this.#author = this.#services.user.address.value;
    this.fee = undefined;
    this.isWorkedOut = false;
    this.#explain(undefined);
    const { fee, failure } = await this.#services.sdk.orders
      .estimate(payload)
      .catch(() => ({ fee: undefined, failure: "network" as const }));
    // Somebody has written on, or pressed
    if (payload !== this.#payload || this.isPaying) return;
    // Where it couldn't be worked out, 0 would be a lie
    this.fee = failure === undefined ? fee : fee || undefined;
    this.isWorkedOut = failure === undefined;
    this.#known = performance.now();
    this.#explain(NO_COINS.includes(failure) ? "actions_noinputs_wallet" : failure);
    if (failure === "actions_inputs_not_updated") await this.#planOnceKnown(payload);
  }

  /** Plans anew by itself as soon as the account's coins are known. */
  async #planOnceKnown(payload: Payload): Promise<void> {
    const again = () => {
      if (payload === this.#payload && this.fee === undefined) void this.plan(payload);
    };
    await this.#services.sdk.orders.awaitCoins(again, this.#host.scope).catch(reportError);
  }

  /** A press while it is being paid, or afterwards, does nothing. */
  async pay(ifNotNow?: Order["ifNotNow"]): Promise<void> {
    const [payload, fee, author] = [this.#payload, this.fee, this.#author];
    if (!payload || fee === undefined || this.isPaying || this.outcome) return;
    if (Math.abs(Date.now() - this.#toldOfEarlier) < READING || isHurried(this.#known)) return;
    this.isPaying = true;
    this.#pressed = contentOf(payload);
    this.#explain(undefined);
    const outcome = await this.#goOnWithEarlier(payload)
      .then((insteadOf) => {
        this.#host.untold?.add(this.order);
        const options = { ...(ifNotNow && { ifNotNow }), ...(author !== undefined && { author }) };
        const press = { form: this.#mark, content: this.#pressed };
        return this.#services.sdk.orders.pay({ id: this.#order, payload, fee, press, insteadOf, ...options });
      })
      .catch((error: unknown): Outcome => ({ status: "refused", code: codeOf(error), error }));
    this.isPaying = false;
    // The outcome is that of an earlier press, which may still arrive: until that is known this one isn't begun
    const isHeldUp = outcome.status !== "refused" && outcome.status !== "sent" && !this.#isOwn(outcome);
    this.#take(isHeldUp ? { status: "refused", code: "network" } : outcome);
    await this.#follow();
    if (this.#host.outlasts) await this.#followBeyond();
  }

  /**
   * Goes on listening for `settled` when the form has closed. Nothing is noted here: the next form still finds the
   * payment, and tells of it.
   */
  async #followBeyond(): Promise<void> {
    if (!this.outcome || this.outcome.status === "sent") return;
    const scope = new Scope();
    const hear = (news: Outcome | undefined) => {
      if (news?.status !== "sent") return;
      scope.close();
      if (!this.#host.scope.closed || this.outcome?.status === "sent" || !this.#isOwn(news)) return;
      // Whoever has signed in since has paid nothing
      if (this.#author !== this.#services.user.address.value) return;
      this.outcome = news;
      this.#host.settled?.(news.txid);
    };
    await this.#services.sdk.orders.follow(this.#order, hear, scope).catch(reportError);
  }

  /**
   * Shows a payment of an earlier visit. Answers false when nothing came of it. With `payload`, what it would have
   * paid, it can then be pressed again as the same order.
   */
  async resume(known: string, payload?: Payload): Promise<boolean> {
    const { order, form, content } = pressIn(known);
    const outcome = await this.#services.sdk.orders.find(order);
    const note = this.#unsettled.get(order);
    const isRefused = !outcome || outcome.status === "refused";
    // While it is pressed again, nothing but the refusal before is known
    const isAgain = outcome?.actionId === "" || refusedOf(note).has(outcome?.actionId ?? "");
    // Another form has gone on with the order to pay something else, and tells what comes of that
    const isElsewhere = !isRefused && outcome.status !== "sent" && !isAgain && outcome.press?.content !== content;
    // Another form may just be pressing it again. This one does so itself when it knows what it would have paid
    const isOver =
      isRefused && (payload !== undefined || !note || !isBeginning(note, outcome)) && !isUnheard(note, outcome);
    if (isOver || isElsewhere) this.#host.untold?.remove(known);
    if (isElsewhere || (isRefused && !payload)) return false;
    [this.#order, this.#mark, this.#pressed, this.#isFound] = [order, form, content, true];
    this.#payload = payload ?? this.#payload;
    for (const act of refusedOf(note)) this.#refused.add(act);
    if (isRefused) {
      if (outcome?.actionId) this.#noteRefused(outcome.actionId);
      return false;
    }
    this.#take(outcome);
    if (!this.outcome) return false;
    await this.#follow();
    return true;
  }

  // Before the press is carried out: which order it belongs to

  /**
   * A refused payment may arrive all the same. So a form that pays some of the same people goes on with the earlier order: then only one of both
   * can count. Fails while that order is being pressed elsewhere. Answers all other orders that may still arrive.
   */
  async #goOnWithEarlier(payload: Payload): Promise<readonly string[]> {
    const outcomes = await this.#outcomesBefore(payload);
    // No `await` from here on: meanwhile another form might go on with the same order
    const outcome = outcomes.get(this.#order);
    const earlier = this.#unsettled.findFor(payload, outcomes);
    const note = this.#unsettled.get(earlier ?? "");
    const isRefused = this.#refused.size > 0;
    const isTaken = isRefused && !this.#isStillOwn(outcome);
    const isForOthers = this.#unsettled.isForOthers(this.#order, payload);
    const next = orderFor({
      own: isTaken ? "taken" : isRefused ? "refused" : "fresh",
      isUnclear: outcome?.status === "unclear",
      isForOthers,
      earlier: note && (isBeginning(note, outcomes.get(earlier ?? "")) ? "beginning" : "refused"),
    });
    if (next === "busy") throw new CodedError("actions_alreadySending");
    // The form's own order stays with the people or the post for which it was pressed
    if (next !== "own" && (isTaken || isForOthers)) this.#beginAnew();
    if (next === "earlier" && earlier !== undefined) this.#goOnWith(earlier, outcomes.get(earlier));
    const others = this.#unsettled.doubtfulFor(payload, outcomes).map(([id]) => id);
    this.#before = this.#unsettled.get(this.#order);
    this.#note(true);
    return others.filter((id) => id !== this.#order && outcomes.get(id)?.status !== "sent");
  }

  /** The outcomes of this order and of all that aren't settled. */
  async #outcomesBefore(payload: Payload): Promise<ReadonlyMap<string, Outcome | undefined>> {
    const { orders } = this.#services.sdk;
    const ids = [...new Set([...this.#unsettled.orders, this.#order])];
    const look = async () => new Map(await Promise.all(ids.map(async (id) => [id, await orders.find(id)] as const)));
    const outcomes = await look();
    const doubtful = this.#unsettled.doubtfulFor(payload, outcomes);
    if (doubtful.length < 2) return outcomes;
    // It goes on with one of them and spends a coin of each other, so whether any has arrived has to be known before
    const found = await Promise.all(doubtful.map(async ([id]) => [id, await orders.findArrived(id)] as const));
    return new Map([...(await look()), ...found.filter(([, outcome]) => outcome?.status === "sent")]);
  }

  /**
   * Another form may have gone on with this one's order. While it is at it, the order is no longer this one's. Once it has been told what came
   * of it, nothing is noted any more: then this one still has to hear whether its own attempt has arrived, or the other's in its place.
   */
  #isStillOwn(outcome: Outcome | undefined): boolean {
    const note = this.#unsettled.get(this.#order);
    if (note) return note.form === this.#form;
    return outcome?.status === "refused" || this.#refused.has(outcome?.actionId ?? "");
  }

  #beginAnew(): void {
    this.#order = makeid();
    this.#mark = this.#form;
    this.#isFound = false;
    this.#refused.clear();
  }

  #goOnWith(order: string, outcome: Outcome | undefined): void {
    this.#order = order;
    this.#isFound = false;
    // The latest may have been refused while no form was open
    for (const act of [outcome?.actionId ?? "", ...refusedOf(this.#unsettled.get(order))]) this.#refused.add(act);
  }

  // Afterwards: what has become of it

  /** It may still be sent while somebody looks, or be refused after all. */
  async #follow(): Promise<void> {
    const { status } = this.outcome ?? {};
    if (status !== "waiting" && status !== "unclear") return;
    const order = this.#order;
    const hear = (news: Outcome | undefined) => {
      // `pay` takes the outcome of its own press; and once this order is refused, another form may go on with it
      if (!news || order !== this.#order || this.isPaying) return;
      if (this.outcome || this.#refused.has(news.actionId ?? "")) this.#take(news);
    };
    await this.#services.sdk.orders.follow(order, hear, this.#host.scope).catch(reportError);
  }

  #take(outcome: Outcome): void {
    if (outcome.status === "refused") return this.#takeRefusal(outcome);
    const txid = outcome.status === "sent" ? outcome.txid : undefined;
    if (txid !== undefined && !this.#isOwn(outcome)) return this.#tellOfEarlier();
    if (outcome.status === this.outcome?.status) return;
    this.outcome = outcome;
    if (txid !== undefined) this.#forget();
    this.#explain(undefined);
    if (txid !== undefined) this.#host.settled?.(txid);
  }

  #takeRefusal({ actionId, code, error }: Refusal): void {
    this.outcome = undefined;
    // Without an act the order may belong to another form
    if (actionId || this.#unsettled.get(this.#order)?.form === this.#form)
      // With "actions_needsAccount" nothing was sent, so the note keeps the time of the attempt before
      this.#noteRefused(actionId, code === "actions_needsAccount" ? this.#before : undefined);
    if (!this.#host.scope.closed) this.#host.untold?.remove(this.order);
    this.#explain(code, error);
    this.#host.settled?.(undefined);
  }

  /** An earlier payment has arrived in the place of this one, which can be paid as an order of its own now. */
  #tellOfEarlier(): void {
    this.outcome = undefined;
    this.#forget();
    this.#beginAnew();
    this.#toldOfEarlier = Date.now();
    this.#explain("walletEarlier");
    this.#host.settled?.(undefined);
  }

  /**
   * Whether it is the outcome of this form's press, with what stands in the form now. Any other was paid before the
   * person wrote another sum or receiver, or in another form: they may want the same once more.
   */
  #isOwn({ press }: Outcome): boolean {
    return press?.content === this.#pressed && (press.form === this.#mark || this.#isFound);
  }

  #noteRefused(act: string | undefined, since?: Moment): void {
    if (act) this.#refused.add(act);
    if (this.#payload) return this.#note(false, since);
    // The payment is of an earlier visit. If the note has this refusal already, another form may just be pressing it again
    const note = this.#unsettled.get(this.#order);
    if (!act || !note || refusedOf(note).has(act)) return;
    this.#unsettled.add(this.#order, undefined, { ...note, isPress: false, refused: [...this.#refused] });
  }

  #note(isPress = false, { time, height = 0 }: Moment = this.#unsettled.now): void {
    if (!this.#payload) return;
    // An account that was signed in since has notes of its own
    if (this.#author !== undefined && this.#author !== this.#services.user.address.value) return;
    const note = { form: this.#form, isPress, refused: [...this.#refused], time, height };
    this.#unsettled.add(this.#order, this.#payload, note);
  }

  /**
   * Removes the payment's notes, as the person hears what came of it. If the form was closed, they hear it in the next.
   */
  #forget(): void {
    if (this.#host.scope.closed) return;
    const order = this.#order;
    this.#unsettled.remove(order);
    // A page that goes sooner has told nobody. The form itself may close at once
    onceRead(() => this.#host.untold?.remove(order));
  }

  #explain(code: ErrorCode | undefined, error?: unknown): void {
    const { localization, platform } = this.#services;
    this.code = code;
    // A node's own words are in the error
    const cause = codeOf(error) === code ? error : code;
    this.problem = code === undefined ? "" : platform.errorHandlerSimple(cause) || localization.e("e13230");
    this.#host.changed();
  }
}

/**
 * Tells payments apart: the same coins for the same people or post are one. Of a boost only the queue's record has the
 * amount. A lock's script changes with each block.
 */
function contentOf(payload: Payload): string {
  return quickMark(JSON.stringify({ ...payload.export(true), script: undefined }));
}

/** Once the news has stood long enough in a page that is in sight. */
function onceRead(work: () => void): void {
  let left = LOOKS;
  const timer = setInterval(() => {
    // Some pay without a page
    if ((globalThis.document as Document | undefined)?.hidden) return;
    left -= 1;
    if (left > 0) return;
    clearInterval(timer);
    work();
  }, READING / LOOKS);
}
