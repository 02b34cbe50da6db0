/**
 * Transactions, and the coins that they move: as the wallet lists them, and from one person to another. Loaded when
 * somebody first asks for any.
 */
import { unitsOf } from "../base/amounts";
import { CodedError } from "../base/coded-error";
import { isLocked } from "../net/locked-output";
import type { TransactionRecord, TransferRecord } from "../net/wire/records";
import type { ActKind } from "../payloads/acts";
import { listOf } from "../payloads/reading";
import type { ShownOf } from "../queue/action";
import type { QueueEvents } from "../queue/actions";
import { optionsOf } from "../queue/options";
import { isPassing } from "../queue/refusals";
import type { Answers, AskOptions, Key } from "./answers";
import { now } from "./expiring-cache";
import type { RecordStoreHost } from "./host";
import { PendingActs, txidsOf } from "./records-of";

/** The height of a payment that is in no block: however many follow, it never counts as confirmed. */
export const NO_BLOCK = Number.MAX_SAFE_INTEGER;

interface AddressesPage {
  /** Whose transactions. */
  readonly addresses: readonly string[];
  /** Only those up to this height; 0 for all. */
  readonly block: number;
  /** From 0. */
  readonly page: number;
  readonly pagesize: number;
}

/** What a transaction means for the owner of some addresses. */
export interface Payment {
  readonly txid: string;
  /** Not sent yet: `txid` is that of the act in the queue. */
  readonly relay: boolean;
  /** 0 until it is in a block. */
  readonly confirmations: number;
  readonly time: Date;
  /** "change" goes from the owner to the owner. */
  readonly direction: "in" | "out" | "change";
  /**
   * Base units that came, left or went to another of the owner's addresses, without change and fee. Acts that carry no coins have 0.
   * Nothing while only the spent coins can tell: nodes list them without their worth, and `readPayment` asks for it.
   */
  readonly amount: number | undefined;
  /** Who paid the owner, or got something. */
  readonly people: readonly string[];
  /** Words that travel with the coins. */
  readonly message: string;
  /** For a post, a boost and all else that people do: the kind, as the chain names it. "htls" for locked coins. */
  readonly act: string;
  /** Coins that nobody has paid: for keeping some, or for what somebody has written. */
  readonly reward: "" | "staking" | "prize";
}

export class Transactions {
  readonly #api: RecordStoreHost["api"];
  readonly #answers: Answers;
  readonly #acts: PendingActs<ActKind>;

  constructor(host: RecordStoreHost, answers: Answers) {
    this.#api = host.api;
    this.#answers = answers;
    this.#acts = new PendingActs(host);
  }

  /** Fails with -5 or -8 when the node doesn't know it. */
  load(txid: string, update = false, { node }: { readonly node?: string } = {}): Promise<TransactionRecord> {
    const options = node === undefined ? {} : { rpc: { fnode: node } };
    return this.#answers.request(() => this.#api.rpc("getrawtransaction", [txid, 1], options), txid, { update });
  }

  /** A transaction as a payment, with an amount whenever that can be found out. */
  async readPayment(record: TransactionRecord, addresses: readonly string[]): Promise<Payment> {
    const { confirmed } = await import("./payment-flows");
    const payment = confirmed(record, addresses);
    if (payment.amount !== undefined) return payment;
    const spent = record.vin.map(async ({ txid = "", vout }) => {
      const output = (await this.load(txid)).vout.find(({ n }) => n === vout);
      if (!output) throw new CodedError("output");
      return unitsOf(output.value);
    });
    return Promise.all(spent).then(
      (values) => confirmed(record, addresses, values),
      () => payment,
    );
  }

