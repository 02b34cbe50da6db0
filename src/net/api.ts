/**
 * The application's one way to the network. Takes a node call through other nodes and proxies until one answers, and asks
 * proxies for what they do themselves.
 */
import { Shared } from "../base/async";
import { CodedError, codeOf } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import type { Connection } from "../page/connection";
import { isOutcomeUnknown, isOver, isSend, NetworkFailure, TIMED_OUT } from "./failures";
import {
  Proxy16,
  VITAL,
  type CallParameters,
  type Method,
  type MethodAnswer,
  type Path,
  type PathAnswer,
  type PathData,
  type ProxyRecord,
} from "./proxy";
import { ProxyList, type ProxyListHost } from "./proxy-list";
import type { RequestOptions } from "./proxy-request";
import type { NodeOptions } from "./wire/node";

export interface ApiHost extends ProxyListHost {
  readonly connection: Connection["apiHandlers"];
  /** Translates posts and comments; no other call goes there. */
  readonly translateProxy?: ProxyRecord | undefined;
  /** Replaces the hosts of archived video servers that the configuration knows. */
  setArchivedVideoServers(hosts: readonly string[]): void;
}

interface ProxyChoice {
  /** Instead of the current one: a listed proxy's id, or any proxy. */
  readonly proxy?: string | Proxy16 | undefined;
}
export interface CallOptions extends ProxyChoice {
  readonly rpc?: NodeOptions;
  /** Milliseconds since 1970 after which nobody is asked any more, nor asked again. */
  readonly until?: number | undefined;
}
export interface FetchOptions extends ProxyChoice {
  readonly auth?: boolean;
}

/** Parameters and data may be left out only where there are none. */
type CallArguments<Name extends Method> =
  readonly [] extends CallParameters<Name>
    ? [parameters?: CallParameters<Name>, options?: CallOptions]
    : [parameters: CallParameters<Name>, options?: CallOptions];
type FetchArguments<Name extends Path> =
  Record<string, never> extends PathData<Name>
    ? [data?: PathData<Name>, options?: FetchOptions]
    : [data: PathData<Name>, options?: FetchOptions];

export type Outcome<Data> = { readonly data: Data } | { readonly error: unknown };

const PROXY_CHANGES = 2;
/** Milliseconds after which an answer is late. */
const SILENCE = 4000;

export class Api extends ProxyList {
  readonly #host: ApiHost;
  readonly #calls = new Shared<unknown>();
  #translator: Proxy16 | undefined;

  constructor(host: ApiHost) {
    super(host);
    this.#host = host;
  }

