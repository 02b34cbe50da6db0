/**
 * Commands for whoever administers a proxy, as `System16.request` sends them: over the desktop's channels to the proxy of this computer, to
 * others by the signed path "manage". Whoever needs one more adds it here; the local proxies don't compile before they answer it.
 */
import type { Nothing, Path } from "./proxy";

export interface Administration {
  readonly "get.settings": Path<Nothing, ProxySettings>;
  /** Brings the proxy's own node up to date. Minutes may pass. */
  readonly "node.update": Path<{ readonly all: "all" }, object>;
}

export type Command = keyof Administration;

export interface ProxySettings {
  readonly server?: { readonly ports?: { readonly https?: number; readonly wss?: number } };
}

/** Which are asked by "manage" on this computer, too, and which take longer than other requests, in milliseconds. */
export const UNUSUAL: { readonly [Name in Command]?: { readonly manage?: true; readonly patience?: number } } = {
  "node.update": { manage: true, patience: 600_000 },
};
