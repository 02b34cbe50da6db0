/**
 * What is wrong with the connection right now. Whoever talks to proxies and nodes reports here; screens listen to show a
 * notice while something is broken and to load again once it is back.
 */
import type { Scope } from "../base/scope";
import { tell } from "./listeners";

/** A call to a node, to a proxy or to the main proxy failed, or the device itself has no network. */
export type ConnectionFlag = "node" | "proxy" | "proxymain" | "offline";
export type ConnectionState = Readonly<Partial<Record<ConnectionFlag, true>>>;

/** What a request has talked to. */
export interface RequestKind {
  /** A node, through a proxy. */
  readonly rpc?: boolean;
  /** The proxy itself. */
  readonly api?: boolean;
  /** The main proxy. */
  readonly apim?: boolean;
  /** Nobody: the browser says that the network is back. */
  readonly online?: boolean;
}

export interface ConnectionHost {
  isonline(): boolean;
  /** The platform, once there is one. */
  platform(): { readonly focus: boolean; loadingWithErrors: boolean; recover(): Promise<boolean> } | undefined;
  /** These calls only try whether there is an answer. What it says isn't read. */
  nodeTime(): Promise<unknown>;
  mainProxyInfo?(): Promise<unknown>;
  changeProxyIfNeed(): Promise<unknown>;
  /** Tells the loaded screens that the connection is fine. */
  reconnected(state: ConnectionState): void;
}

/** While something is broken it is tried again this often, in milliseconds. */
const CHECK = 10_000;
const SOON = 2000;

export class Connection {
  readonly clbks = new Map<string, (state: ConnectionState) => void>();
  readonly #host: ConnectionHost;
  readonly #scope: Scope;
  #state: Partial<Record<ConnectionFlag, true>> = {};
  #stopChecking: (() => void) | undefined;
  /** A page that ends cuts off its requests, which is no trouble with the connection. */
  #isEnding = false;

  constructor(host: ConnectionHost, scope: Scope) {
    this.#host = host;
    this.#scope = scope;
    this.clbks.set("_modules", (state) => {
      if (this.connection()) return;
      const platform = host.platform();
      if (platform?.loadingWithErrors !== true) return host.reconnected(state);
      // The start had gone wrong. If `recover` repeats it, all screens open anew and needn't hear that the connection
      // is back
      platform
        .recover()
        .then((isWell) => isWell && host.reconnected(state))
        .catch((error: unknown) => reportError(error));
    });
    this.clbks.set("check", () => this.autocheck(this.connection()));
    // Heard first, since this is made first: what others then keep of the page is not that of a broken connection
    scope.listen(window, "pagehide", () => void (this.#isEnding = true));
    scope.listen(window, "pageshow", () => void (this.#isEnding = false));
    // When the device is online again, the connection is tried at once instead of at the next round
    scope.listen(window, "online", () => {
      if (!this.connection()) return this.check();
      // Just after the network's return a request may still fail, and screens try to load only once. So they hear of it
      // when a node has answered; if none does, it is asked again soon
      host.nodeTime().catch(() => {
        this.successHandler({ online: true });
        scope.timeout(() => this.check(), SOON);
      });
    });
  }

  get state(): ConnectionState {
    return this.#state;
  }

  /** Something is broken; trouble with the main proxy alone does not count. */
  connection(): boolean {
    return Boolean(this.#state.node ?? this.#state.proxy ?? this.#state.offline);
  }

  /** Broken now, though the platform had started well. */
  connectionRs(): boolean {
    return this.connection() && this.#host.platform()?.loadingWithErrors !== true;
  }

  /** Forgets all trouble before the application starts over. No listener is told. */
  clear(): void {
    this.#state = {};
    const platform = this.#host.platform();
    if (platform) platform.loadingWithErrors = false;
    this.autocheck(false);
  }

  /** For the client of proxies and nodes. */
  readonly apiHandlers = {
    success: (request: RequestKind): void => this.successHandler(request),
    error: ({ rpc, api }: RequestKind): ConnectionFlag | undefined => {
      const flag = api ? this.#proxyOrDevice("proxy") : rpc ? "node" : undefined;
      if (flag) this.#set(flag);
      return flag;
    },
  };

  readonly successHandler = ({ rpc, api, apim }: RequestKind): void => {
    const mended: ConnectionFlag[] = ["offline"];
    if (rpc) mended.push("node");
    if (rpc || api) mended.push("proxy");
    if (apim) mended.push("proxymain");
    const cleared = mended.filter((flag) => this.#state[flag]);
    for (const flag of cleared) delete this.#state[flag];
    if (cleared.length > 0) tell(this.clbks, this.#state);
  };

  /** Names a failure for the request's caller: a server's own error word stays, "fail" says nothing. */
  readonly errorHandler = (word: string | undefined, { rpc, api, apim }: RequestKind): string => {
    let name = word ?? "";
    if (!name) name = apim ? "proxymain" : rpc || api ? "proxy" : "";
    if (name === "fail") name = "";
    if (name === "proxy" || name === "proxymain") name = this.#proxyOrDevice(name);
    this.#host.changeProxyIfNeed().catch(() => {});
    // Other words of servers are about the request, not about the connection
    if (isFlag(name)) this.#set(name);
    return name;
  };

  /** Starts or stops asking again and again whether the trouble is over. */
  autocheck(enable: boolean): void {
    if (!enable) {
      this.#stopChecking?.();
      this.#stopChecking = undefined;
    } else if (this.connection()) {
      this.#stopChecking ??= this.#scope.interval(() => {
        if (this.#host.platform()?.focus && this.#host.isonline()) this.check();
      }, CHECK);
    }
  }

  /** The answers are not read: the calls report here by themselves. */
  check(): void {
    const { node, proxy, proxymain, offline } = this.#state;
    if (node || proxy || offline) this.#host.nodeTime().catch(() => {});
    if (proxymain) this.#host.mainProxyInfo?.().catch(() => {});
  }

  #proxyOrDevice(flag: "proxy" | "proxymain"): ConnectionFlag {
    return this.#host.isonline() ? flag : "offline";
  }

  #set(flag: ConnectionFlag): void {
    if (this.#isEnding || this.#state[flag]) return;
    this.#state[flag] = true;
    tell(this.clbks, this.#state);
  }
}

function isFlag(word: string): word is ConnectionFlag {
  return ["node", "proxy", "proxymain", "offline"].includes(word);
}
