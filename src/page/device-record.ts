/**
 * A record on the device that all tabs share. It is read anew before each change, so none of them undoes what another
 * has stored, and what can't be read is put aside instead of being written over.
 */
import type { DeviceStorage } from "./device-storage";

type Fields = Readonly<Record<string, unknown>>;

export class DeviceRecord {
  readonly key: string;
  readonly #storage: DeviceStorage;
  #text: string | null = null;
  #fields: Fields = {};

  constructor(key: string, storage: DeviceStorage) {
    this.key = key;
    this.#storage = storage;
  }

  /** Empty when nothing is stored, or nothing that makes sense. */
  read(): Fields {
    const text = this.#storage.getItem(this.key);
    if (text !== this.#text) {
      this.#fields = fieldsOf(text) ?? {};
      this.#text = text;
    }
    return this.#fields;
  }

  write(fields: Fields): void {
    const old = this.#storage.getItem(this.key);
    if (old && !fieldsOf(old)) this.#storage.setItem(`${this.key}.unreadable`, old);
    this.#storage.setItem(this.key, JSON.stringify(fields));
  }
}

export function fieldsOf(text: string | null): Fields | undefined {
  try {
    const value: unknown = JSON.parse(text ?? "");
    return typeof value === "object" && value !== null && !Array.isArray(value) ? (value as Fields) : undefined;
  } catch {
    return undefined;
  }
}
