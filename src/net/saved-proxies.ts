/** The proxies that a person added. Other tabs change the list too, so it is read again before every change. */
import type { DeviceStorage } from "../page/device-storage";
import { proxyId, type ProxyRecord } from "./proxy";

const KEY = "listofproxies";

export class SavedProxies {
  readonly #storage: Pick<DeviceStorage, "getItem" | "setItem">;

  constructor(storage: Pick<DeviceStorage, "getItem" | "setItem">) {
    this.#storage = storage;
  }

  read(): readonly ProxyRecord[] {
    try {
      const stored: unknown = JSON.parse(this.#storage.getItem(KEY) ?? "[]");
      return Array.isArray(stored) ? stored.filter((record) => typeof record?.host === "string") : [];
    } catch {
      return [];
    }
  }

  /** Another tab may have added the same one. */
  add(record: ProxyRecord): void {
    const id = proxyId(record);
    this.#write([...this.read().filter((other) => proxyId(other) !== id), { ...record, ...portsOf(record) }]);
  }

  remove(id: string): void {
    this.#write(this.read().filter((record) => proxyId(record) !== id));
  }

  replace(id: string, proxy: ProxyRecord): void {
    const records = this.read();
    const place = { host: proxy.host, ...portsOf(proxy) };
    if (records.some((record) => proxyId(record) === id))
      this.#write(records.map((record) => (proxyId(record) === id ? { ...record, ...place } : record)));
  }

  #write(records: readonly ProxyRecord[]): void {
    this.#storage.setItem(KEY, JSON.stringify(records));
  }
}

/** Texts, as people type them. */
function portsOf({ port = 0, wss = 0 }: ProxyRecord): Pick<ProxyRecord, "port" | "wss"> {
  return { port: String(port), wss: String(wss) };
}