  /** A page of those that touch the addresses, newest first. */
  async loadAddressesList({ addresses, block, page, pagesize }: AddressesPage): Promise<readonly TransactionRecord[]> {
    return listOf(await this.#api.rpc("getaddresstransactions", [addresses, block, page, pagesize]));
  }

  /**
   * The same page as payments. The first one begins with what the queue still has in hand, each once; a page with fewer than
   * `pagesize` is the last.
   */
  async loadPayments(page: AddressesPage): Promise<readonly Payment[]> {
    const [{ confirmed, pending }, records] = await Promise.all([
      import("./payment-flows"),
      this.loadAddressesList(page),
    ]);
    const payments = records.map((record) => confirmed(record, page.addresses));
    if (page.page > 0) return payments;
    const listed = new Set(records.map(({ txid }) => txid));
    const waiting = this.#acts
      .actions()
      .filter((action) => action.isLive || isPassing(action.rejected))
      .filter((action) => !txidsOf(action).some((txid) => listed.has(txid)))
      .flatMap((action) => pending(action, page.addresses) ?? []);
    return [...waiting.toSorted((one, other) => Number(other.time) - Number(one.time)), ...payments];
  }
}

/** Coins may go with a comment, too. */
type Paying = "transaction" | "comment";

/** A payment that the queue here doesn't list any more, or never had. */
interface Settled {
  readonly txid: string;
  readonly from: string;
  readonly paid: readonly (readonly [to: string, amount: number])[];
  /** Seconds since 1970. */
  readonly time: number;
  /** The chain's when somebody first asked for payments afterwards. */
  readonly height?: number | undefined;
}

/** Blocks for which a payment counts though no node lists it: the one that is asked may be some behind. */
const BEHIND = 60;
/** So many of these payments are remembered; nodes have listed the others for long. */
const MOST = 50;
/** So many of an address's latest transactions are looked at: more than anybody makes between two blocks. */
const LATEST = 50;
/** Never expires: blocks say when a payment is too old, as the device's clock may be set at any time. */
const SETTLED = { store: "getfromtotransactions", id: "settled", seconds: Number.MAX_SAFE_INTEGER };

/** Payments from one person to another. */
export class Transfers {
  readonly #api: RecordStoreHost["api"];
  readonly #cache: RecordStoreHost["cache"];
  readonly #answers: Answers;
  readonly #acts: PendingActs<Paying>;
  /** As far as this page knows; the cache has those of other tabs, too. */
  #settled: readonly Settled[] = [];
  /** The latest change of these payments, for which the next one waits. */
  #changing: Promise<unknown> = Promise.resolve();

  constructor(host: RecordStoreHost, answers: Answers) {
    this.#api = host.api;
    this.#cache = host.cache;
    this.#answers = answers;
    this.#acts = new PendingActs(host, "transaction", "comment");
  }

  request<Answer>(fetch: () => Promise<Answer>, key: Key, options?: AskOptions): Promise<Answer> {
    return this.#answers.request(fetch, key, options);
  }

  /** The last answer, however old. */
  last<Answer>(key: Key): Promise<Answer | undefined> {
    return this.#answers.last(key);
  }

  /** A payment's block has come, so the queue doesn't list it any more. It is remembered here until nodes list it. */
  async settle(act: ShownOf<Paying>): Promise<void> {
    const { actor, time } = act;
    const txid = act.__action.transaction ?? act.txid;
    const receivers = new Set(ordered(act).map(({ address }) => address));
    const paid = [...receivers].map((to) => [to, paidTo(to, act)] as const);
    if (paid.length > 0) await this.#allSettled({ txid, from: actor, paid, time: time.getTime() / 1000 });
  }

  /** The same for a payment that was refused and has arrived after all. It may wait for its block for long. */
  async arrive({ txid, act: { inputs, outputs } }: QueueEvents["arrived"]): Promise<void> {
    const paid = new Map<string, number>();
    for (const { address, amount, script } of outputs)
      if (!script) paid.set(address, (paid.get(address) ?? 0) + unitsOf(amount));
    await this.#allSettled({ txid, from: inputs[0]?.address ?? "", paid: [...paid], time: now() });
  }

