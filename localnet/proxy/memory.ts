/** What a proxy remembers over restarts: whatever its administrators have changed. Of keys it keeps only addresses. */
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
  /** When Tor was last started, in milliseconds since 1970; 0 when it was stopped, whatever its mode is. */
  readonly torSince: number;
  readonly translation: string;
  /** The wallet that pays newcomers their first coins. */
  readonly wallet: {
    /** All addresses from which it has ever paid; the last one is the present one. */
    readonly addresses: readonly string[];
    /** Address of a key that has been set, but not yet applied. */
    readonly next?: string;
    /** Without its key it pays nobody. */
    readonly hasKey: boolean;
  };
  readonly node: KeptNode;
  /** Nodes that people have listed for everybody, by their hosts. */
  readonly listed: Readonly<Record<string, ListedNode>>;
  /** Keys of candidates that an administrator has added to the nodes that the proxy asks. */
  readonly admitted: readonly string[];
  /** Since when the proxy has counted each of these, in milliseconds since 1970. */
  readonly counted: {
    readonly nodes: number;
    readonly cache: number;
    readonly remote: number;
    readonly videos: number;
  };
  /** The port that `listenAsBefore` got the last time; 0 before the first time. */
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
  /** Addresses of the node's wallet. */
  readonly addresses: readonly string[];
  /** The wallet's addresses when it was last exported. */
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

/** For so long a new proxy claims to have run: otherwise all its counters would begin at 0. */
const DAYS = 12 * 86_400_000;

export class Memory {
  readonly #file: string | undefined;
  #kept: Kept;
  /** Called after each change. */
  readonly listeners = new Set<() => void>();

  /** Without a file the proxy forgets everything when it ends. */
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

/** If the process ends while it writes, the old file is still whole. */
function write(file: string, kept: Kept): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.part`, JSON.stringify(kept));
  renameSync(`${file}.part`, file);
}
