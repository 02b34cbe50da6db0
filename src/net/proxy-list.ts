/** Which proxies there are, which one serves, and how another takes its place. The client for proxies builds on it. */
import { Shared } from "../base/async";
import { CodedError } from "../base/coded-error";
import { retry } from "../base/polling";
import type { ProxyAddress } from "../page/configuration";
import type { DeviceStorage } from "../page/device-storage";
import type { WssDummy } from "./bridges";
import { Proxy16, type ProxyHost, type ProxyRecord } from "./proxy";
import { SavedProxies } from "./saved-proxies";

export interface ProxyListHost extends ProxyHost {
  /** Configured for this network. */
  readonly proxies: readonly ProxyAddress[];
  /** The desktop's shell is there, and with it a proxy on this computer. */
  readonly desktop: boolean;
  readonly storage: Pick<DeviceStorage, "getItem" | "setItem">;
  /** From 0 up to, not including, 1. */
  random(): number;
  /** Shows that everybody has to wait, or no longer. */
  busy(on: boolean): void;
}

/** Where the notification socket goes. */
export type SocketTarget = { readonly proxy: Proxy16 } & ({ readonly url: string } | { readonly dummy: WssDummy });

const GATEWAY: ProxyRecord = { direct: true, localnodes: true, host: "localnodes" };

export class ProxyList {
  readonly #host: ProxyListHost;
  readonly #saved: SavedProxies;
  readonly #changing = new Shared<number>();
  #proxies: Proxy16[] = [];
  /** The current proxy's id. */
  #current: string | undefined;
  #fixednode: string | undefined;
  #building: Promise<void> | undefined;
  #isBuilt = false;

  constructor(host: ProxyListHost) {
    this.#host = host;
    this.#saved = new SavedProxies(host.storage);
  }

