/**
 * What this device knows of payments that other sites have asked for: to whom they go, what the seller needs, and whether the seller has
 * heard of it. Records belong to the device; each account sees its own. Also makes links that ask others for a payment.
 */
import { ALL_COINS, coinsOf } from "../../base/amounts";
import type { OnDemand } from "../../base/on-demand";
import { PaymentLink, type PaymentFields } from "../../base/request-links";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import { exclusively } from "../../page/taking-turns";
import type { RecordOf } from "../../payloads/payload";
import { record, text } from "../../payloads/reading";
import { TYPED_KEYS } from "../../queue/actions";
import { readRequest, type PaymentRequest } from "./outside-requests";
import { tell } from "./sellers";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly payments: OnDemand<PaymentsService>;
  }
}

export interface Shipment {
  readonly name?: string;
  readonly country?: string;
  readonly address?: string;
  readonly address2?: string;
  readonly city?: string;
  readonly state?: string;
  readonly zipcode?: string;
}

export interface PaymentRecord {
  readonly updated?: Date;
  /** Whose record it is. */
  readonly account?: string;
  readonly email?: string;
  readonly phone?: string;
  readonly shipment?: Shipment;
  /** Coins. */
  readonly shipmentValue?: number;
  readonly txid?: string;
  /** What the seller has answered to the news. */
  readonly customersend?: unknown;
  /** How often the seller was told without a sign that they have heard it. */
  readonly tries?: number;
}

export interface KnownRequest extends PaymentRecord {
  /** Of the record, not of the request. */
  readonly hash: string;
  readonly info: PaymentRequest;
  /** 2 for who has paid the same once more. */
  readonly time: number;
}

type App = Pick<Application, "Actions" | "deviceStorage" | "meta" | "options" | "sdk" | "user">;

const PREFIX = "pays_";
/** Ends the hash of a record where the same was paid before. No request ends like this. */
const TIME = /\|(\d+)$/;
/** Milliseconds for which a request stays that nobody has paid. */
const KEPT = 3 * 24 * 60 * 60 * 1000;
/** After so many tries the seller is told again only when somebody opens the request. */
const MOST_TRIES = 20;