  /**
   * What somebody has paid just now on another device. Nodes' lists of payments lack what is in no block yet, or in one that they haven't seen.
   * `height`: the chain's.
   */
  async meet(from: string, to: string, height: number): Promise<void> {
    const latest = listOf(await this.#api.rpc("getaddresstransactions", [[from], 0, 0, LATEST]));
    for (const record of latest) {
      const isNew = height - (record.height || height) < BEHIND;
      if (!isNew || !record.vin.some(({ address }) => address === from)) continue;
      // The queue follows what this device has sent, and knows when nodes have lost it
      if (this.#acts.actions().some((action) => action.isLive && action.hasMade(record.txid))) continue;
      const received = record.vout.filter((output) => output.scriptPubKey.addresses[0] === to && !isLocked(output));
      const amount = received.reduce((sum, { value }) => sum + unitsOf(value), 0);
      const { txid, nTime: time } = record;
      if (amount > 0) await this.#allSettled({ txid, from, paid: [[to, amount]], time });
    }
  }

  /** All remembered payments, with `news`: another one, or the chain's height for those that have none yet. */
  #allSettled(news: Settled | number): Promise<readonly Settled[]> {
    const listing = this.#changing.then(async () => {
      const { store, id, seconds } = SETTLED;
      const kept = await this.#cache.get(store, id, true).catch(() => undefined);
      const known = [...this.#settled, ...((kept?.data ?? []) as readonly Settled[])];
      const all = new Map(known.map((payment) => [payment.txid, payment]));
      if (typeof news === "object" && !all.has(news.txid)) all.set(news.txid, news);
      const height = typeof news === "number" ? news : undefined;
      this.#settled = [...all.values()].slice(-MOST).map((one) => ({ ...one, height: one.height ?? height }));
      if (JSON.stringify(this.#settled) !== JSON.stringify(kept?.data))
        this.#cache.set(store, seconds, id, this.#settled).catch(() => {});
      return this.#settled;
    });
    this.#changing = listing.catch(() => {});
    return listing;
  }

  /** The list with the payments behind it that are still on their way, or that its node hasn't seen yet. `height`: the chain's. */
  async tempAdd(list: readonly TransferRecord[], from: string, to: string, height: number): Promise<TransferRecord[]> {
    const known = listOf(list);
    const listed = new Set(known.map(({ txid }) => txid));
    const settled = await this.#allSettled(height);
    const acts = this.#acts.expected(({ actor }) => actor === from);
    const isListed = ({ __action }: ShownOf<Paying>) => txidsOf(__action).some((txid) => listed.has(txid));
    const waiting = acts
      .filter((act) => !isListed(act))
      .map((act) => ({ txid: act.txid, time: act.time.getTime() / 1000, amount: paidTo(to, act), height: NO_BLOCK }));
    for (const { __action } of acts) for (const txid of txidsOf(__action)) listed.add(txid);
    const unseen = settled
      .filter((payment) => payment.from === from && !listed.has(payment.txid))
      .filter((payment) => height - (payment.height ?? height) < BEHIND)
      .map(({ txid, time, paid }) => ({ txid, time, amount: new Map(paid).get(to) ?? 0, height: NO_BLOCK }));
    return [...known, ...[...waiting, ...unseen].filter(({ amount }) => amount > 0)];
  }
}

/** Once it is sent, its outputs hold the change, too, and the fee may have come out of the amount. */
function paidTo(to: string, act: ShownOf<Paying>): number {
  const sumOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0);
  const wished = sumOf(ordered(act).flatMap(({ address, value }) => (address === to ? value : [])));
  const { outputs } = act;
  if (outputs.length === 0) return wished;
  return Math.min(wished, sumOf(outputs.flatMap(({ address, amount }) => (address === to ? unitsOf(amount) : []))));
}

function ordered({ __action: { object } }: ShownOf<Paying>) {
  return optionsOf(object).destination?.(object) ?? [];
}
