/** Which accounts are registered for push messages on this device, and at which proxies. */
import type { DeviceStorage } from "../page/device-storage";
import { parsed, record } from "../payloads/reading";

const NAME = "firebasetokens_v1";

interface Registration {
  /** Of the application. */
  readonly id: string;
  readonly token: string;
  readonly address: string;
  /** Its id. */
  readonly proxy: string;
}

export class PushTokens {
  readonly #storage: DeviceStorage;

  constructor(storage: DeviceStorage) {
    this.#storage = storage;
  }

  has(application: string): boolean {
    return this.#all.some(({ id }) => id === application);
  }

  proxiesOf(address: string): readonly string[] {
    return [...new Set(this.#all.filter((one) => one.address === address).map(({ proxy }) => proxy))];
  }

  /** The account has one registration in the end. */
  add(registration: Registration): void {
    this.#store([...this.#all.filter(({ address }) => address !== registration.address), registration]);
  }

  forget(address: string): void {
    this.#store(this.#all.filter((one) => one.address !== address));
  }

  /** Stored as application → token → address → proxy → true. */
  get #all(): readonly Registration[] {
    const entries = (value: unknown) => Object.entries(record(value));
    return entries(parsed(this.#storage.getItem(NAME))).flatMap(([id, tokens]) =>
      entries(tokens).flatMap(([token, addresses]) =>
        entries(addresses).flatMap(([address, proxies]) =>
          Object.keys(record(proxies)).map((proxy) => ({ id, token, address, proxy })),
        ),
      ),
    );
  }

  #store(registrations: readonly Registration[]): void {
    const all: Record<string, Record<string, Record<string, Record<string, true>>>> = {};
    for (const { id, token, address, proxy } of registrations)
      (((all[id] ??= {})[token] ??= {})[address] ??= {})[proxy] = true;
    this.#storage.setItem(NAME, JSON.stringify(all));
  }
}
