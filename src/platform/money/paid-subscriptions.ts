/**
 * Paid subscriptions: the chain has no record of them. Who has sent an author enough coins lately may read what is written for payers,
 * whatever the payments said.
 */
import { coinsOf, units, unitsOf, type Units } from "../../base/amounts";
import { CodedError, codeOf } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { TransferRecord } from "../../net/wire/records";
import { tell } from "../../page/listeners";
import type { ActionOutcome } from "../../payloads/acts";
import { NO_BLOCK } from "../../records/payments";
import type { ShownAct } from "../../queue/action";
import type { PaidStatus, PaidStatuses, Period, PeriodKey } from "./paid-statuses";

type App = Pick<Application, "Actions" | "errors" | "platform" | "sdk" | "user" | "zsdk">;

/** Months, and how many monthly prices they cost. */
const PERIODS: Readonly<Record<PeriodKey, { readonly m: number; readonly c: number }>> = {
  "1m": { m: 1, c: 1 },
  "6m": { m: 6, c: 5.5 },
  "1y": { m: 12, c: 10 },
};
const KEYS = Object.keys(PERIODS) as readonly PeriodKey[];
const MONTH = { seconds: 2_635_200, blocks: 43_200 };
const DAY = 86_400;
const YEAR = 365;

type PaidThen = Pick<TransferRecord, "amount" | "time">;

interface Check {
  /** It asks the node. */
  readonly update: boolean;
  /** It reckons anew. */
  readonly isNew: boolean;
  hasBegun: boolean;
  status: Promise<PaidStatus>;
}

export class PaidSubscriptions {
  readonly #app: App;
  readonly #statuses: PaidStatuses;
  /** The last check of each author that somebody has asked for. */
  readonly #checks = new Map<string, Check>();
  /** Coins of whoever is signed in, as far as the queue knows. */
  #balance = 0;

