/**
 * What travels between the application and the network's servers: every proxy path and node method with its parameters and
 * answer. The local network shares these types and nothing else with the application.
 */

/** A proxy's answer: `data`, or an error with another status than 2xx. */
export type ProxyAnswer<Data> = { readonly data: Data } | { readonly error: string | NodeError };

export interface NodeError {
  readonly code: number;
  readonly message?: string;
}

/** `POST /<path>` with a JSON body. */
export interface ProxyPaths {
  readonly ping: {
    readonly parameters: Readonly<Record<string, never>>;
    readonly answer: { readonly session: string; readonly height: number; readonly node: string };
  };
  readonly peertubeserversList: {
    readonly parameters: Readonly<Record<string, never>>;
    readonly answer: { readonly archivedPeertubeServers: readonly string[] };
  };
}

/** `POST /rpc/<method>`. */
export interface NodeMethods {
  readonly getnodeinfo: { readonly parameters: readonly []; readonly answer: NodeInfo };
}

export interface NodeCall<Method extends keyof NodeMethods = keyof NodeMethods> {
  readonly method: Method;
  readonly parameters: NodeMethods[Method]["parameters"];
  readonly cachehash?: string;
  readonly options?: Readonly<Record<string, unknown>>;
}

export interface NodeInfo {
  readonly version: string;
  readonly chain: "main" | "test";
  /** Seconds since 1970. */
  readonly time: number;
  readonly lastblock: { readonly height: number; readonly hash: string };
}
