/** How the client reaches the two proxies that are no servers: the one in the desktop's shell, and the gateway to nodes. */
import type { Administration, Command } from "./wire/administration";
import type { NodeOptions } from "./wire/node";
import type { NodeKey } from "./wire/proxy";

/**
 * A proxy's line for administration and state reports. In the desktop's shell it also carries the calls to the proxy on this
 * computer. Every request settles; failures are those of a remote proxy.
 */
export interface System16 {
  /** In the desktop's shell for its own proxy, else through the signed path "manage". */
  request<Name extends Command>(
    action: Name,
    data: Administration[Name]["data"],
  ): Promise<Administration[Name]["answer"]>;
  rpc(method: string, parameters: readonly unknown[], options: NodeOptions): Promise<unknown>;
  fetch(path: string, data: object): Promise<unknown>;
  listen(): void;
  stop(): void;
  /** Takes a report that came over the notification socket. */
  tick(report: unknown): void;
  readonly clbks: { readonly tick: Map<string, (settings: unknown, state: unknown, changed: boolean) => void> };
  readonly wssdummy: WssDummy;
}

/** Stands in for the notification socket of a direct proxy. The gateway's tells of new blocks and takes whatever it is sent. */
export interface WssDummy {
  send(text: string): void;
  close(): void;
  listen(receive: (text: string) => void): void;
}

/** Talks to nodes itself and answers as a proxy would. */
export interface LocalNodeProxy {
  /** Settles when it has started. */
  init(): Promise<unknown>;
  destroy(): void;
  /** After `until`, milliseconds since 1970, nothing is sent any more. */
  rpc(method: string, parameters: readonly unknown[], options: NodeOptions, until?: number): Promise<unknown>;
  fetch(path: string, data: object): Promise<unknown>;
  /** Keys of up to so many nodes that each speak for themselves. */
  voices(most: number): readonly string[];
  readonly wssdummy: WssDummy;
  /** The node that it prefers. */
  readonly current?: (NodeKey & { readonly host?: string }) | undefined;
}
