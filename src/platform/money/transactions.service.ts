/** What nodes say of transactions: payments between two people, boosts, and what a single one means. */
import { hexToBytes } from "../../base/hex-bytes";
import type { OnDemand } from "../../base/on-demand";
import { retry } from "../../base/polling";
import { waitPromise } from "../../base/wait";
import { CodedError } from "../../base/coded-error";
import { payments } from "../../chain/payments";
import type { Application } from "../../frame/application";
import type { TransactionRecord, TransferRecord } from "../../net/wire/records";
import { messageOf, rewardOf, type Reward } from "../../records/transaction-words";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly transactions: OnDemand<TransactionsService>;
  }
}

type App = Pick<Application, "api" | "errors" | "platform" | "sdk" | "user" | "zsdk">;

interface Search {
  /** Asks the network in any case. */
  readonly update?: boolean;
  /** The height from which on they are wanted. */
  readonly since?: number;
  /** Only those that say one of them. */
  readonly messages?: readonly string[];
}

/** A year of blocks. */
const DEPTH = 12 * 43_200;
const PATIENCE = 60_000;

export default class TransactionsService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Payments from one address to another, with those that are still on their way. */
  async getfromtotransactions(from: string, to: string, search: Search = {}): Promise<readonly TransferRecord[]> {
    return this.#withLatest(await this.#list(from, to, search), from, to);
  }

  /** The same as this device has heard of it last, without asking anybody. Nothing when it never has. */
  async getkept(from: string, to: string): Promise<readonly TransferRecord[] | undefined> {
    const { getfromtotransactions } = this.#app.zsdk;
    const list = await getfromtotransactions.last<readonly TransferRecord[]>(this.#keyOf(from, to));
    return list && this.#height > 0 ? this.#withLatest(list, from, to) : undefined;
  }

  /**
   * The same as the network knows it now, with what another device of the payer has just sent. When nobody says whether there is such a
   * payment, the list isn't whole.
   */
  async getall(
    from: string,
    to: string,
  ): Promise<{ readonly list: readonly TransferRecord[]; readonly isWhole: boolean }> {
    await this.#awaitHeight();
    const isMet = this.#app.zsdk.getfromtotransactions.meet(from, to, this.#height).then(
      () => true,
      () => false,
    );
    const known = await this.#list(from, to, { update: true });
    const isWhole = await isMet;
    return { list: await this.#withLatest(known, from, to), isWhole };
  }

  async #list(
    from: string,
    to: string,
    { update = false, since, messages }: Search,
  ): Promise<readonly TransferRecord[]> {
    await this.#awaitHeight();
    const { api, zsdk } = this.#app;
    const height = since ?? this.#height - DEPTH;
    const parameters = messages ? ([from, to, height, messages] as const) : ([from, to, height] as const);
    const ask = () => api.rpc("getfromtotransactions", parameters);
    return zsdk.getfromtotransactions.request(ask, this.#keyOf(from, to, { since, messages }), { update });
  }

  #withLatest(list: readonly TransferRecord[], from: string, to: string): Promise<readonly TransferRecord[]> {
    return this.#app.zsdk.getfromtotransactions.tempAdd(list, from, to, this.#height);
  }

  async #awaitHeight(): Promise<void> {
    const { errors, platform } = this.#app;
    const isReady = () => platform.currentBlock > 0 || (errors.connection() && this.#height > 0);
    await Promise.race([retry(isReady), waitPromise(PATIENCE)]);
    if (!this.#height) throw new CodedError("currentBlock is empty");
  }

  #keyOf(from: string, to: string, { since = DEPTH, messages = [] }: Search = {}): object {
    return { from, to, since, messages, asked: this.#app.user.address.value };
  }

  /** Without a connection that of the last visit. */
  get #height(): number {
    return this.#app.sdk.node.get.lastBlock;
  }

  async getboostsbyaddress({
    address,
    topHeight = 0,
    direction = "both",
    count = 20,
    offset = 0,
  }: {
    readonly address: string;
    readonly topHeight?: number;
    readonly direction?: "both" | "sent" | "received";
    readonly count?: number;
    readonly offset?: number;
  }) {
    if (!address) throw new CodedError("address");
    return this.#app.api.rpc("getboostsbyaddress", [address, topHeight, direction, count, offset]);
  }

  /** What an address has won in this transaction. */
  async getCoibaseType(transaction: TransactionRecord, address: string): Promise<Reward | undefined> {
    return rewardOf(transaction, address);
  }

  async getOpreturn(transaction: TransactionRecord): Promise<string> {
    return messageOf(transaction);
  }

  /** Who has signed an input. */
  async addressFromScryptSig(asm = ""): Promise<string> {
    const [, key = ""] = asm.split(" ");
    try {
      return payments.p2pkh({ pubkey: hexToBytes(key) }).address ?? "";
    } catch {
      return "";
    }
  }
}
