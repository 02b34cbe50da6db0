/**
 * A payment from the moment a screen knows what it is to what has become of it: what the network takes, the press, and news of what wasn't
 * clear at once. Windows for gifts and for payments to many have one each. It is one order, however often it is pressed:
 *
 *     const payment = new OnePayment(this.#screen, { scope, changed: () => this.#draw() });
 *     await payment.plan(Transaction.to([{ address, amount }], [from]));   // now `fee` or `problem` says what there is to know
 *     await payment.pay();                                                 // now `outcome` stands, or `problem` says why nothing was paid
 */
import type { Units } from "../../base/amounts";
import { codeOf, type ErrorCode } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import type { Services } from "../../frame/services";
import type { Transaction } from "../../payloads/transfer";
import type OrdersService from "./orders.service";
import type { Order, Outcome } from "./orders.service";

/** The coins have gone, or will go by themselves. */
export type Held = Exclude<Outcome, { readonly status: "refused" }>;

interface Host {
  readonly scope: Scope;
  changed(): void;
  /** Settled at the first attempt or later: it was sent, or refused after all. */
  settled?(txid: string | undefined): void;
  /** Where the coins aren't those of who is signed in. */
  readonly orders?: Pick<OrdersService, "estimate" | "follow" | "pay">;
}

export class OnePayment {
  readonly #services: Pick<Services, "localization" | "platform" | "sdk">;
  readonly #host: Host;
  readonly #order = makeid();
  #payload: Transaction | undefined;
  /** What the network takes; missing until it is known. */
  fee: Units | undefined;
  /** Why nothing was paid, or what will hold it back. */
  problem = "";
  code: ErrorCode | undefined;
  isPaying = false;
  outcome: Held | undefined;

  constructor(services: Pick<Services, "localization" | "platform" | "sdk">, host: Host) {
    this.#services = services;
    this.#host = host;
  }

  /** Its payload may change until it is paid. */
  async plan(payload: Transaction): Promise<void> {
    if (this.isPaying || this.outcome) return;
    this.#payload = payload;
    this.fee = undefined;
    this.#explain(undefined);
    const { fee, failure } = await this.#orders
      .estimate(payload)
      .catch(() => ({ fee: undefined, failure: "network" as const }));
    // Somebody has written on, or pressed
    if (payload !== this.#payload || this.isPaying) return;
    // Where it couldn't be worked out, 0 would be a lie
    this.fee = failure === undefined ? fee : fee || undefined;
    this.#explain(failure);
  }

  /** A press while it is being paid, or afterwards, does nothing. */
  async pay(ifNotNow?: Order["ifNotNow"]): Promise<void> {
    const [payload, fee] = [this.#payload, this.fee];
    if (!payload || fee === undefined || this.isPaying || this.outcome) return;
    this.isPaying = true;
    this.#explain(undefined);
    const outcome = await this.#orders
      .pay({ id: this.#order, payload, fee, ...(ifNotNow && { ifNotNow }) })
      .catch((error: unknown): Outcome => ({ status: "refused", code: "network", error }));
    this.isPaying = false;
    this.#take(outcome);
    if (outcome.status === "waiting" || outcome.status === "unclear")
      await this.#orders.follow(this.#order, (news) => news && this.#take(news), this.#host.scope).catch(reportError);
  }

  get #orders(): NonNullable<Host["orders"]> {
    return this.#host.orders ?? this.#services.sdk.orders;
  }

  #take(outcome: Outcome): void {
    const isRefused = outcome.status === "refused";
    if (!isRefused && outcome.status === this.outcome?.status) return;
    this.outcome = isRefused ? undefined : outcome;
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
