/** What is known of the person's paid subscriptions, for cards that can't wait: whether they have paid to read an author's posts. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { TransferRecord } from "../../net/wire/records";
import type { PaidSubscriptions } from "./paid-subscriptions";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly paidsubscription: PaidStatuses & OnDemand<PaidSubscriptions>;
  }
}

export type PeriodKey = "1m" | "6m" | "1y";

/** What somebody has paid for the latest month, half a year or year. Amounts are coins. */
export interface Period {
  readonly m: number;
  /** How many monthly prices it costs. */
  readonly c: number;
  /** Where it begins: the height, and seconds. */
  readonly block: number;
  readonly time: number;
  readonly value: number;
  /** What was paid beyond the price; below 0 as much is missing. */
  readonly balance: number;
  readonly tx: readonly TransferRecord[];
}

export type PaidStatus =
  | {
      readonly error?: undefined;
      /** "paid": payment is missing. */
      readonly result: "paid" | "paid_success";
      readonly balance: Readonly<Record<PeriodKey, number>>;
      readonly data: Readonly<Record<PeriodKey, Period>>;
      /** The first day on which it is over; 0 when that isn't foreseeable. */
      readonly until: Date | 0;
      /** The same to the second. Its date is what people are told: days that are counted from now on may end on the next one. */
      readonly closing: Date | undefined;
      /** For a month. */
      readonly value: number;
    }
  /** Nobody could say. */
  | { readonly error: unknown; readonly result?: undefined };

export class PaidStatuses {
  readonly #app: Pick<Application, "platform" | "user">;
  /** By who pays and who is paid: accounts take turns on one device. */
  readonly #known = new Map<string, PaidStatus>();
  /** Told of every check. */
  readonly updatepaiddata = new Map<string, (author: string, status: PaidStatus) => void>();
  /** Told when the person has changed their own price. */
  readonly pricechanged = new Map<string, (price: number) => void>();
  /** Told when the person may have paid somebody on another device. */
  readonly paidelsewhere = new Map<string, () => void>();

  constructor(app: Pick<Application, "platform" | "user">) {
    this.#app = app;
  }

  /** Nothing before somebody has asked, nor once what was paid is over. */
  checkvisibilityCache(author: string, payer = this.#app.user.address.value): PaidStatus | undefined {
    const known = this.#known.get(`${payer} ${author}`);
    const closing = known?.result && known.closing;
    return closing && Number(closing) <= this.#app.platform.currentTime() * 1000 ? undefined : known;
  }

  keep(author: string, payer: string, status: PaidStatus): void {
    this.#known.set(`${payer} ${author}`, status);
  }
}
