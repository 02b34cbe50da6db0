/** What the queue asks of its surroundings. It needs no page: tests hand in a chain of their own and turn the clock. */
import type { CodedError } from "../base/coded-error";
import type { ECPair } from "../chain/ecpair";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { Readiness, RecordOf } from "../payloads/payload";

export interface QueueHost {
  readonly network: QueueNetwork;
  readonly storage: QueueStorage;
  readonly prompts: QueuePrompts;
  /** The test network. */
  readonly test: boolean;
  /** Milliseconds since 1970 on this device. */
  now(): number;
  /** Seconds by which the node's clock is ahead. */
  timeDifference(): number;
  /**
   * Asks a node for that difference, unless it is known. Answers whether it is. Missing where the device's clock is
   * right.
   */
  knowsTime?(): Promise<boolean>;
  /** From 0 up to, not including, 1. */
  random(): number;
  signedIn(): { readonly address: string; readonly keyPair: ECPair } | undefined;
  /** The signed-in person's further addresses with their keys. Missing for a typed key, which has only one. */
  walletAddresses?(): readonly { readonly address: string; readonly keyPair: ECPair }[];
  /** The coins, of which there may be very many, aren't stored: they are asked for at each start. */
  readonly forgetsCoins?: boolean;
  readonly videoReady: Readiness;
  /** What went wrong, without anything that a stranger could send or read. */
  log(row: { readonly method: string; readonly code: unknown; readonly txid: string }): void;
}

export interface QueueNetwork {
  unspent(addresses: readonly string[]): Promise<readonly UnspentRecord[]>;
  /** Fails with -5 or -8 when the node doesn't know it. */
  transaction(txid: string): Promise<TransactionRecord>;
  /** The transaction's bytes in hex, as one proxy after another gives them. Not to be trusted. */
  bytes(txid: string): AsyncIterable<unknown>;
  /** What every proxy says of the transaction: its record, or why there is none. */
  transactionWide(txid: string): Promise<readonly (TransactionRecord | CodedError)[]>;
  /** `until`: milliseconds since 1970 after which it may neither be sent nor repeated. */
  send(hex: string, until: number | undefined, record?: RecordOf, kind?: string): Promise<unknown>;
  /** Coins for a virtual byte. */
  feeRate(): Promise<number>;
  /**
   * Answers the id of a proxy that gives first coins: `asked`, which had an earlier request, if it is still among the
   * proxies. `isQuiet`: the person hasn't pressed anything, so nothing on the screen shows the search.
   */
  proxyWithCoins(isQuiet: boolean, asked?: string): Promise<string>;
  requestCoins(proxy: string, request: { address: string; captcha: string; key: Reason }): Promise<unknown>;
}

export interface QueueStorage {
  getItem(key: string): string | null;
  /** False when it could not be kept. */
  setItem(key: string, text: string): boolean;
  removeItem(key: string): void;
  /** Whether anything is stored there. If so, a write that fails means a full storage, not a forbidden one. */
  isUsed?(): boolean;
  /** Calls `changed` with what another tab has written under `key`. Answers a function that ends it. */
  listen(key: string, changed: (text: string | null) => void): () => void;
  /** Runs `work` while no other tab runs any of this name. The next one to run finds all that it has stored. */
  exclusively<Result>(name: string, work: () => Result | Promise<Result>): Promise<Result>;
}

export type Reason = "registration" | "balance";

export interface QueuePrompts {
  /** Answers the solved captcha's id. */
  captcha(reason: Reason, proxy: string): Promise<string>;
  support(reason: Reason, error: unknown, proxy: string | undefined): void;
  /** Asks for another name. Settles once a new profile is queued. */
  changeUserName(): Promise<void>;
}

/** Where all acts are noted, by account. */
export const ACTS = "actions_v0";

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
