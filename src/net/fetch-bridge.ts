/**
 * Requests that the desktop's worker hands to the privileged process, by way of a page: the worker reaches only pages, and only the process has
 * a way through Tor. What travels on both roads is described here; bytes go as they are.
 */
declare module "../page/desktop-channels" {
  interface Channels {
    /** Whether the process would ask this address through Tor. */
    AltTransportActive: { ask: (url: string) => boolean };
    "FetchBridge:Request": { told: readonly [id: string, request: CarriedRequest] };
    [abort: `FetchBridge:${string}:Abort`]: { told: undefined };
    /** Bytes that have reached their reader. */
    [taken: `FetchBridge:${string}:Taken`]: { told: number };
    [head: `FetchBridge:${string}:InitialData`]: { heard: AnswerHead };
    [data: `FetchBridge:${string}:Data`]: { heard: Uint8Array };
    [end: `FetchBridge:${string}:End`]: { heard: undefined };
    [error: `FetchBridge:${string}:Error`]: { heard: undefined };
  }
}

/** The request's other plain settings travel beside these. */
export interface CarriedRequest {
  readonly url: string;
  readonly method: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body?: Uint8Array;
}

export interface AnswerHead {
  readonly url: string;
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
}

/** Between worker and page. */
export type FetchMessage =
  /** From a page that passes requests on from now on. Nobody answers those that went to another one. */
  | { readonly name: "Begin"; readonly id: "" }
  | { readonly name: "Request"; readonly id: string; readonly data: CarriedRequest }
  | { readonly name: "Abort" | "End" | "Error"; readonly id: string }
  | { readonly name: "Taken"; readonly id: string; readonly data: number }
  | { readonly name: "InitialData"; readonly id: string; readonly data: AnswerHead }
  | { readonly name: "Data"; readonly id: string; readonly data: Uint8Array };

export function openFetchChannel(name: string, hear: (message: FetchMessage) => void) {
  const channel = new BroadcastChannel(name);
  channel.addEventListener("message", ({ data }) => hear(data as FetchMessage));
  return {
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- It never leaves this one
    send: (message: FetchMessage) => channel.postMessage(message),
    close: () => channel.close(),
  };
}
