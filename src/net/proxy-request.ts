/** One exchange with a remote proxy server: what is sent, how long its answer may take, and how it fails. */
import { CodedError } from "../base/coded-error";
import { MD5 } from "../base/fingerprints";
import type { ShellPlugins } from "../page/shell";
import { isSend, NetworkFailure, TIMED_OUT } from "./failures";
import type { NodeOptions } from "./wire/node";
import type { AddressSignature, Signed } from "./wire/proxy";

/** Who asks. */
export interface Signer {
  signedIn(): boolean;
  /** Proves who asks. `context`: the session that the server has named; "" stands for the signer's usual text. */
  signature(context: string): AddressSignature | Promise<AddressSignature>;
}

export interface RequestHost {
  readonly fetch: typeof fetch;
  readonly signer: Signer;
  /** The phone's own client is used where there is one. */
  readonly plugins: Pick<ShellPlugins, "http" | "tor">;
  /** In the phone's shell, or opened from the home screen: networks are slower there. */
  readonly mobile: boolean;
}

export interface RequestOptions {
  /** Milliseconds until the answer has to begin. */
  readonly timeout?: number;
  /** Proves who asks, if anybody is signed in. */
  readonly auth?: boolean;
  readonly method?: string;
  readonly headers?: Readonly<Record<string, string>>;
  /** It changes nothing, so it may come twice. */
  readonly onlyAsks?: boolean;
}

export interface Outgoing extends Pick<RequestOptions, "onlyAsks"> {
  readonly url: string;
  readonly method: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly data: object;
  readonly signal: AbortSignal;
}

/** The answer has begun; its body may still be on the way. */
export interface Answer {
  readonly status: number;
  read(): unknown;
}

interface Reply {
  readonly data?: unknown;
  readonly node?: string;
  readonly error?: unknown;
}

const TIMEOUT = 30_000;
const HEADERS = { Accept: "application/json", "Content-Type": "application/json;charset=utf-8" };
/** The one status that is itself the code; its body is not read. */
const CODED_STATUS = 261;

/** Which node took a transaction, by the transaction's id; links to a payment name it. */
export const txidnodestorage = new Map<string, string | undefined>();

export class ProxyRequest {
  readonly #host: RequestHost;
  readonly #proxy: { readonly session: string };

  constructor(host: RequestHost, proxy: { readonly session: string }) {
    this.#host = host;
    this.#proxy = proxy;
  }

  /** A node method, through the proxy at `url`. */
  async rpc(url: string, method: string, parameters: readonly unknown[] = [], options?: NodeOptions): Promise<unknown> {
    if (!method) throw new CodedError("method");
    const call = { parameters, method, cachehash: MD5(JSON.stringify(parameters)), options };
    const send = isSend(method);
    const { data, node } = await this.#exchange(`${url}/${options?.ex ? "rpc-ex" : "rpc"}/${method}`, call, {
      timeout: send ? 4 * TIMEOUT : TIMEOUT,
      onlyAsks: !send,
    });
    if (send && typeof data === "string" && data) txidnodestorage.set(data, node);
    return data || {};
  }

  /** One of the proxy's own paths. */
  async fetch(url: string, path: string, data: object = {}, options: RequestOptions = {}): Promise<unknown> {
    return (await this.#exchange(`${url}/${path}`, data, options)).data || {};
  }

  async #exchange(
    url: string,
    record: object,
    { timeout = TIMEOUT, auth = false, method = "POST", headers, onlyAsks }: RequestOptions,
  ): Promise<Reply> {
    const data = { ...record, ...(await this.#identify(auth)) };
    const answer = await this.#send({ url, method, headers: { ...HEADERS, ...headers }, data, onlyAsks }, timeout);
    if (answer.status === CODED_STATUS) throw new CodedError(CODED_STATUS);
    let reply: Reply | null;
    try {
      reply = (await answer.read()) as Reply | null;
    } catch (cause) {
      throw new NetworkFailure(cause);
    }
    if (answer.status < 200 || answer.status > 299) throw refusal(reply);
    return reply ?? {};
  }

  async #identify(auth: boolean): Promise<Signed> {
    const { signer } = this.#host;
    if (!signer.signedIn()) return {};
    if (!auth) return { state: 1 };
    try {
      return { signature: await signer.signature(this.#proxy.session) };
    } catch {
      return {};
    }
  }

  /** The time-out ends when the answer begins: a long one may take as long as it needs. */
  async #send(request: Omit<Outgoing, "signal">, timeout: number): Promise<Answer> {
    const { fetch, plugins, mobile } = this.#host;
    const milliseconds = mobile ? timeout * 1.5 : timeout;
    const abort = new AbortController();
    const outgoing = { ...request, signal: abort.signal };
    const timer = setTimeout(() => abort.abort(), milliseconds);
    try {
      if (!plugins.http) return await sendFromPage(fetch, outgoing);
      const { sendByRoad } = await import("./native-request");
      return await sendByRoad(plugins.http, plugins.tor, outgoing, milliseconds);
    } catch (cause) {
      if (cause instanceof CodedError) throw cause;
      throw abort.signal.aborted ? new CodedError(TIMED_OUT, { cause }) : new NetworkFailure(cause);
    } finally {
      clearTimeout(timer);
    }
  }
}

async function sendFromPage(
  fetch: RequestHost["fetch"],
  { url, data, onlyAsks: _, ...request }: Outgoing,
): Promise<Answer> {
  const answer = await fetch(url, { ...request, body: JSON.stringify(data) });
  return { status: answer.status, read: () => answer.json() };
}

/** What a server said against a request: a code or a word. The whole record is the error's cause. */
export function refusal(reply: Reply | null): CodedError {
  const cause = reply?.error ?? reply;
  const code = typeof cause === "object" && cause && "code" in cause ? cause.code : cause;
  return new CodedError(typeof code === "number" || typeof code === "string" ? code : "refused", { cause });
}
