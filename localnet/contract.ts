/**
 * What the parts of the local network hand each other. The chain takes transactions and knows coins; the records file what
 * people say with them and answer feeds; proxies stand before both and speak to clients.
 */
import type { NodeInfo, TransactionRecord, TransferRecord, UnspentRecord, VideoRecord } from "../src/net/wire/records";

/** Seconds since 1970. Tests hand in one that they turn themselves. */
export type Clock = () => number;

/** A social act or a plain transfer that the chain has accepted. */
export interface Act {
  readonly txid: string;
  /** The word in the data output; "" for a transfer. */
  readonly tag: string;
  /** The record that came with the transaction; its digest has been checked. */
  readonly record: unknown;
  /** Owner of the first input. */
  readonly author: string;
  readonly time: number;
  /** Base units that went to nobody: inputs less outputs. */
  readonly burnt: number;
  /** Base units by receiver, without the change. */
  readonly payments: ReadonlyMap<string, number>;
}

/** A node's "no". Codes are those of the network; clients react to each in their own way. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message = `Refused with ${code}`,
  ) {
    super(message);
  }
}

export type Prize = "post" | "post's referrer" | "comment" | "comment's referrer";

/** Coins and transactions. */
export interface ChainNode {
  info(): NodeInfo;
  /** Takes a transaction; answers its id, also when it is offered again. Fails with a `Refusal`. */
  send(hex: string, record?: unknown, kind?: string): string;
  transaction(txid: string): TransactionRecord;
  /** The same as it was sent, in hex. */
  bytes(txid: string): string;
  unspent(addresses: readonly string[]): readonly UnspentRecord[];
  /** Those that touch any of the addresses, newest first. */
  touching(addresses: readonly string[]): readonly TransactionRecord[];
  /** Payments in blocks above a height, newest first. */
  transfers(from: string, to: string, since: number, messages?: readonly string[]): readonly TransferRecord[];
  /** Puts waiting transactions into as many blocks. */
  mine(blocks?: number): void;
  /**
   * Pays from the world's own purse, or from wallets that some server of the network keeps at these addresses: the chain knows them, and asks for no
   * signature. Answers the transaction's id.
   */
  give(address: string, amount: number, from?: readonly string[]): string;
  /** What the network pays to somebody who has won, or who has brought the winner. */
  reward(address: string, amount: number, prize?: Prize): string;
  /** Forgets a waiting transaction as if it had never come. */
  forget(txid: string): void;
  readonly height: number;
  readonly listeners: ChainListeners;
}

export interface ChainListeners {
  /** An act is in: at once as waiting, and again with its block's height. */
  readonly act: Set<(act: Act, height?: number) => void>;
  readonly block: Set<(height: number) => void>;
}

/** Node methods that need the chain; all others are the records'. */
export type OfTheChain =
  | "getnodeinfo"
  | "getpeerinfo"
  | "txunspent"
  | "getrawtransaction"
  | "getaddresstransactions"
  | "getfromtotransactions"
  | "getmissedinfo"
  | "getactivities"
  | "estimateSmartFee"
  | "sendrawtransaction"
  | "sendrawtransactionwithmessage";

export type Filed = readonly [act: Act, height: number];

/** What people have said. Files acts and answers node methods. */
export interface Records {
  /** People may do only so much in a day. Who sends hundreds of acts turns that off. */
  hasLimits: boolean;
  /**
   * Files what was said before the world began. Otherwise that waits for the first question, since many worlds only see
   * payments.
   */
  recall(): void;
  /** Refuses what the network's rules forbid: a taken name, one's own post scored, too long a text. */
  check(act: Act): void;
  file(act: Act, height?: number): void;
  /** Answers a node method that is not about coins; nothing when it knows no such method. */
  answer(method: string, parameters: readonly unknown[]): { readonly data: unknown } | undefined;
  /** Acts in blocks above a height, newest first. */
  since(height: number): readonly Filed[];
  /** What a video server would tell of a link. */
  video(link: string): VideoRecord | undefined;
  /** A video is new, or gone. */
  addVideo(link: string, video: VideoRecord | undefined): void;
}

/** Somebody who lives in the seeded world. */
export interface Person {
  readonly name: string;
  readonly address: string;
  /** Four have phrases that never change; `npm start` prints them. */
  readonly phrase?: string;
  readonly privateKey: Uint8Array;
  readonly language: string;
}

export interface World {
  readonly chain: ChainNode;
  readonly records: Records;
  readonly people: readonly Person[];
  /** Address of the network's own account. */
  readonly official?: string | undefined;
  readonly clock: Clock;
}
