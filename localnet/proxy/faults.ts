/** Faults on order: what a server does wrong with its next answers, so that tests see how the application takes it. */
import type { Command } from "../../src/net/wire/administration";
import type { NodeMethods } from "../../src/net/wire/node";
import type { ProxyPaths } from "../../src/net/wire/proxy";
import type { Action } from "./registry";

export interface Fault {
  /** Does what was asked, and only then answers wrongly. */
  readonly accept?: boolean;
  /** Closes the connection without an answer. */
  readonly lose?: boolean;
  /** Fails with a node's code or a proxy's word. */
  readonly refuse?: number | string;
  /** Says nothing but this HTTP status; 261 means code 261. */
  readonly status?: number;
  /** Answers with a page in place of JSON. */
  readonly garbage?: boolean;
  /** Answers this in place of the truth: another height, no coins, no better node. */
  readonly data?: unknown;
  /** Milliseconds until the answer begins. Alone it delays the true answer. */
  readonly late?: number;
  /** Milliseconds between the answer's beginning and its end. */
  readonly slowBody?: number;
}

/** Commands to proxies go by their own names, not by that of the path. */
type ProxyCall = keyof NodeMethods | Exclude<keyof ProxyPaths, "manage"> | Command | Action;

export class Faults<Call extends string = ProxyCall> {
  readonly #ordered: { readonly calls: readonly string[]; readonly fault: Fault; times: number }[] = [];

  /** Orders a fault for the next call of a node method or path, or of any of several; more come one after the other. */
  next(calls: Call | readonly Call[], fault: Fault, times = 1): void {
    this.#ordered.push({ calls: [calls].flat(), fault, times });
  }

  /** All is well again. */
  forget(): void {
    this.#ordered.length = 0;
  }

  take(call: string): Fault | undefined {
    const entry = this.#ordered.find(({ calls, times }) => times > 0 && calls.includes(call));
    if (entry) entry.times -= 1;
    return entry?.fault;
  }
}