  constructor(app: App, statuses: PaidStatuses) {
    this.#app = app;
    this.#statuses = statuses;
    app.platform.actionListeners.set("paidsubscription", (outcome) => this.#follow(outcome));
    const elsewhere = () => tell(statuses.paidelsewhere);
    app.platform.clbks._focus.set("paidsubscription", elsewhere);
    app.Actions.on("change", ({ account, action }) => {
      if (!account.isCurrentAccount()) return;
      const before = this.#balance;
      this.#balance = account.actualBalance().total;
      // No act of this device has taken those coins: the person may have paid an author on another one
      if (!action && this.#balance < before) elsewhere();
    });
  }

  /** Whoever pays, from whatever screen or tab, reads at once; a refused payment closes the posts again. */
  #follow({ type, alias }: ActionOutcome): void {
    // A price that waited may be refused
    if (type === "accSet") void this.getcondition(this.#app.user.address.value).then(this.#tellPrice, () => {});
    const paid =
      type === "transaction"
        ? alias.reciever.v.map(({ address }) => address)
        : // Coins of a comment are for the post's author
          [type === "comment" && alias.amount > 0 && this.#app.zsdk.share.get(alias.postid)?.address];
    for (const address of paid.filter((one) => typeof one === "string"))
      if (this.#statuses.checkvisibilityCache(address)) void this.checkvisibilityStrong(address, { lightupdate: true });
  }

  /**
   * Whether the person has paid. What is known already is only told again, unless `lightupdate` reckons anew, with payments that are on
   * their way, or `update` asks the node, too. Never fails: then the status says so.
   */
  checkvisibilityStrong(
    author: string,
    { update = false, lightupdate = false }: { readonly update?: boolean; readonly lightupdate?: boolean } = {},
  ): Promise<PaidStatus> {
    const payer = this.#app.user.address.value;
    const key = `${payer} ${author}`;
    const last = this.#checks.get(key);
    const isNew = update || lightupdate;
    // A check that has begun doesn't know what was paid since
    const isWaiting = last !== undefined && !last.hasBegun && (last.update || !update) && (last.isNew || !isNew);
    if (last && (isWaiting || !isNew)) return last.status;
    const check: Check = { update, isNew, hasBegun: false, status: Promise.resolve({ error: undefined } as never) };
    check.status = (async () => {
      await last?.status;
      check.hasBegun = true;
      return this.#look(author, payer, { update, isNew });
    })().finally(() => {
      if (this.#checks.get(key) === check) this.#checks.delete(key);
    });
    this.#checks.set(key, check);
    return check.status;
  }

  async #look(
    author: string,
    payer: string,
    { update, isNew }: { readonly update: boolean; readonly isNew: boolean },
  ): Promise<PaidStatus> {
    const known = this.#statuses.checkvisibilityCache(author, payer);
    // What couldn't be found out before may be known now
    const status =
      known !== undefined && known.error === undefined && !isNew
        ? known
        : await this.#check(author, payer, update).catch((error: unknown): PaidStatus => ({ error: codeOf(error) }));
    this.#statuses.keep(author, payer, status);
    if (payer === this.#app.user.address.value) tell(this.#statuses.updatepaiddata, author, status);
    return status;
  }

  /** What an author asks for a month; 0 when they ask nothing, below 0 when they no longer do. */
  async getcondition(author: string, update = false): Promise<number> {
    const { accSet } = this.#app.zsdk;
    await accSet.load(author, update);
    return Number(accSet.get(author)?.paidsubscription) || 0;
  }

  /** Sets what the person asks themselves. Says what went wrong, and fails then. */
  async setcondition(price = 0): Promise<ShownAct> {
    const { platform, sdk } = this.#app;
    try {
      const act = await sdk.user.accSetMy({ paidsubscription: price });
      this.#tellPrice(price);
      return act;
    } catch (error) {
      platform.errorHandler(error);
      throw error;
    }
  }

  readonly #tellPrice = (price: number): void => {
    tell(this.#statuses.pricechanged, price);
  };

  async #check(author: string, payer: string, update: boolean): Promise<PaidStatus> {
    if (!payer) return { error: "address" };
    const { errors, sdk } = this.#app;
    // What this device knows can show that somebody has paid. They may also have done so on another one
    const kept = update ? undefined : await sdk.transactions.getkept(payer, author);
    if (kept) {
      const status = this.#statusOf(await this.getcondition(author), kept);
      if (status.result === "paid_success") return status;
    }
    const isTimeKnown = !errors.connection() && sdk.node.get.isKnown();
    const [price, transfers] = await Promise.allSettled([
      this.getcondition(author, true),
      sdk.transactions.getall(payer, author),
    ]);
    if (price.status === "rejected") return { error: codeOf(price.reason) };
    if (transfers.status === "rejected") return { error: codeOf(transfers.reason) };
    if (price.value === 0) return { error: new CodedError("noprice").code };
    // By a wrong clock a month that is paid looks over, and would be sold again. So would one of which nobody has told
    const isSure = transfers.value.isWhole && (await isTimeKnown) && !errors.connection();
    const status = this.#statusOf(price.value, transfers.value.list);
    return status.result === "paid" && !isSure ? { error: "network" } : status;
  }

  #statusOf(price: number, transfers: readonly TransferRecord[]): PaidStatus {
    const { platform, sdk } = this.#app;
    return statusOf(price, transfers, { now: platform.currentTime(), height: sdk.node.get.lastBlock });
  }
}

export function statusOf(
  price: number,
  known: readonly TransferRecord[],
  { now, height }: { readonly now: number; readonly height: number },
): PaidStatus {
  // What no node lists yet has the time of this device, whose clock may be wrong: it was paid just now
  const transfers = known.map((transfer) => (transfer.height === NO_BLOCK ? { ...transfer, time: now } : transfer));
  const entries = KEYS.map((key): readonly [PeriodKey, Period] => {
    const { m, c } = PERIODS[key];
    const time = now - m * MONTH.seconds;
    const tx = transfers.filter((transfer) => transfer.time > time);
    const [value, balance] = [coinsOf(costOf(price, c)), coinsOf(left(price, c, tx))];
    return [key, { m, c, block: height - m * MONTH.blocks, time, value, balance, tx }];
  });
  const data = Object.fromEntries(entries) as Record<PeriodKey, Period>;
  const balance = Object.fromEntries(entries.map(([key, period]) => [key, period.balance])) as Record<
    PeriodKey,
    number
  >;
  const isPaid = KEYS.some((key) => balance[key] >= 0);
  const result = isPaid ? "paid_success" : "paid";
  const until = isPaid ? endOf(price, transfers, now) : 0;
  return { result, balance, data, until, closing: until ? closingOf(price, transfers, now) : undefined, value: price };
}

/** The first day on which no period is paid any more. */
function endOf(price: number, payments: readonly PaidThen[], now: number): Date | 0 {
  // Until it is in a block, a payment has its sender's time
  const transfers = payments.map(({ amount, time }) => ({ amount, time: Math.min(time, now) }));
  for (let day = 0; day < YEAR; day++) {
    const isCovered = Object.values(PERIODS).some(({ m, c }) => {
      const since = now - m * MONTH.seconds + day * DAY;
      const counted = transfers.filter(({ time }) => time > since);
      return left(price, c, counted) >= 0;
    });
    if (!isCovered) return new Date((now + day * DAY) * 1000);
  }
  return 0;
}

/** When the last of these payments no longer counts. */
export function closingOf(price: number, payments: readonly PaidThen[], now: number): Date {
  const latestFirst = payments.toSorted((one, other) => other.time - one.time);
  const ends = Object.values(PERIODS).map(({ m, c }) => {
    let sum = 0;
    const needed = latestFirst.find(({ amount }) => (sum += amount) >= costOf(price, c));
    return needed ? Math.min(needed.time, now) + m * MONTH.seconds : now;
  });
  return new Date(Math.max(...ends) * 1000);
}

function costOf(price: number, months: number): Units {
  return unitsOf(price * months);
}

function left(price: number, months: number, paid: readonly PaidThen[]): Units {
  return units(paid.reduce((sum, { amount }) => sum + amount, 0) - costOf(price, months));
}
