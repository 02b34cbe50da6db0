/**
 * A payment from the moment a screen knows what it is to what has become of it: what the network takes, the press, and news of what wasn't
 * clear at once. The wallet's form and the windows for gifts and for payments to many have one each. It is one order, however often it is
 * pressed:
 *
 *     const payment = new OnePayment(this.#screen, { scope, changed: () => this.#draw() });
 *     await payment.plan(Transaction.to([{ address, amount }], [from]));   // now `fee` or `problem` says what there is to know
 *     await payment.pay();                                                 // now `outcome` stands, or `problem` says why nothing was paid
 */
import type { Units } from "../../base/amounts";
import { CodedError, codeOf, type ErrorCode } from "../../base/coded-error";
import { quickMark } from "../../base/fingerprints";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import type { Services } from "../../frame/services";
import { openDeviceStorage } from "../../page/device-storage";
import type { Transaction } from "../../payloads/transfer";
import { HOUR, MINUTE } from "../../queue/host";
import type OrdersService from "./orders.service";
import type { Order, Outcome } from "./orders.service";
import { Untold } from "./untold";

/** The coins have gone, or will go by themselves. */
export type Held = Exclude<Outcome, { readonly status: "refused" }>;

interface Host {
  readonly scope: Scope;
  changed(): void;
  /** Remembers the order from the press until it is settled, for `resume`. */
  readonly untold?: { add(order: string): void; remove(order: string): void };
  /** Settled at the first attempt or later: it was sent, or refused after all. */
  settled?(txid: string | undefined): void;
  /** Where the coins aren't those of who is signed in. */
  readonly orders?: Pick<OrdersService, "estimate" | "find" | "follow" | "pay">;
}

type App = Pick<Services, "localization" | "platform" | "sdk" | "user">;

/** For a payment it is no matter which of its own addresses an account has no coins on. */
const NO_COINS: readonly unknown[] = ["actions_noinputs", "actions_noinputs_on_address"];

/** An order from the press until it has arrived. */
interface Pressed {
  /** The form that has it. Once another one has gone on with it, it is no longer the first one's. */
  readonly form: string;
  /** Milliseconds since 1970. */
  readonly time: number;
  /** It was noted with a press, not with a refusal. */
  readonly isPress: boolean;
  /** What was pressed last. */
  readonly pressed?: string;
  /** Everybody whom it may pay. Older notes name only the latest. */
  readonly receivers: string | readonly string[];
  /** Its acts that were refused, and what they would have paid. Older notes leave that out. */
  readonly refused: readonly (string | readonly [act: string, payment: string])[];
}

/** Later nothing of a refused payment turns up, and who pays the same people means another one. */
const DOUBTFUL = 24 * HOUR;
/** So long after a press the network may still be asked about the attempts before it. */
const BEGINNING = 2 * MINUTE;

/** Nobody has read sooner what they are told: a press until then is the other half of a double one. */
const READING = 2000;

/** Stands for what an act would have paid when nobody knows that any more. */
const ANOTHER = "another";

const storage = openDeviceStorage(() => localStorage);

export class OnePayment {
  readonly #services: App;
  readonly #host: Host;
  readonly #unsettled: Untold<Pressed>;
  readonly #form = makeid();
  #order = makeid();
  #payload: Transaction | undefined;
  /** Whoever was signed in when it was planned. Where the coins aren't theirs, `orders` knows whose they are. */
  #author: string | undefined;
  /** What was paid with the latest press. */
  #pressed = "";
  /** Attempts that were refused, and what they would have paid. One of them may have arrived all the same. */
  readonly #refused = new Map<string, string>();
  /** Those of them that were pressed in another form. Whoever has opened this one since may want the same once more. */
  readonly #others = new Set<string>();
  /** What the network takes; missing until it is known. */
  fee: Units | undefined;
  /** Nothing that is known now holds it back. */
  isWorkedOut = false;
  /** Why nothing was paid, or what will hold it back. */
  problem = "";
  code: ErrorCode | undefined;
  isPaying = false;
  outcome: Held | undefined;
  /** When it said that an earlier one has arrived instead. */
  #toldOfEarlier = 0;

  constructor(services: App, host: Host) {
    this.#services = services;
    this.#host = host;
    this.#unsettled = new Untold("unsettled", services, storage);
  }

  /** By which `resume` finds it again. */
  get order(): string {
    return this.#order;
  }

