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

type App = Pick<Application, "api" | "platform" | "user" | "zsdk">;

/** A year of blocks. */
const DEPTH = 12 * 43_200;
const PATIENCE = 60_000;

export default class TransactionsService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Payments from one address to another, with those that are still on their way. `messages`: only those that say one of them. */
  async getfromtotransactions(
    from: string,
    to: string,
    { update = false, since, messages }: { update?: boolean; since?: number; messages?: readonly string[] } = {},
  ): Promise<readonly TransferRecord[]> {
    const { api, platform, user, zsdk } = this.#app;
    await Promise.race([retry(() => platform.currentBlock > 0), waitPromise(PATIENCE)]);
    if (!platform.currentBlock) throw new CodedError("currentBlock is empty");
    const height = since ?? platform.currentBlock - DEPTH;
    const key = { from, to, since: since ?? DEPTH, messages: messages ?? [], asked: user.address.value };
    const parameters = messages ? ([from, to, height, messages] as const) : ([from, to, height] as const);
    const store = zsdk.getfromtotransactions;
    const list = await store.request(() => api.rpc("getfromtotransactions", parameters), key, { update });
    return store.tempAdd(list, from, to, platform.currentBlock);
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