  /**
   * Asks a node. A transaction whose fate is unknown, because an answer was lost on the way, always ends with the code of a
   * time-out; whoever sent it has to look it up before sending anything else.
   */
  async rpc<Name extends Method>(
    method: Name,
    ...[parameters, options = {}]: CallArguments<Name>
  ): Promise<MethodAnswer<Name>> {
    if (!method) throw new CodedError("method");
    const { connection } = this.#host;
    let isUnknown = false;
    // With `options.proxy` the same proxy is asked again. Changing the current one wouldn't help, and the trouble of a
    // single proxy doesn't mean that the connection is lost
    const isChosen = options.proxy !== undefined;
    for (let changes = 0; ; changes++) {
      try {
        const proxy = await this.#serving(options);
        const asked = proxy.rpc(method, parameters, options.rpc, options.until);
        // A transaction may arrive even if the proxy is silent, so its answer is waited for
        const answer = await (isChosen || isSend(method) ? asked : this.#unlessSilent(proxy, asked));
        connection.success({ rpc: true });
        return answer;
      } catch (error) {
        isUnknown ||= isOutcomeUnknown(method, error);
        if (changes < PROXY_CHANGES && !isOver(options.until) && isProxyTrouble(error)) {
          if (!isChosen) await this.changeProxyIfNeedWithDirect();
          continue;
        }
        const silent = this.get.current()?.localnodes ? ["proxy", 408, 429, -28, -1] : ["proxy", 408, 429, -28];
        const isSilence = error instanceof NetworkFailure || silent.includes(codeOf(error));
        if (!isChosen && isSilence && !(await this.#failsAlone(method, error))) connection.error({ rpc: true });
        throw isUnknown ? new CodedError(TIMED_OUT, { cause: error }) : error;
      }
    }
  }

  /** The same, but questions that are alike and asked at the same time share one answer. */
  rpcwt<Name extends Method>(method: Name, ...call: CallArguments<Name>): Promise<MethodAnswer<Name>> {
    const [parameters, { proxy, rpc } = {}] = call;
    const key = JSON.stringify([method, parameters, typeof proxy === "object" ? proxy.id : proxy, rpc]);
    return this.#calls.run(key, () => this.rpc(method, ...call)) as Promise<MethodAnswer<Name>>;
  }

  /** Asks every proxy; answers by their ids what came of it. Never fails. */
  async rpcwide<Name extends Method>(
    method: Name,
    ...[parameters, options]: CallArguments<Name>
  ): Promise<ReadonlyMap<string, Outcome<MethodAnswer<Name>>>> {
    const asked = this.get
      .proxies()
      .filter(({ localnodes }) => !localnodes)
      .map(async ({ id }) => {
        const call = [parameters, { ...options, proxy: id }] as unknown as CallArguments<Name>;
        const outcome = this.rpc(method, ...call).then(
          (data) => ({ data }),
          (error: unknown) => ({ error }),
        );
        return [id, await outcome] as const;
      });
    return new Map(await Promise.all(asked));
  }

  /** One of a proxy's own paths; tried once. */
  async fetch<Name extends Path>(path: Name, ...[data, options = {}]: FetchArguments<Name>): Promise<PathAnswer<Name>> {
    const { connection } = this.#host;
    const proxy = await this.#serving(options);
    const isCurrent = () => proxy === this.get.current();
    try {
      const answer = await (options.auth ? proxy.fetchauth(path, data) : proxy.fetch(path, data));
      if (isCurrent()) connection.success({ api: true });
      return answer;
    } catch (error) {
      if (error instanceof NetworkFailure && isCurrent()) connection.error({ api: true });
      throw error;
    }
  }

  /** The same, signed by whoever is signed in. */
  fetchauth<Name extends Path>(path: Name, ...[data, options]: FetchArguments<Name>): Promise<PathAnswer<Name>> {
    return this.fetch(path, ...([data, { ...options, auth: true }] as unknown as FetchArguments<Name>));
  }

  /** To every proxy, signed. Settles when all have answered or failed; never fails. */
  async fetchauthall<Name extends Path>(path: Name, data?: PathData<Name>): Promise<void> {
    await Promise.allSettled(this.get.proxies().map((proxy) => proxy.fetchauth(path, data)));
  }

  /** Never fails. */
  async getPeertubeserversList(): Promise<void> {
    try {
      const hosts = await this.get.current()?.api.peertubeserversList();
      if (hosts) this.#host.setArchivedVideoServers(hosts);
    } catch {
      // The known ones stay
    }
  }

  readonly translate = {
    share: async (txid: string, dl: string, options?: RequestOptions): Promise<PathAnswer<"translate/share">> =>
      this.#translating().fetchauth("translate/share", { txid, dl }, options),
    comment: async (id: string, dl: string, options?: RequestOptions): Promise<PathAnswer<"translate/comment">> =>
      this.#translating().fetchauth("translate/comment", { id, dl }, options),
  };

  /**
   * Gives up a proxy that is late and doesn't answer a light question either, if nodes can be asked instead. Otherwise
   * everybody would wait half a minute for a proxy that is blocked.
   */
  #unlessSilent<Answer>(proxy: Proxy16, asked: Promise<Answer>): Promise<Answer> {
    if (proxy.direct || !this.get.direct()?.localnodes) return asked;
    let isSettled = false;
    const silence = waitPromise(SILENCE).then(async () => {
      if (!isSettled && !(await proxy.api.serves())) throw new NetworkFailure();
      return asked;
    });
    return Promise.race([asked, silence]).finally(() => (isSettled = true));
  }

  /** Whether the current proxy fails at this method alone and answers others: then the connection isn't lost. */
  async #failsAlone(method: Method, error: unknown): Promise<boolean> {
    let cause = error;
    while (cause instanceof NetworkFailure) ({ cause } = cause);
    // A web server before the proxy may put a page of its own in place of the answer: that can't be read
    const isRefusal = cause !== error && (cause instanceof CodedError || cause instanceof SyntaxError);
    const isOwn = codeOf(error) === 429 || isRefusal;
    return isOwn && !VITAL.includes(method) && (await this.get.current()?.api.serves()) === true;
  }

  async #serving({ proxy }: ProxyChoice): Promise<Proxy16> {
    await this.listed();
    const found = typeof proxy === "string" ? this.get.byid(proxy) : (proxy ?? this.get.current());
    if (!found) throw new CodedError("proxy");
    return found;
  }

  #translating(): Proxy16 {
    const { translateProxy } = this.#host;
    if (!translateProxy) throw new CodedError("translate:ApiProxy");
    return (this.#translator ??= new Proxy16(translateProxy, this.#host, this));
  }
}

/** Another proxy may do better. What a node itself has refused stays refused. */
function isProxyTrouble(error: unknown): boolean {
  if (error instanceof NetworkFailure) return true;
  return error instanceof CodedError && (typeof error.code === "string" || error.code === TIMED_OUT);
}
