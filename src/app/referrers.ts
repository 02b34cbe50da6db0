/** Who brought a person here, and whom a new account follows at once. Both come with the link and stay on the device. */
import type { DeviceStorage } from "../page/device-storage";

export class Referrers {
  readonly #storage: DeviceStorage;
  #ref: string | undefined;
  readonly dsubref: string | undefined;

  constructor(storage: DeviceStorage, parameters: Readonly<Record<string, string>>) {
    this.#storage = storage;
    this.#ref = parameters["ref"] || storage.getItem("ref") || undefined;
    this.dsubref = parameters["dsubref"] || storage.getItem("dsubref") || undefined;
    if (this.dsubref) storage.setItem("dsubref", this.dsubref);
  }

  get ref(): string | undefined {
    return this.#ref;
  }

  setref(address: string, onlyIfNone = false): void {
    if (onlyIfNone && this.#ref) return;
    this.#ref = address;
    this.#storage.setItem("ref", address);
  }

  /** A link may name the referrer by account name; accounts are known by their address. */
  async resolve(addressByName: (name: string) => Promise<string | undefined>): Promise<void> {
    const address = this.#ref && (await addressByName(this.#ref).catch(() => undefined));
    if (address) this.setref(address);
  }
}