  /** Settles when the list is built, once; `successPingClbk` runs when a working proxy has then been looked for. */
  initIf(successPingClbk?: () => void): Promise<void> {
    return (this.#building ??= this.init(successPingClbk));
  }

  async init(successPingClbk?: () => void): Promise<void> {
    const { desktop, localNodeProxy, proxies, storage, random } = this.#host;
    const fixed = storage.getItem("fixednode");
    this.#fixednode = fixed && fixed !== "null" ? fixed : undefined;
    if (desktop) await (await import("./desktop-proxy")).findDesktopProxy(this.#host, (own) => void this.#add(own));
    if (localNodeProxy) this.#add(GATEWAY);
    const configured = proxies.flatMap((record) => this.#add(record) ?? []);
    for (const record of this.#saved.read()) this.#add(record);

    const stored = this.get.byid(storage.getItem("currentproxy") ?? "");
    this.#current = (stored ?? draw(configured, random))?.id;
    this.#isBuilt = true;
    void this.#findWorking().then(successPingClbk);
  }

  /** Settles when the list is built. On the desktop its process is asked first: until then the list proves nothing. */
  protected async listed(): Promise<void> {
    await this.#building?.catch(() => {});
  }

  destroy(): void {
    for (const proxy of this.#proxies) proxy.destroy();
    this.#proxies = [];
    this.#building = undefined;
    this.#isBuilt = false;
  }

  /** Leaves a proxy that does not work. Answers 1, or how many others work; 0 when none does. */
  changeProxyIfNeed(): Promise<number> {
    return this.#changing.run("", async () => {
      await this.listed();
      if (await this.get.current()?.api.actualping()) return 1;
      const working = await this.get.working();
      if (working[0]) void this.set.currentwithnode(working[0].id, true).catch(() => {});
      return working.length;
    });
  }

  /** The same; without any server it goes on with the proxy that needs none. Never fails. */
  async changeProxyIfNeedWithDirect(): Promise<void> {
    if ((await this.changeProxyIfNeed()) > 0) return;
    const direct = this.get.direct();
    if (!direct) return;
    if (direct.localnodes && !(await direct.api.ping().catch(() => false))) return;
    await this.set.current(direct.id, direct.localnodes);
    void direct.api.nodes.canchange();
  }

  /** Takes any proxy of the list; fails when it does not answer. */
  async changeProxyRandomWithoutPing(): Promise<true> {
    const drawn = draw(this.#proxies, this.#host.random);
    if (!drawn) throw new CodedError("proxy");
    void this.set.currentwithnode(drawn.id, true).catch(() => {});
    await drawn.api.ping();
    return true;
  }

  /** A proxy of the person's own; nothing when it is incomplete or in the list already. */
  addproxy(meta: ProxyRecord): Proxy16 | undefined {
    const proxy = this.#add(meta);
    if (proxy) this.#saved.add(proxy.export());
    return proxy;
  }

  /** The proxy at this address, whichever is the current one: the listed one, or a new one that isn't listed. */
  unlisted(meta: ProxyRecord): Proxy16 {
    const proxy = new Proxy16(meta, this.#host, this);
    return this.get.byid(proxy.id) ?? proxy;
  }

  editproxy(id: string, { host = "", port, wss }: ProxyRecord): Proxy16 | undefined {
    const proxy = this.get.byid(id);
    proxy?.changed({ host, ports: { https: Number(port), wss: Number(wss) } });
    return proxy;
  }

  removeproxy(id: string): void {
    const proxy = this.get.byid(id);
    if (proxy && !proxy.direct) {
      this.#proxies = this.#proxies.filter((other) => other !== proxy);
      proxy.destroy();
    }
    this.#saved.remove(id);
    if (this.#current !== id) return;
    // Otherwise it would be the current one at once if the person adds it again some day
    this.#host.storage.setItem("currentproxy", "");
    const isWell = ({ direct, successping, pingerror }: Proxy16) => !direct && successping && !pingerror;
    const next = this.#proxies.find(isWell) ?? this.#proxies[0];
    this.#current = next?.id;
    // The person hasn't chosen the gateway, so it is left again as soon as a server answers
    if (next?.localnodes) this.#host.storage.setItem("chosenproxy", "");
    this.#host.reconnect();
  }

  /** The proxy that had this id has moved. */
  editinsaved(id: string, proxy: ProxyRecord): void {
    this.#saved.replace(id, proxy);
  }

  /** The highest block that a proxy has reported. */
  getCurrentBlock(): number {
    return Math.max(0, ...this.#proxies.map((proxy) => proxy.currentBlock));
  }

  readonly ready = {
    proxies: (): readonly Proxy16[] => this.#proxies.filter((proxy) => proxy.successping),
    /** Some proxy has answered, or there is none to wait for. */
    use: (): boolean => this.#isReady(this.ready.proxies()),
    /** The same for servers. */
    useexternal: (): boolean => this.#isReady(this.ready.proxies().filter((proxy) => !proxy.direct)),
  };

  readonly wait = {
    /** Settles when it holds or the time has passed; without a time only when it holds. Never fails. */
    ready: (key: "use" | "useexternal" = "use", total?: number): Promise<void> =>
      retry(() => this.ready[key](), 20, total),
  };

  readonly set = {
    /** `isChosen`: by the person, who doesn't want to leave the gateway when servers answer again. */
    current: async (id: string, reconnectws = false, isChosen = false): Promise<Proxy16> => {
      const proxy = this.#switch(id, isChosen);
      if (reconnectws) this.#host.reconnect();
      return proxy;
    },

    /** Lets the proxy choose a node as well. When it fails to, it is the current one all the same. */
    currentwithnode: async (id: string, reconnectws = false): Promise<Proxy16> => {
      const proxy = this.#switch(id);
      try {
        await proxy.api.nodes.select();
      } finally {
        if (reconnectws) this.#host.reconnect();
      }
      return proxy;
    },

    /** Every proxy shall ask this node, until the person releases it. */
    fixednode: (key?: string): void => {
      this.#fixednode = key;
      this.#host.storage.setItem("fixednode", key ?? "null");
      if (key) for (const proxy of this.#proxies) proxy.current = { key };
    },
  };

  readonly get = {
    fixednode: (): string | undefined => this.#fixednode,
    proxies: (): readonly Proxy16[] => this.#proxies,
    current: (): Proxy16 | undefined => this.#proxies.find((proxy) => proxy.id === this.#current),
    currentstring: (): string | undefined => this.#current,
    byid: (id: string): Proxy16 | undefined => this.#proxies.find((proxy) => proxy.id === id),

    /** For a proxy that is not in the list a new one, which does not join it. */
    byidwithadd: (id: string): Proxy16 => {
      const [, host, port, wss] = /^(.*):(\d*):(\d*)$/.exec(id) ?? [];
      return this.get.byid(id) ?? new Proxy16({ host, port, wss }, this.#host, this);
    },

    currentwss: async (): Promise<SocketTarget> => {
      const proxy = this.get.current();
      if (!proxy) throw new CodedError("proxy");
      return proxy.direct ? { proxy, dummy: proxy.wssdummy } : { proxy, url: proxy.url.wss() };
    },

    /** Servers that work. */
    working: async (): Promise<readonly Proxy16[]> => {
      const servers = this.#proxies.filter((proxy) => !proxy.direct);
      const healthy = await Promise.all(servers.map((proxy) => proxy.api.actualping()));
      return servers.filter((_, index) => healthy[index]);
    },

    /** The proxy that needs no server: on the desktop the one on this computer, elsewhere the gateway. */
    direct: (): Proxy16 | undefined => {
      const direct = this.#proxies.filter((proxy) => proxy.direct);
      return direct.find((proxy) => proxy.localnodes !== this.#host.desktop) ?? direct[0];
    },
    directpr: async (): Promise<Proxy16 | undefined> => this.get.direct(),

    proxywithwallet: async (): Promise<Proxy16> => (await import("./free-coins")).findProxyWithCoins(this.#proxies),

    /** Stays with the proxy of the last time, as long as any has coins. Quietly where nobody waits for it. */
    proxywithwalletls: async (isQuiet = false): Promise<Proxy16> =>
      (await import("./free-coins")).findUsualProxyWithCoins(this.#proxies, this.#host, isQuiet),
  };

  #add(meta: ProxyRecord): Proxy16 | undefined {
    const proxy = new Proxy16(meta, this.#host, this);
    if (this.get.byid(proxy.id) || !(proxy.valid() || proxy.direct)) return undefined;
    this.#proxies.push(proxy);
    proxy.init();
    return proxy;
  }

  /** The current proxy first, then one after another until somebody has answered. Those that need no server come last. */
  async #findWorking(): Promise<void> {
    const current = this.get.current();
    if (!current) return;
    await current.api.actualping();
    for (const proxy of this.#proxies.toSorted((one, other) => Number(one.direct) - Number(other.direct))) {
      if (this.ready.use()) return;
      if (proxy !== current) await proxy.api.actualping();
    }
  }

  #isReady(proxies: readonly Proxy16[]): boolean {
    return proxies.length > 0 || (this.#isBuilt && this.#proxies.length === 0);
  }

  #switch(id: string, isChosen = false): Proxy16 {
    const proxy = this.get.byid(id);
    if (!proxy) throw new CodedError("hasnt");
    const { storage } = this.#host;
    if (proxy.localnodes && (isChosen || this.#current !== id)) storage.setItem("chosenproxy", isChosen ? id : "");
    this.#current = id;
    storage.setItem("currentproxy", id);
    return proxy;
  }
}

function draw(proxies: readonly Proxy16[], random: () => number): Proxy16 | undefined {
  return proxies[Math.floor(random() * proxies.length)];
}