export default class PaymentsService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  async make(parameters: { readonly payment: PaymentFields }): Promise<PaymentLink> {
    const { meta, options } = this.#app;
    return new PaymentLink({ url: meta.url || siteOf(options), name: meta.displayName }, parameters);
  }

  async save(entry: PaymentRecord, hash: string): Promise<void> {
    this.#app.deviceStorage.setItem(PREFIX + hash, JSON.stringify({ ...entry, updated: new Date() }));
  }

  /** Somebody else's words are not this person's. That it is paid counts for everybody. */
  async load(hash: string): Promise<PaymentRecord> {
    const { deviceStorage, user } = this.#app;
    const entry = entryOf(deviceStorage.getItem(PREFIX + hash)) ?? {};
    const { account, txid } = entry;
    if (!account || account === user.address.value) return entry;
    return txid ? { account, txid } : {};
  }

  /** What the signed-in account has written for the same order, by whatever link or code it came; best the one that is paid. */
  async find({ order }: Pick<PaymentRequest, "order">, time = 1): Promise<KnownRequest | undefined> {
    return bestOf(this.#requests(), order, time);
  }

  /** Those that the signed-in account has paid, the newest first. */
  async get(): Promise<readonly KnownRequest[]> {
    return this.#requests().filter(({ txid }) => txid);
  }

  /** Those that can still be read, the latest first. */
  #requests(): readonly KnownRequest[] {
    return requestsIn(this.#own()).toSorted((one, other) => Number(other.updated) - Number(one.updated));
  }

  async getLastShipment(): Promise<Shipment | undefined> {
    const [latest] = this.#own()
      .filter(([, { shipment }]) => shipment)
      .toSorted(([, one], [, other]) => Number(other.updated) - Number(one.updated));
    return latest?.[1].shipment;
  }

  async remove(hash: string): Promise<void> {
    this.#app.deviceStorage.removeItem(PREFIX + hash);
  }

  /**
   * A window may close before the network has answered. The queue finds out what has become of the order; here its record hears of it, and with
   * that the seller.
   */
  async settle(): Promise<void> {
    const all = this.#requests();
    // Of several links for the same it was the one that was written last
    const open = all.filter(
      (entry) => !(entry.txid && entry.customersend) && bestOf(all, entry.info.order, entry.time) === entry,
    );
    // The window that shows it may be at it, too. Who can't be told now is told another time
    for (const entry of open)
      await exclusively(`seller ${orderOf(entry.info, entry.time)}`, () => this.#settle(entry)).catch(() => {});
  }

  async #settle({ account = "", hash, info, time }: KnownRequest): Promise<void> {
    const { Actions, sdk, user } = this.#app;
    const outcome = await sdk.orders.find(orderOf(info, time));
    if (outcome?.status !== "sent" || !user.isItMe(account)) return;
    const { actionId, txid } = outcome;
    // Another account's payment isn't this one's to tell
    if (
      Actions.getAccounts()
        .get(account)
        ?.getWithRemains((id) => id === actionId).length !== 1
    )
      return;
    const { customersend, ...known } = await this.load(hash);
    const isTold = known.txid === txid && customersend;
    const entry = { ...known, txid };
    if (known.txid !== txid) await this.save(entry, hash);
    // Pages are opened by a press of the person
    if (isTold || (info.c_url && info.c_url_type === "redirect")) return;
    const { tries = 0 } = entry;
    // Some shops take it and answer in a way that says nothing. They don't get somebody's address at every start
    if (tries >= MOST_TRIES) return;
    const answer =
      info.c_url && (await tell(info, entry, account).catch((error: unknown) => this.#noteTry(error, hash)));
    await this.save({ ...entry, customersend: answer || true }, hash);
  }

  /** The seller took it and said something that isn't an answer: a page for people, or "OK". */
  async #noteTry(error: unknown, hash: string): Promise<never> {
    const entry = await this.load(hash);
    if (error instanceof SyntaxError) await this.save({ ...entry, tries: (entry.tries ?? 0) + 1 }, hash);
    throw error;
  }

  /** Addresses and names of people shall not lie about for ever. */
  async prepare(): Promise<void> {
    await this.settle();
    for (const [hash, { txid, updated }] of this.#all())
      // Nor those of a record without a readable date
      if (!txid && !(Number(updated) + KEPT >= Date.now()) && !(await this.#isPaid(hash))) await this.remove(hash);
    const { deviceStorage, sdk } = this.#app;
    // Hardly anybody has typed a key, so that code isn't always there. How old a note is only the network can tell
    if (deviceStorage.getItem(TYPED_KEYS) && (await sdk.node.get.isKnown()))
      (await import("./many-outputs")).tidyTypedKeys(deviceStorage, sdk.node.get.timeDifference);
  }

  /** Whether a request is paid or will be: by an account that wasn't here since, or now, while the clock was wrong. */
  async #isPaid(hash: string): Promise<boolean> {
    const [request] = requestsIn([[hash, {}]]);
    const outcome = request && (await this.#app.sdk.orders.find(orderOf(request.info, request.time)));
    return outcome !== undefined && outcome.status !== "refused";
  }

  #own(): [string, PaymentRecord][] {
    return this.#all().filter(([, { account }]) => account === this.#app.user.address.value);
  }

  /** Without those that nobody can read. */
  #all(): [string, PaymentRecord][] {
    const { deviceStorage } = this.#app;
    return deviceStorage
      .keys()
      .filter((key) => key.startsWith(PREFIX))
      .flatMap((key): [string, PaymentRecord][] => {
        const entry = entryOf(deviceStorage.getItem(key));
        return entry ? [[key.slice(PREFIX.length), entry]] : [];
      });
  }
}

function requestsIn(entries: readonly [hash: string, entry: PaymentRecord][]): readonly KnownRequest[] {
  return entries.flatMap(([hash, entry]) => {
    try {
      const info = readRequest(hash.replace(TIME, ""));
      const time = Number(TIME.exec(hash)?.[1] ?? 1);
      return info.action === "pay" ? { ...entry, hash, info, time } : [];
    } catch {
      return [];
    }
  });
}

/** Of the records for the same order the one that is paid, or else the latest. */
function bestOf(requests: readonly KnownRequest[], order: string, time: number): KnownRequest | undefined {
  const same = requests.filter((entry) => entry.info.order === order && entry.time === time);
  return same.find(({ txid }) => txid) ?? same[0];
}

/** Where the record of a request lies: each time that it is paid has its own. */
export function recordHash({ hash }: Pick<PaymentRequest, "hash">, time: number): string {
  return time > 1 ? `${hash}|${time}` : hash;
}

/** Each time that it is paid is an order of its own. */
export function orderOf({ order }: Pick<PaymentRequest, "order">, time: number): string {
  return `pay_${order}${time > 1 ? `_${time}` : ""}`;
}

function entryOf(stored: string | null): PaymentRecord | undefined {
  try {
    const { shipmentValue, ...entry } = record(JSON.parse(stored ?? "null")) as RecordOf & PaymentRecord;
    const isAmount = typeof shipmentValue === "number" && shipmentValue >= 0 && shipmentValue < coinsOf(ALL_COINS);
    return { ...entry, ...(isAmount && { shipmentValue }), updated: new Date(text(entry["updated"])) };
  } catch {
    return undefined;
  }
}
