/** Rows of the usage reports that have to arrive, such as complaints: they stay on the device until the makers have them. */
import { CodedError } from "../base/coded-error";
import type { DeviceStorage } from "./device-storage";
import { exclusively } from "./taking-turns";

const STORED = "complaints";

export class KeptRows {
  readonly #storage: DeviceStorage;
  /** Fails when the rows didn't arrive. */
  readonly #send: (rows: readonly string[]) => Promise<void>;

  constructor(storage: DeviceStorage, send: (rows: readonly string[]) => Promise<void>) {
    this.#storage = storage;
    this.#send = send;
  }

  add(row: string): Promise<void> {
    return this.#inTurn(() => this.#write([...this.#read(), row]));
  }

  /** Sends at most so many rows. Only one tab does so at a time, so none is sent twice. */
  async send(most: number): Promise<void> {
    // Each turn is a write to the device, and usually there is nothing to send
    if (this.#read().length === 0) return;
    await this.#inTurn(async () => {
      const rows = this.#read().slice(0, most);
      if (rows.length === 0) return;
      await this.#send(rows);
      this.#write(this.#read().slice(rows.length));
    });
  }

  #inTurn(work: () => void | Promise<void>): Promise<void> {
    return exclusively(STORED, work);
  }

  #read(): readonly string[] {
    try {
      const rows: unknown = JSON.parse(this.#storage.getItem(STORED) ?? "[]");
      return Array.isArray(rows) ? rows.map(String) : [];
    } catch {
      return [];
    }
  }

  #write(rows: readonly string[]): void {
    if (rows.length === 0) this.#storage.removeItem(STORED);
    else if (!this.#storage.setItem(STORED, JSON.stringify(rows))) throw new CodedError("notkept");
  }
}
