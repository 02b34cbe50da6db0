/**
 * The one road for coins: whatever pays, gives or burns some comes through `pay`. Forms have `OnePayment` for that,
 * which also works out the fee, finds payments of earlier visits and knows what other forms have pressed. What has an
 * id of its own, as a shop's bill or a comment that somebody writes, comes here directly. An order is an act with an
 * id, and an id is paid once, however often and in however many tabs it is pressed:
 *
 *     readonly #order = makeid();                                 // when the form opens; the next payment is a form of its own
 *     const payload = Transaction.to([{ address, amount }], from); // amounts are base units
 *     const outcome = await sdk.orders.pay({ id: this.#order, payload });
 *     if (outcome.status === "refused") this.#show(outcome.code);  // nothing was paid: the same order may be pressed again
 *     else this.#close(outcome);                                   // "sent", "waiting" or "unclear": never pay anew
 *
 * What has to survive a reload, as the request of a shop, keeps the id beside its own data before it pays, and asks
 * `find` when it opens.
 */
import { Shared } from "../../base/async";
import { ALL_COINS, coinsOf, unitsOf, type Coins, type Units } from "../../base/amounts";
import type { OnDemand } from "../../base/on-demand";
import type { Scope } from "../../base/scope";
import { Comment } from "../../payloads/comment";
import { fromRecord } from "../../payloads/kits";
import { LockedTransfer } from "../../payloads/locked-transfer";
import type { Payload, RecordOf } from "../../payloads/payload";
import { ContentBoost } from "../../payloads/scores";
import { Transaction } from "../../payloads/transfer";
import type { Queue } from "../../queue/queue";
import type { Estimate, Outcome, Press } from "../../queue/orders";
import { isAddress } from "./receivers";

export type { Estimate, Outcome, Press };

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly orders: OnDemand<OrdersService>;
  }
}

export interface Order {
  /** Of `makeid`. */
  readonly id: string;
  /** A transfer, a comment with a donation, a boost, the registration of a mini-app. */
  readonly payload: Payload;
  /** The one that was shown before; otherwise the queue works it out. */
  readonly fee?: Units;
  /**
   * What becomes of it when the first attempt fails: it waits, or is refused. Otherwise it waits for what passes by itself. An account
   * that can't send anything yet lets it wait in any case.
   */
  readonly ifNotNow?: "wait" | "refuse";
  /** Milliseconds since 1970 after which it may not be sent any more. */
  readonly until?: number | undefined;
  /** The address that gives it; without one whoever is signed in now. When it is somebody else by the time it can go, it is refused. */
  readonly author?: string;
  /** Where several forms may press the same order: each outcome names the one that it belongs to. */
  readonly press?: Press;
  /** Refused orders that may arrive all the same. None of them can count beside this one. */
  readonly insteadOf?: readonly string[];
  /** The mini-app that asks for it. */
  readonly application?: string;
}

interface App {
  readonly Actions: Pick<Queue, "orders">;
  readonly user: { readonly address: { readonly value: string } };
}

export default class OrdersService {
  readonly #app: App;
  readonly #paying = new Shared<Outcome>();

  constructor(app: App) {
    this.#app = app;
  }

  /** Pays, and answers after the first attempt. It fails only when nothing was begun. */
  pay({
    id,
    payload,
    fee,
    ifNotNow,
    until,
    author = this.#app.user.address.value,
    press,
    insteadOf = [],
    application,
  }: Order): Promise<Outcome> {
    return this.#paying.run(id, async () => {
      // A form may change its payload while the order waits
      const own = fromRecord(JSON.parse(JSON.stringify(payload.export(true))) as RecordOf);
      const broken = own ? whatIsWrong(own) : "object";
      if (!own || broken) return { status: "refused", code: broken ?? "object" };
      const orders = await this.#app.Actions.orders();
      const settings = {
        ...(fee !== undefined && { calculatedFee: coinsOf(fee) }),
        ...(ifNotNow === "refuse" && { rejectIfError: true }),
        ...(ifNotNow === "wait" && { rejectIfErrorEn: true }),
        ...(until !== undefined && { until }),
        ...(press && { press }),
        ...(insteadOf.length > 0 && { insteadOf }),
        ...(application !== undefined && { application }),
      };
      return orders.give(id, own, settings, author);
    });
  }

  /** The fee, to be shown before. */
  async estimate(payload: Payload): Promise<Estimate> {
    return (await this.#app.Actions.orders()).estimate(payload);
  }

  /** Tells once, as soon as nodes have told which coins there are now. */
  async awaitCoins(tell: () => void, scope: Scope): Promise<void> {
    const orders = await this.#app.Actions.orders();
    if (!scope.closed) scope.own(orders.awaitCoins(tell));
  }

  /** What has become of it; nothing when it was never given. */
  async find(id: string): Promise<Outcome | undefined> {
    return (await this.#app.Actions.orders()).find(id);
  }

  /** The same, but of a refused one only whether the network has it after all. Fails while nobody can tell. */
  async findArrived(id: string): Promise<Outcome | undefined> {
    return (await this.#app.Actions.orders()).findArrived(id);
  }

  /** The same for all whose ids begin so. */
  async findAll(start: string): Promise<ReadonlyMap<string, Outcome>> {
    return (await this.#app.Actions.orders()).findAll(start);
  }

  /** Tells what has become of it, now and whenever that changes: the unclear clears up, what waits is sent. */
  async follow(id: string, tell: (outcome: Outcome | undefined) => void, scope: Scope): Promise<void> {
    const orders = await this.#app.Actions.orders();
    if (!scope.closed) scope.own(orders.follow(id, tell));
  }

  /** Fails when it is too late for that. */
  async cancel(id: string): Promise<void> {
    await (await this.#app.Actions.orders()).cancel(id);
  }
}

/** What the queue would round or stumble over. */
function whatIsWrong(payload: Payload): string | undefined {
  const receivers =
    payload instanceof Transaction ? payload.reciever.v : payload instanceof Comment ? payload.donate.v : [];
  const isOneSum = payload instanceof ContentBoost || payload instanceof LockedTransfer;
  const amounts = isOneSum ? [payload.amount.v] : receivers.map(({ amount }) => amount);
  if (!amounts.every(isWhole)) return "tosmallamount";
  return receivers.every(({ address }) => isAddress(address)) ? undefined : "receiver";
}

/** A whole number of base units. */
function isWhole(amount: Coins | string): boolean {
  const amountInUnits = unitsOf(amount);
  return amountInUnits > 0 && amountInUnits <= ALL_COINS && coinsOf(amountInUnits) === Number(amount);
}