  /** Its payload may change until it is paid. */
  async plan(payload: Transaction): Promise<void> {
    if (this.isPaying || this.outcome) return;
    this.#payload = payload;
    this.#toldOfEarlier = 0;
    this.#author = this.#host.orders ? undefined : this.#services.user.address.value;
    this.fee = undefined;
    this.isWorkedOut = false;
    this.#explain(undefined);
    const { fee, failure } = await this.#orders
      .estimate(payload)
      .catch(() => ({ fee: undefined, failure: "network" as const }));
    // Somebody has written on, or pressed
    if (payload !== this.#payload || this.isPaying) return;
    // Where it couldn't be worked out, 0 would be a lie
    this.fee = failure === undefined ? fee : fee || undefined;
    this.isWorkedOut = failure === undefined;
    this.#explain(NO_COINS.includes(failure) ? "actions_noinputs_wallet" : failure);
  }

  /** A press while it is being paid, or afterwards, does nothing. */
  async pay(ifNotNow?: Order["ifNotNow"]): Promise<void> {
    const [payload, fee, author] = [this.#payload, this.fee, this.#author];
    if (!payload || fee === undefined || this.isPaying || this.outcome) return;
    if (isWithin(READING, this.#toldOfEarlier)) return;
    this.isPaying = true;
    this.#pressed = nameOf(payload);
    this.#explain(undefined);
    const outcome = await this.#goOnWithEarlier(payload)
      .then(() => {
        this.#host.untold?.add(this.#order);
        const options = { ...(ifNotNow && { ifNotNow }), ...(author !== undefined && { author }) };
        return this.#orders.pay({ id: this.#order, payload, fee, ...options });
      })
      .catch((error: unknown): Outcome => ({ status: "refused", code: codeOf(error), error }));
    this.isPaying = false;
    if (outcome.status !== "refused" && this.#isOther(outcome.actionId)) return this.#tellOfEarlier(outcome);
    this.#take(outcome);
    await this.#follow();
  }

  /**
   * Shows one of an earlier visit. Answers false when nothing came of it. With what it would have paid it can then be pressed again as the
   * same order.
   */
  async resume(order: string, payload?: Transaction): Promise<boolean> {
    const outcome = await this.#orders.find(order);
    const isRefused = !outcome || outcome.status === "refused";
    if (!isRefused || payload) {
      const noted = this.#unsettled.orders.get(order);
      this.#order = order;
      this.#payload = payload ?? this.#payload;
      this.#pressed = payload ? nameOf(payload) : (noted?.pressed ?? "");
      for (const [act, name] of refusedOf(noted, payload ? this.#pressed : ANOTHER)) this.#refused.set(act, name);
    }
    if (isRefused) {
      if (payload && outcome?.actionId) this.#noteRefused(outcome.actionId);
      this.#host.untold?.remove(order);
      return false;
    }
    if (outcome.status === "sent" && this.#isOther(outcome.actionId)) {
      this.#tellOfEarlier(outcome);
      return false;
    }
    this.#take(outcome);
    await this.#follow();
    return true;
  }

  /** It may still be sent while somebody looks, or be refused after all. */
  async #follow(): Promise<void> {
    const { status } = this.outcome ?? {};
    const order = this.#order;
    const hear = (news: Outcome | undefined) => {
      // What a press comes to it hears itself; and once this one is refused, another form may go on with the order
      if (!news || order !== this.#order || this.isPaying) return;
      if (!this.outcome && !this.#refused.has(news.actionId ?? "")) return;
      if (news.status === "sent" && this.#isOther(news.actionId)) this.#tellOfEarlier(news);
      else this.#take(news);
    };
    if (status === "waiting" || status === "unclear")
      await this.#orders.follow(order, hear, this.#host.scope).catch(reportError);
  }

  /**
   * What was refused may arrive all the same. Whoever has left the form since, and pays somebody of the same people, goes on with that order:
   * then only one of both can count. Fails while that order is being pressed elsewhere.
   */
  async #goOnWithEarlier(payload: Transaction): Promise<void> {
    if (this.#host.orders) return;
    const ids = [...new Set([...this.#unsettled.orders.keys(), this.#order])];
    const outcomes = new Map(await Promise.all(ids.map(async (id) => [id, await this.#orders.find(id)] as const)));
    // Meanwhile other forms may have taken some, so from here on all happens at once
    if (this.#refused.size > 0 && !this.#isStillOwn(outcomes.get(this.#order))) this.#beginAnew();
    const doubtful = [...this.#unsettled.orders].filter(
      ([id, noted]) => mayArrive(noted, outcomes.get(id)) && paysSomeOf(noted, payload),
    );
    const own = this.#unsettled.orders.get(this.#order);
    // Its own was for others, and these have one, too
    if (own && !paysSomeOf(own, payload) && doubtful.length > 0) this.#beginAnew();
    if (this.#refused.size > 0) return this.#note(true);
    const people = receiversOf(payload);
    // One that has arrived is told before anything else is paid
    const earlier =
      doubtful.find(([id]) => outcomes.get(id)?.status === "sent") ??
      doubtful.find(([, { receivers }]) => [receivers].flat().includes(people)) ??
      doubtful[0];
    if (earlier) this.#goOnWith(...earlier, outcomes.get(earlier[0]));
    this.#note(true);
  }

  #goOnWith(order: string, noted: Pressed, outcome: Outcome | undefined): void {
    // It may be under way in another form, or in a page which is gone: nobody can tell the two apart
    if (isBeginning(noted, outcome)) throw new CodedError("actions_alreadySending");
    this.#order = order;
    // Refused while no form was open, it was the last one pressed
    const latest = [outcome?.actionId ?? "", noted.pressed ?? ANOTHER] as const;
    for (const [act, name] of [latest, ...refusedOf(noted)]) {
      this.#refused.set(act, name);
      this.#others.add(act);
    }
  }

  /**
   * Another form may have gone on with the order. When that one has heard that an attempt of this one has arrived, nothing is noted any more,
   * and this one still has to hear it.
   */
  #isStillOwn(outcome: Outcome | undefined): boolean {
    const noted = this.#unsettled.orders.get(this.#order);
    if (noted) return noted.form === this.#form;
    return outcome?.status === "refused" || this.#refused.has(outcome?.actionId ?? "");
  }

  #beginAnew(): void {
    this.#order = makeid();
    this.#refused.clear();
    this.#others.clear();
  }

  #noteRefused(act: string): void {
    if (!this.#refused.has(act)) this.#refused.set(act, this.#pressed);
    this.#note();
  }

  #note(isPress = false): void {
    if (this.#host.orders || !this.#payload) return;
    // Whoever has signed in since has notes of their own
    if (this.#author !== undefined && this.#author !== this.#services.user.address.value) return;
    const earlier = this.#unsettled.orders.get(this.#order)?.receivers ?? [];
    const receivers = [...new Set([earlier, receiversOf(this.#payload)].flat())];
    const [pressed, refused] = [this.#pressed, [...this.#refused]];
    for (const [order, { time }] of this.#unsettled.orders)
      if (!isWithin(DOUBTFUL, time)) this.#unsettled.remove(order);
    this.#unsettled.add(this.#order, { form: this.#form, time: Date.now(), isPress, pressed, receivers, refused });
  }

  /** An attempt that was refused, before the person wrote another sum or receiver, or opened another form. */
  #isOther(actionId: string): boolean {
    return this.#others.has(actionId) || (this.#refused.get(actionId) ?? this.#pressed) !== this.#pressed;
  }

  /** What stands in the form now wasn't paid. As a payment of its own it can be. */
  #tellOfEarlier({ status }: Held): void {
    if (status !== "sent") return this.#take({ status: "refused", code: "network" });
    this.#host.untold?.remove(this.#order);
    this.#unsettled.remove(this.#order);
    this.#beginAnew();
    this.outcome = undefined;
    this.#toldOfEarlier = Date.now();
    this.#explain("walletEarlier");
    this.#host.settled?.(undefined);
  }

  get #orders(): NonNullable<Host["orders"]> {
    return this.#host.orders ?? this.#services.sdk.orders;
  }

  #take(outcome: Outcome): void {
    const isRefused = outcome.status === "refused";
    if (!isRefused && outcome.status === this.outcome?.status) return;
    this.outcome = isRefused ? undefined : outcome;
    if (isRefused && outcome.actionId) this.#noteRefused(outcome.actionId);
    else if (isRefused) this.#note();
    else if (outcome.status === "sent") this.#unsettled.remove(this.#order);
    if (isRefused || outcome.status === "sent") this.#host.untold?.remove(this.#order);
    this.#explain(isRefused ? outcome.code : undefined, isRefused ? outcome.error : undefined);
    if (isRefused) this.#host.settled?.(undefined);
    else if (outcome.status === "sent") this.#host.settled?.(outcome.txid);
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

function isWithin(span: number, time: number): boolean {
  return Math.abs(Date.now() - time) < span;
}

/** The person was told that it is refused, and nothing since. */
function mayArrive(noted: Pressed, outcome: Outcome | undefined): boolean {
  const isSentAfterAll = outcome?.status === "sent" && (outcome.isLate || refusedOf(noted).has(outcome.actionId));
  return isWithin(DOUBTFUL, noted.time) && (outcome?.status === "refused" || isSentAfterAll);
}

/** Pressed again, and what is known of it is still the refusal before. */
function isBeginning(noted: Pressed, outcome: Outcome | undefined): boolean {
  const isBefore = outcome?.status === "refused" && refusedOf(noted).has(outcome.actionId ?? "");
  return noted.isPress && isBefore && isWithin(BEGINNING, noted.time);
}

/** The refused acts, and what they would have paid; `unknown` where that isn't noted. */
function refusedOf(noted: Pressed | undefined, unknown = ANOTHER): ReadonlyMap<string, string> {
  return new Map(noted?.refused.map((act) => (typeof act === "string" ? [act, unknown] : act)));
}

/** The same people in another order, or one of them in several pieces, are still the same. */
function receiversOf({ reciever }: Transaction): string {
  return JSON.stringify([...new Set(reciever.v.map(({ address }) => address))].toSorted());
}

/** A list that was refused may have been changed since. */
function paysSomeOf({ receivers }: Pressed, { reciever }: Transaction): boolean {
  const known = new Set([receivers].flat().flatMap((people) => JSON.parse(people) as readonly string[]));
  return reciever.v.some(({ address }) => known.has(address));
}

/** Payments of the same coins to the same people are one. */
function nameOf(payload: Transaction): string {
  return quickMark(JSON.stringify(payload.export()));
}
