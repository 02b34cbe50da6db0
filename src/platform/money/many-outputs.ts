/** Pays one sum to one address in many pieces, from the person's account or from a private key that they type in. */
import { units, unitsOf, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import type { TransactionRecord } from "../../net/wire/records";
import type { DeviceStorage } from "../../page/device-storage";
import { Transaction } from "../../payloads/transfer";
import type { QueueHost, QueueNetwork } from "../../queue/host";
import { OnePayment, type Payer } from "./one-payment";
import type OrdersService from "./orders.service";
import { openTypedKey, tidyNotes } from "./typed-key";
import { notesOf, Unsettled } from "./unsettled";
import { IN_PIECES, orderIn, Untold } from "./untold";

export interface ManyOutputs {
  /** Empty: the coins come from the account. */
  readonly secret: string;
  readonly receiver: string;
  /** All pieces together. */
  readonly amount: Units;
  readonly outputs: number;
  readonly message: string;
}

type Paid = Omit<ManyOutputs, "secret">;
/** An attempt that has arrived in the place of another. Its sum isn't always known. */
type Earlier = Pick<Paid, "receiver"> & Partial<Paid>;

/** Somebody still has to hear of a payment from a typed key, or it may arrive though it was refused. */
function hasNews(payer: Pick<Payer, "user">): boolean {
  return new Untold(IN_PIECES, payer).orders.size > 0 || notesOf(payer).orders.size > 0;
}

/** Forgets the typed keys of earlier pages whose payments are settled and told. */
export function tidyTypedKeys(storage: DeviceStorage, timeDifference: number): void {
  tidyNotes(storage, timeDifference, (address) => hasNews({ user: { address: { value: address } } }));
}

export class ManyOutputsSender {
  readonly #app: Application;
  readonly #host: QueueHost;
  /** Orders that the person knows to be on their way, until they leave the screen. */
  readonly #known = new Set<string>();

  constructor(app: Application, host: QueueHost) {
    this.#app = app;
    this.#host = host;
  }

  /** Works out what it costs; `pay` of the answered payment sends it. The sender pays the fee. */
  async sendmanyoutputs({ secret, ...wish }: ManyOutputs, { scope, changed }: Host): Promise<ManyOutputsPayment> {
    const { localization, platform } = this.#app;
    const own = scope.child();
    try {
      const typed = secret ? await openTypedKey(this.#host, secret, own) : undefined;
      const payer: Payer = typed ? { ...typed, localization, platform } : this.#app;
      // No list shows what a typed key has paid; whoever signs in with it then finds it here
      const untold = new Untold<Paid>(IN_PIECES, payer);
      own.own(() => {
        if (!hasNews(payer)) typed?.forget();
      });
      const isTyped = typed !== undefined;
      const sending = new ManyOutputsPayment(wish, {
        payer,
        untold,
        known: this.#known,
        secret,
        isTyped,
        accounts: this.#app.sdk.orders,
        scope: own,
        changed,
      });
      await sending.findEarlier(this.#host.network);
      await sending.plan(wish);
      return sending;
    } catch (error) {
      own.close();
      throw error;
    }
  }
}

interface Host {
  readonly scope: Scope;
  changed(): void;
}

interface Source extends Host {
  readonly payer: Payer;
  readonly untold: Untold<Paid>;
  /** Orders of which this screen needn't tell again. */
  readonly known: Set<string>;
  readonly secret: string;
  readonly isTyped: boolean;
  /** The orders of the device's accounts, whoever is signed in. */
  readonly accounts: Pick<OrdersService, "find">;
}

/**
 * One payment with the key that somebody has typed for it, until they have read what became of it. Whoever corrects it, or tries again once
 * it was refused, goes on with it: then all attempts are one order, and only one of them can count.
 */
export class ManyOutputsPayment {
  /** The address that gives the coins. */
  readonly from: string;
  readonly payment: OnePayment;
  /** The key isn't that of whoever is signed in: what waits is sent only while this is open. */
  readonly isTyped: boolean;
  /** Set while `payment` tells of what was pressed before. Nothing has begun of what was planned since. */
  earlier: Earlier | undefined;
  readonly #source: Source;
  #planned: Paid;
  #pressed: Paid | undefined;

  constructor(wish: Paid, source: Source) {
    const { changed, isTyped, payer, scope, untold } = source;
    this.#source = source;
    this.#planned = wish;
    this.isTyped = isTyped;
    this.from = payer.user.address.value;
    this.payment = new OnePayment(payer, {
      scope,
      changed: () => {
        this.#look();
        changed();
      },
      untold: {
        add: (order) => {
          this.#pressed = this.#planned;
          untold.add(order, this.#planned);
        },
        // A screen that is closed has told nobody
        remove: (order) => scope.closed || untold.remove(order),
      },
    });
  }

  /** The sum and receiver that the screen shows: to be paid, or paid already. */
  get about(): Earlier {
    return this.earlier ?? this.#planned;
  }

  /** Whether this payment stays the screen's when `secret` is typed: its outcome is told before any other payment. */
  isNextFor(secret: string): boolean {
    const { payer, secret: known } = this.#source;
    return this.payment.outcome !== undefined || (secret === known && this.from === payer.user.address.value);
  }

  /** Fails with "actions_needsAccount" while the key's account still has to pay the same receiver. */
  async plan({ receiver, amount, outputs, message }: Paid): Promise<void> {
    if (this.payment.isPaying) return;
    // It is noted with the press, so nothing else that a form knows, the key above all, may be in it
    this.#planned = { receiver, amount, outputs, message };
    this.#look();
    if (this.earlier) return;
    const pieces = parted(amount, outputs).map((piece) => ({ address: receiver, amount: piece }));
    const payload = Transaction.to(pieces, [this.from], { message });
    if (await this.#isHeldByAccount(payload)) throw new CodedError("actions_needsAccount");
    await this.payment.plan(payload);
  }

  /**
   * Whether the key's account still has to pay some of the same people, which goes on when somebody signs in with the
   * key. Orders that were pressed here don't count: this screen tells of them.
   */
  async #isHeldByAccount(payload: Transaction): Promise<boolean> {
    const { accounts, isTyped, payer, untold } = this.#source;
    if (!isTyped) return false;
    const own = [...untold.orders.keys()].map(orderIn);
    const others = new Unsettled(payer).ordersFor(payload).filter((order) => !own.includes(order));
    const outcomes = await Promise.all(others.map((order) => accounts.find(order)));
    return outcomes.some((outcome) => outcome?.status === "waiting" || outcome?.status === "unclear");
  }

  /** Finds the latest payment of an earlier visit that is on its way, or has arrived since. */
  async findEarlier(network: Pick<QueueNetwork, "transaction">): Promise<void> {
    const { known, payer, untold } = this.#source;
    for (const [order, paid] of [...untold.orders].toReversed()) {
      if (known.has(order)) continue;
      this.#pressed = paid;
      if (await this.payment.resume(order)) return;
      if (this.payment.code !== "walletEarlier") continue;
      // Another attempt has arrived in its place, maybe with another sum
      const arrived = await payer.sdk.orders.find(orderIn(order));
      const record = arrived?.status === "sent" ? await network.transaction(arrived.txid).catch(() => {}) : undefined;
      this.earlier = { receiver: paid.receiver, ...(record && this.#piecesFor(paid.receiver, record)) };
      return;
    }
  }

  #piecesFor(receiver: string, { vout }: TransactionRecord): Partial<Paid> {
    // When somebody pays themselves, the change looks just like a piece
    if (receiver === this.from) return {};
    const pieces = vout.filter(({ scriptPubKey }) => scriptPubKey.addresses.includes(receiver));
    return { amount: units(pieces.reduce((sum, { value }) => sum + unitsOf(value), 0)), outputs: pieces.length };
  }

  /**
   * The person has read what became of it, and wants another one. What is on its way is followed as long as the screen is open. A typed key
   * goes with the screen, but its payment goes on when it is typed again: then they have to hear of that before they pay once more.
   */
  leave(): void {
    const { known, scope, untold } = this.#source;
    const { order, outcome } = this.payment;
    if (outcome && outcome.status !== "sent") {
      known.add(order);
      scope.own(() => known.delete(order));
    } else untold.remove(order);
    if (!outcome) scope.close();
  }

  /** A refused payment may have arrived after another one was written: then `earlier` says which. */
  #look(): void {
    if (this.payment.outcome && this.#pressed !== this.#planned) this.earlier ??= this.#pressed;
  }
}

/** Equal parts; what doesn't divide goes to the first. */
export function parted(amount: Units, count: number): readonly Units[] {
  const part = Math.floor(amount / count);
  return Array.from({ length: count }, (_, n) => units(n === 0 ? amount - part * (count - 1) : part));
}
