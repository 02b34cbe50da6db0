/**
 * Commands for whoever administers a proxy, as `System16.request` sends them. Whoever needs one more adds it here; the local proxies don't
 * compile before they answer it. What people read of the answers is checked in `net/administration.ts`.
 */
import type { Nothing, Path } from "./proxy";

/** "neveruse", "auto" or "always": whether the proxy's own requests go through Tor. */
export type TorMode = "neveruse" | "auto" | "always";

export interface Administration {
  readonly "get.settings": Path<Nothing, ProxySettings>;
  readonly "set.server.settings": Path<{ readonly settings: SettingsChange }, object>;
  /** The certificate that the proxy has made itself. */
  readonly "set.server.defaultssl": Path<Nothing, object>;
  readonly "set.server.firebase.clear": Path<Nothing, object>;
  readonly "set.admins.add": Path<{ readonly address: string }, object>;
  readonly "set.admins.remove": Path<{ readonly address: string }, object>;
  /** The private key with which the proxy spends from a wallet that gives coins away. */
  readonly "set.wallet.setkey": Path<{ readonly key: string; readonly privatekey: string }, object>;
  readonly "set.wallet.apply": Path<{ readonly key: string }, object>;
  readonly "set.wallet.removeKey": Path<{ readonly key: string }, object>;
  readonly "set.translateapi.settings": Path<{ readonly api: string; readonly key: string }, object>;
  readonly "bots.get": Path<Nothing, { readonly bots?: readonly string[] }>;
  readonly "bots.add": Path<{ readonly address: string }, object>;
  readonly "bots.addlist": Path<{ readonly addresses: readonly string[] }, object>;
  readonly "bots.remove": Path<{ readonly address: string }, object>;
  /** Posts that the proxy's feeds make use of. */
  readonly "atransactions.get": Path<Nothing, { readonly atransactions?: readonly string[] }>;
  readonly "atransactions.add": Path<{ readonly txid: string }, object>;
  readonly "atransactions.addlist": Path<{ readonly txids: readonly string[] }, object>;
  readonly "atransactions.remove": Path<{ readonly txid: string }, object>;
  readonly "tor.start": Path<{ readonly persistence: false }, object>;
  readonly "tor.stop": Path<{ readonly persistence: false }, object>;
  readonly "node.install": Path<Nothing, object>;
  readonly "node.breakInstall": Path<Nothing, object>;
  /** Brings the proxy's own node up to date. */
  readonly "node.update": Path<{ readonly all: "all" }, object>;
  /** With `all` its data goes too, the wallet among it. */
  readonly "node.delete": Path<{ readonly all?: true }, object>;
  readonly "set.node.enabled": Path<{ readonly enabled: boolean }, object>;
  readonly "set.node.defaultPaths": Path<Nothing, object>;
  readonly "set.node.check": Path<Nothing, object>;
  /** The proxy asks for the path itself, in a dialog of its own. */
  readonly "set.node.binPath": Path<Nothing, object>;
  readonly "set.node.ndataPath": Path<Nothing, object>;
  readonly "set.node.dumpWallet": Path<Nothing, { readonly filename?: string }>;
  /** Fails with `cancel` when the person has closed the proxy's dialog. */
  readonly "set.node.importWallet": Path<Nothing, object>;
  /** The answer is the address. */
  readonly "set.node.wallet.getnewaddress": Path<Nothing, string>;
  /** The answer is the transaction's id. */
  readonly "set.node.wallet.sendtoaddress": Path<{ readonly address: string; readonly amount: number }, string>;
}

export type Command = keyof Administration;

export interface ProxySettings {
  readonly server?: {
    readonly enabled?: boolean;
    readonly hexCaptcha?: boolean;
    readonly domain?: string;
    readonly https?: number | string;
    readonly wss?: number | string;
    /** Other proxies name their ports here, or in both places. */
    readonly ports?: { readonly https?: number; readonly wss?: number };
  };
  readonly tor?: {
    readonly enabled3?: string;
    readonly useSnowFlake2?: boolean;
    readonly customObfs4?: readonly string[] | false;
  };
  readonly firebase?: { readonly id?: string };
  readonly node?: {
    readonly enabled?: boolean;
    readonly binPath?: string;
    readonly ndataPath?: string;
  };
}

/** Only what shall be different. */
export interface SettingsChange {
  readonly enabled?: boolean;
  readonly hexCaptcha?: boolean;
  readonly torenabled3?: TorMode;
  readonly useSnowFlake2?: boolean;
  /** `false` drops the bridges that somebody has given. */
  readonly customObfs4?: readonly string[] | false;
  readonly domain?: string;
  readonly https?: string | number;
  readonly wss?: string | number;
  /** The same ports once more: this is what the proxy goes by. */
  readonly ports?: { readonly https?: string | number; readonly wss?: string | number };
  /** Files as data URLs. */
  readonly ssl?: { readonly cert: string; readonly key: string; readonly passphrase: string; readonly name: string };
  readonly firebase?: { readonly key?: string; readonly id: string };
}

/** These reach the desktop's own proxy over the channel for its administration, all others as its path "manage". */
export const BY_CHANNEL: ReadonlySet<Command> = new Set([
  "get.settings",
  "bots.get",
  "atransactions.get",
  "set.node.enabled",
  "set.node.binPath",
  "set.node.ndataPath",
  "set.node.dumpWallet",
  "set.node.importWallet",
]);

const MINUTE = 60_000;
/** Milliseconds for what takes longer than other requests: downloads, and dialogs in which somebody looks for a file. */
export const PATIENCE: { readonly [Name in Command]?: number } = {
  "node.install": 30 * MINUTE,
  "node.update": 30 * MINUTE,
  "node.delete": 5 * MINUTE,
  "set.node.enabled": 2 * MINUTE,
  "set.node.check": 2 * MINUTE,
  "set.node.binPath": 10 * MINUTE,
  "set.node.ndataPath": 10 * MINUTE,
  "set.node.dumpWallet": 10 * MINUTE,
  "set.node.importWallet": 10 * MINUTE,
};
