/** What happens when the network tells of a block or of coins. Each kind of message has an entry; others add listeners to it. */
import { unitsOf, coinsOf, units } from "../base/amounts";
import { isLocked } from "../net/locked-output";
import type { TransactionRecord } from "../net/wire/records";
import type { MissedBlocks, SocketMessage } from "../net/wire/socket";
import type { Notice } from "./notice";

/** With the name of its kind, which some have elsewhere on the wire. */
type Named<Message> = Message extends { readonly msg?: infer Name }
  ? "msg" extends keyof Message
    ? Message & { readonly msg: NonNullable<Name> }
    : never
  : never;
/** What a transaction was for stands in `type`, so that all of them go the same way. */
type Coins<Message> = Message extends { readonly msg: "transaction"; readonly mesType?: infer Purpose }
  ? Omit<Message, "mesType"> & { readonly type?: Purpose }
  : Message;
type Kinds = Coins<Named<SocketMessage>> | ({ readonly msg: "newblocks" } & MissedBlocks);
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

/** What a transaction means for the signed-in person, whom it has paid. */
export type IncomingCoins = Required<Pick<Notice, "tx" | "amountall">> & CoinsOrigin;
/** Where coins come from, and why. */
export type CoinsOrigin = Pick<Notice, "address" | "user" | "opmessage" | "cointype">;

export interface MessageHost {
  readonly address: () => string;
  transaction(txid: string): Promise<TransactionRecord>;
  /** `isNew`: the sender's profile has changed with it. */
  origin(transaction: TransactionRecord, isNew: boolean): Promise<CoinsOrigin>;
  /** The queue counts unconfirmed coins and confirmations with these. */
  readonly queue: {
    transaction(message: MessageOf<"transaction">): void;
    block(message: { readonly height: number; readonly difference: number | undefined }): void;
  };
  readonly chain: { height(): number; heard(height: number): void };
  /** Every block that comes over the socket, also one that is known. */
  wsBlock(height: number): void;
  /** A block that is new, in the order in which others have to hear of it. */
  newBlock(message: MessageOf<"new block" | "newblocks">): void;
}

export function messageTable(host: MessageHost): MessageTable {
  /** The last height of which listeners were told. The chain's own height may have become known in other ways. */
  let told = 0;
  /** Blocks have passed without a word of what was in them: nodes tell only heights, and a line that was down tells nothing. */
  let isBehind = false;
  const follow = (message: MessageOf<"new block" | "newblocks">): "new" | "known" | "nothing" => {
    const height = heightOf(message);
    if (height === undefined) return "nothing";
    // The first summary tells what was missed while the page was closed: it is news even if its height is known already
    const isFirst = told === 0;
    const known = told || host.chain.height();
    told = Math.max(known, height);
    host.chain.heard(height);
    if (message.msg === "new block") host.wsBlock(height);
    const isNew = height > known;
    const isSummary = message.msg === "newblocks";
    if (!isSummary && isNew) isBehind ||= !("sharesLang" in message) || (known > 0 && height > known + 1);
    if (isNew || (isSummary && (isBehind || isFirst))) host.newBlock(message);
    if (isSummary && height >= known) isBehind = false;
    if (!isNew) return "known";
    // Before the first height is known nobody can say how many blocks have passed
    host.queue.block({ height, difference: known > 0 ? height - known : undefined });
    return "new";
  };
  return {
    transaction: {
      async loadMore(message) {
        host.queue.transaction(message);
        // Its comment tells of a donation
        if (message.donation) return ignored;
        const transaction = await host.transaction(message.txid);
        const coins = incoming(transaction, message, host.address());
        return coins ? { ...coins, ...(await host.origin(transaction, message.type === "userInfo")) } : ignored;
      },
      clbks: new Map(),
    },
    "new block": {
      loadMore: async (message) => (follow(message) === "new" ? undefined : ignored),
      clbks: new Map(),
    },
    // The summary of what was missed is heard although its last block may be known
    newblocks: {
      loadMore: async (message) => (follow(message) === "nothing" ? ignored : undefined),
      clbks: new Map(),
    },
  };
}

function heightOf(message: MessageOf<"new block" | "newblocks">): number | undefined {
  const height = Number(("block" in message ? message.block : undefined) ?? message.height);
  return Number.isSafeInteger(height) && height > 0 ? height : undefined;
}

function incoming(
  { vin, vout, coinstake }: TransactionRecord,
  { addr, nout }: MessageOf<"transaction">,
  address: string,
): Pick<IncomingCoins, "tx" | "amountall"> | undefined {
  const mine = vout.filter((one) => one.scriptPubKey.addresses[0] === (addr || address) && !isLocked(one));
  const output = mine.find(({ n }) => nout === undefined || n === Number(nout));
  if (!output) return undefined;
  return {
    tx: { amount: output.value, coinbase: coinstake || vin[0]?.coinbase !== undefined },
    amountall: coinsOf(units(mine.reduce((sum, { value }) => sum + unitsOf(value), 0))),
  };
}
