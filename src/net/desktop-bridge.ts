/** What `System16` does on request: it administers proxies, and reaches the one in the desktop's own process. */
import { CodedError } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { DesktopChannels } from "../page/desktop-channels";
import { answerWith, type DesktopAnswer } from "../page/desktop-request";
import { tell } from "../page/listeners";
import type { System16 } from "./bridges";
import { isSend, TIMED_OUT } from "./failures";
import type { Proxy16 } from "./proxy";
import { refusal, type Signer } from "./proxy-request";
import { BY_CHANNEL, PATIENCE, type Administration, type Command } from "./wire/administration";
import type { NodeOptions } from "./wire/node";

declare module "../page/desktop-channels" {
  interface Channels {
    "proxy-message": {
      told: (Question | { readonly wss: true; readonly data: string }) & { readonly id: string };
      heard: DesktopAnswer | undefined;
    };
    /** How the proxy is doing. Some wrap it. */
    "proxy-message-tick": { heard: unknown };
    /** Stands for a message of the notification socket. */
    wssdummy: { heard: string };
  }
}

/** Something about its administration, or a call of the proxy's paths. */
type Question = { readonly action: string; readonly data: unknown } | { readonly path: string; readonly data: unknown };

interface Asking {
  /** Milliseconds. */
  readonly patience: number | undefined;
  readonly isSigned?: boolean;
}

interface Report {
  readonly settings?: unknown;
  readonly state?: unknown;
}

/** Milliseconds that a node may take for a transaction. */
const SEND = 120_000;

export class ProxyLine {
  readonly #proxy: Proxy16 | undefined;
  readonly #channels: DesktopChannels | undefined;
  readonly #signer: Signer;
  readonly #listeners: System16["clbks"]["tick"];
  #settings: string | undefined;
  #ends: readonly (() => void)[] = [];
  #receive: ((text: string) => void) | undefined;

  /** Without channels it only administers a remote proxy. */
  constructor(
    proxy: Proxy16 | undefined,
    channels: DesktopChannels | undefined,
    signer: Signer,
    listeners: System16["clbks"]["tick"],
  ) {
    this.#proxy = proxy;
    this.#channels = channels;
    this.#signer = signer;
    this.#listeners = listeners;
  }

  async listen(): Promise<void> {
    await this.stop();
    const channels = this.#desktop;
    this.#ends = [
      channels.listen("proxy-message-tick", (report) => void this.tick(report)),
      channels.listen("wssdummy", (text) => this.#receive?.(text)),
    ];
  }

  async stop(): Promise<void> {
    for (const end of this.#ends) end();
    this.#ends = [];
  }

  /** How the proxy is doing, from whichever way it came. */
  async tick(report: unknown): Promise<void> {
    const outer = report as (Report & { readonly data?: Report }) | undefined;
    const message = outer?.data ?? outer;
    if (!message) return;
    const { settings = {}, state } = message;
    const text = JSON.stringify(settings);
    const isChanged = text !== this.#settings;
    this.#settings = text;
    tell(this.#listeners, settings, state, isChanged);
  }

  async request<Name extends Command>(
    action: Name,
    data: Administration[Name]["data"],
  ): Promise<Administration[Name]["answer"]> {
    const { [action]: patience } = PATIENCE;
    const hasPath = this.#proxy && (!this.#channels || !BY_CHANNEL.has(action));
    const answer = hasPath
      ? this.#proxy.fetchauth("manage", { action, data }, { ...(patience && { timeout: patience }) })
      : this.#ask({ action, data }, { patience });
    return (await answer) as Administration[Name]["answer"];
  }

  rpc(method: string, parameters: readonly unknown[], options: NodeOptions): Promise<unknown> {
    const question = { path: "/rpc/*", data: { method, parameters, options } };
    // A signature has the node's time in it, and this one asks for that
    const isSigned = method !== "getnodeinfo";
    return this.#ask(question, { patience: isSend(method) ? SEND : undefined, isSigned });
  }

  fetch(path: string, data: object): Promise<unknown> {
    const { action = "" } = data as { readonly action?: string };
    const patience = path === "manage" ? PATIENCE[action as Command] : undefined;
    return this.#ask({ path: `/${path}`, data }, { patience });
  }

  /** For its notification socket. Nobody has to answer. */
  async send(text: string): Promise<void> {
    this.#desktop.send("proxy-message", { wss: true, data: text, id: makeid() });
  }

  /** Hears what that socket would say; without `receive` nobody does any more. */
  async hear(receive?: (text: string) => void): Promise<void> {
    this.#receive = receive;
  }

  get #desktop(): DesktopChannels {
    if (!this.#channels) throw new Error("Only the desktop's own proxy is reached like this");
    return this.#channels;
  }

  /** Answers what a server's reply would carry as its data, and fails as requests to servers do. */
  async #ask(request: Question, { patience, isSigned = true }: Asking): Promise<unknown> {
    const channels = this.#desktop;
    const signature = isSigned ? await this.#signature() : undefined;
    const data = isRecord(request.data) ? { ...request.data, ...signature } : request.data;
    const answer = await answerWith(
      (id) => channels.send("proxy-message", { ...request, data, id }),
      (hear) => channels.listen("proxy-message", hear),
      patience,
    );
    if (!answer) throw new CodedError(TIMED_OUT);
    if (answer.error) throw refusal(answer);
    return answer.data;
  }

  async #signature(): Promise<object | undefined> {
    if (!this.#signer.signedIn()) return undefined;
    try {
      return { signature: await this.#signer.signature("") };
    } catch {
      return undefined;
    }
  }
}

function isRecord(value: unknown): value is object {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
