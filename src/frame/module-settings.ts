/**
 * Small pieces of state that screens keep on the device between runs: drafts, last choices, hints already read. Each screen has
 * a record of its own, named by the screen's id; `common` is everybody's, and an account's address names what belongs to it.
 */
import type { DeviceStorage } from "../page/device-storage";

type Items = Readonly<Record<string, unknown>>;

/** An item for which the device had no room, and what was in its place then. */
interface Unstored {
  readonly value: unknown;
  readonly behind: string | undefined;
}

/**
 * Reads the storage anew each time, because another tab may have changed it. Only what couldn't be stored is kept here.
 */
export class ModuleSettings {
  /** The word in front of each record's name in the device's storage. */
  readonly prefix: string;
  readonly #storage: DeviceStorage;
  /**
   * By record and item. An item is dropped when another tab has stored a new value for it, not when that tab has
   * changed other items of the same record.
   */
  readonly #unstored = new Map<string, Map<string, Unstored>>();

  constructor(prefix: string, storage: DeviceStorage) {
    this.prefix = prefix;
    this.#storage = storage;
  }

  get(name: string): Items;
  get(name: string, item: string): unknown;
  get(name: string, item?: string): unknown {
    const items = this.#read(name);
    if (item === undefined) return items;
    return Object.hasOwn(items, item) ? items[item] : undefined;
  }

  /**
   * Without an item the value takes the whole record's place. Answers false when it couldn't be stored and will be gone
   * with the page.
   */
  set(name: string, item: string | undefined, value: unknown): boolean {
    return item === undefined ? this.#write(name, value) : this.change(name, { [item]: value });
  }

  /** Sets several items in one write: no tab ever sees only some of them. */
  change(name: string, changes: Items): boolean {
    const items = this.#read(name);
    if (this.#write(name, { ...items, ...changes })) return true;
    const unstored = this.#unstored.get(name) ?? new Map<string, Unstored>();
    this.#unstored.set(name, unstored);
    for (const [item, value] of Object.entries(changes)) {
      const known = unstored.get(item);
      unstored.set(item, { value, behind: known ? known.behind : JSON.stringify(items[item]) });
    }
    return false;
  }

  /** Gives every item that the record has the same value. */
  setAll(name: string, value: unknown): void {
    this.#write(name, Object.fromEntries(Object.keys(this.#read(name)).map((item) => [item, value])));
  }

  delete(name: string, item: string): void {
    const { [item]: _, ...others } = this.#read(name);
    this.#unstored.get(name)?.delete(item);
    this.#write(name, others);
  }

  /**
   * Without `leaving` every record goes whose key contains the prefix. With an account's address only that account's
   * items go; with an empty text, as when somebody signs out, only those that belong to no account.
   */
  clear(leaving?: string): void {
    // Every key contains an empty prefix: the whole storage would go
    if (this.prefix === "") return;
    for (const key of this.#storage.keys()) {
      // Payments that may be out are never forgotten, even if a server's name in their key contains the prefix
      if (!key.includes(this.prefix) || key.startsWith("untold ")) continue;
      const name = key.startsWith(this.prefix) ? key.slice(this.prefix.length) : "";
      const items = name && leaving !== undefined ? Object.entries(this.#read(name)) : [];
      const others = items.filter(([item, value]) => ownerOf(item, value) !== leaving);
      // Where nothing goes nothing is written: another tab may be writing there at this moment
      if (leaving !== undefined && (leaving || name) && others.length === items.length) continue;
      if (others.length > 0) this.#write(name, Object.fromEntries(others));
      else {
        this.#unstored.delete(name);
        this.#storage.removeItem(key);
      }
    }
  }

  #key(name: string): string {
    return this.prefix + (name || "general");
  }

  #read(name: string): Items {
    const items = this.#stored(name);
    const own = this.#unstored.get(name) ?? new Map<string, Unstored>();
    for (const [item, { value, behind }] of own)
      if (![behind, JSON.stringify(value)].includes(JSON.stringify(items[item]))) own.delete(item);
    return own.size === 0
      ? items
      : { ...items, ...Object.fromEntries([...own].map(([item, { value }]) => [item, value])) };
  }

  #stored(name: string): Items {
    const key = this.#key(name);
    const text = this.#storage.getItem(key);
    if (!text) return {};
    try {
      return (JSON.parse(text) as Items | null) ?? {};
    } catch {
      // The unreadable text is kept for whoever looks into the trouble; the screen starts anew
      this.#storage.setItem(`${key}.unreadable`, text);
      this.#storage.removeItem(key);
      return {};
    }
  }

  #write(name: string, items: unknown): boolean {
    const isStored = Boolean(items) && this.#storage.setItem(this.#key(name), JSON.stringify(items));
    if (isStored) this.#unstored.delete(name);
    return isStored;
  }
}

/** The account that an item belongs to, told by its value's `address` or by its own name. Empty when it is nobody's. */
function ownerOf(item: string, value: unknown): string {
  const { address } = Object(value) as { readonly address?: unknown };
  if (typeof address === "string" && address !== "") return address;
  return /[PT][1-9A-HJ-NP-Za-km-z]{33}/.exec(item)?.[0] ?? "";
}
