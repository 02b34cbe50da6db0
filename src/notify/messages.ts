/** What happens when the network tells of a block or of coins. Each kind of message has an entry; others add listeners to it. */
import type { SocketMessage, TransactionRecord } from "../net/wire";

type Kinds = Extract<SocketMessage, { readonly msg: string }>;
export type MessageKind = Kinds["msg"];
export type MessageOf<Kind extends MessageKind> = Extract<Kinds, { readonly msg: Kind }>;

/** One kind of message: how to load what it refers to, and who wants to hear of it. */
export interface MessageEntry<Kind extends MessageKind = MessageKind, Loaded = unknown> {
  /** Answers what the listeners get, or `ignored` when the message ends here. */
  loadMore?(message: MessageOf<Kind>): Promise<Loaded | typeof ignored>;
  readonly clbks: Map<string, (message: MessageOf<Kind>, loaded: Loaded | undefined) => void>;
}

export const ignored = Symbol("ignored");

export interface MessageTable {
  readonly transaction: MessageEntry<"transaction", IncomingCoins>;
  readonly "new block": MessageEntry<"new block", undefined>;
  readonly newblocks: MessageEntry<"newblocks", undefined>;
}

/** A transaction that paid the signed-in person. */
export interface IncomingCoins {
  readonly txinfo: TransactionRecord;
  /** Whole coins of the output that the message names, and of all outputs to this person. */
  readonly amount: number;
  readonly amountall: number;
  readonly sender: string | undefined;
}

export interface MessageHost {
  readonly address: () => string;
  transaction(txid: string): Promise<TransactionRecord>;
  /** The queue counts unconfirmed coins and confirmations with these. */
  readonly queue: {
    transaction(message: MessageOf<"transaction">): void;
    block(message: { readonly height: number; readonly difference: number }): void;
  };
  readonly chain: { height(): number; heard(height: number): void };
  /** Every block, also one that is known: how far missed events are covered. */
  wsBlock(height: number): void;
  /** A block that is new, in the order in which others have to hear of it. */
  newBlock(message: MessageOf<"new block" | "newblocks">): void;
}

export function messageTable(host: MessageHost): MessageTable {
  /** Answers whether the block is a new one. */
  const follow = (message: MessageOf<"new block" | "newblocks">): boolean => {
    const { height } = message;
    const difference = height - host.chain.height();
    host.chain.heard(height);
    host.wsBlock(height);
    if (!(difference > 0)) return false;
    host.newBlock(message);
    host.queue.block({ height, difference });
    return true;
  };
  return {
    transaction: {
      async loadMore(message) {
        host.queue.transaction(message);
        const txinfo = await host.transaction(message.txid);
        return incoming(txinfo, message, host.address()) ?? ignored;
      },
      clbks: new Map(),
    },
    "new block": {
      loadMore: async (message) => (follow(message) ? undefined : ignored),
      clbks: new Map(),
    },
    // The summary of what was missed is heard in any case
    newblocks: {
      loadMore: async (message) => void follow(message),
      clbks: new Map(),
    },
  };
}

function incoming(
  txinfo: TransactionRecord,
  { addr, nout }: MessageOf<"transaction">,
  address: string,
): IncomingCoins | undefined {
  const mine = txinfo.vout.filter(({ scriptPubKey }) => scriptPubKey.addresses[0] === (addr || address));
  const output = mine.find(({ n }) => nout === undefined || n === nout);
  if (!output) return undefined;
  return {
    txinfo,
    amount: output.value,
    amountall: mine.reduce((sum, { value }) => sum + value, 0),
    sender: txinfo.vin[0]?.address,
  };
}
