/** What a proxy remembers over restarts: whatever its administrators have changed. Of secrets it keeps nothing but what they are good for. */
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import type { TorMode } from "../../src/net/wire/administration";
import { FIRST_WALLET } from "../chain/wallets";

export interface Kept {
  readonly admins: readonly string[];
  readonly bots: readonly string[];
  readonly transactions: readonly string[];
  readonly hexCaptcha: boolean;
  readonly domain: string;
  /** Name of the certificate's file; empty for the one that the proxy has made itself. */
  readonly certificate: string;
  readonly firebaseId: string;
  readonly tor: {
    readonly mode: TorMode;
    readonly useSnowFlake2: boolean;
    readonly customObfs4: readonly string[] | false;
  };
  /** Milliseconds since 1970 when it was last started; 0 when it was stopped, whatever its mode is. */
  readonly torSince: number;
  readonly translation: string;
  /** Pays newcomers. */
  readonly wallet: {
    /** Those from which it has ever paid; the last one is the present one. */
    readonly addresses: readonly string[];
    /** Of a key that is set and not yet applied. */
    readonly next?: string;
    /** Without its key it pays nobody. */
    readonly hasKey: boolean;
  };
  readonly node: KeptNode;
  /** Nodes that people have listed for everybody, by their hosts. */
  readonly listed: Readonly<Record<string, ListedNode>>;
  /** Keys of candidates that are asked now. */
  readonly admitted: readonly string[];
  /** Milliseconds since 1970 from which on it counts. */
  readonly counted: {
    readonly nodes: number;
    readonly cache: number;
    readonly remote: number;
    readonly videos: number;
  };
  /** Where it was the first time, if it may be anywhere. */
  readonly port: number;
}

/** The node that the proxy runs itself. */
export interface KeptNode {
  /** Empty: none is installed. */
  readonly version: string;
  readonly isOn: boolean;
  /** The block that it had reached when it was last switched off. */
  readonly height: number;
  readonly binPath: string;
  readonly ndataPath: string;
  /** Of its wallet. */
  readonly addresses: readonly string[];
  /** The wallet as it was last exported. */
  readonly exported: readonly string[];
}

export interface ListedNode {
  readonly owner: string;
  readonly node: Readonly<Record<string, string>>;
}

export const NO_NODE: KeptNode = {
  version: "",
  isOn: false,
  height: 0,
  binPath: "/usr/local/bin/tessarined",
  ndataPath: "/var/lib/tessarine",
  addresses: [],
  exported: [],
};

/** As long as its servers may have run. */
const DAYS = 12 * 86_400_000;

export class Memory {
  readonly #file: string | undefined;
  #kept: Kept;
  /** Called after each change. */
  readonly listeners = new Set<() => void>();

  /** Without a file it lasts as long as the proxy. */
  constructor(file: string | undefined, beginning: Pick<Kept, "admins" | "hexCaptcha">) {
    this.#file = file;
    const start = Date.now() - DAYS;
    this.#kept = {
      bots: [],
      transactions: [],
      domain: "",
      certificate: "",
      firebaseId: "org.corvella.app",
      tor: { mode: "neveruse", useSnowFlake2: false, customObfs4: false },
      torSince: start,
      translation: "slowwords",
      wallet: { addresses: [FIRST_WALLET.address], hasKey: true },
      node: NO_NODE,
      listed: {},
      admitted: [],
      counted: { nodes: start, cache: start, remote: start, videos: start },
      port: 0,
      ...beginning,
      ...(file !== undefined && read(file)),
    };
  }

  get now(): Kept {
    return this.#kept;
  }

  change(news: Partial<Kept>): void {
    this.#kept = { ...this.#kept, ...news };
    if (this.#file !== undefined) write(this.#file, this.#kept);
    for (const listener of this.listeners) listener();
  }
}

function read(file: string): Partial<Kept> {
  try {
    return JSON.parse(readFileSync(file, "utf8")) as Partial<Kept>;
  } catch {
    return {};
  }
}

/** Whole or not at all. */
function write(file: string, kept: Kept): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.part`, JSON.stringify(kept));
  renameSync(`${file}.part`, file);
}
