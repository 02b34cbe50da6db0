/** Fields of payloads: each keeps only what it may hold, and tells who listens. */

type Changed = () => void;

export class Field<Value> {
  v: Value;
  readonly #empty: Value;
  readonly #clean: (value: Value) => Value;
  readonly #changed: Changed;

  /** `clean` answers what is kept of a value. */
  constructor(empty: Value, changed: Changed = () => {}, clean: (value: Value) => Value = (value) => value) {
    this.v = empty;
    this.#empty = empty;
    this.#changed = changed;
    this.#clean = clean;
  }

  set(value?: Value | null): void {
    this.v = value ? this.#clean(value) : this.#empty;
    this.#changed();
  }

  get(): Value {
    return this.v;
  }
}

export class ListField<Item> {
  v: readonly Item[] = [];
  readonly #changed: Changed;
  readonly #clean: (items: readonly Item[]) => readonly Item[] | undefined;

  /** `clean` answers what is kept of a list, or nothing to refuse it whole. */
  constructor(
    changed: Changed = () => {},
    clean: (items: readonly Item[]) => readonly Item[] | undefined = (items) => items,
  ) {
    this.#changed = changed;
    this.#clean = clean;
  }

  /** A list takes the place of the old one, a single item joins it, nothing empties it. False when it was refused. */
  set(value?: Item | readonly Item[] | null): boolean {
    const isList = Array.isArray(value);
    const wanted = isList ? (value as readonly Item[]) : value ? [...this.v, value as Item] : [];
    const kept = this.#clean(wanted);
    if (!kept) return false;
    this.v = kept;
    this.#changed();
    return true;
  }

  /** Without an item all go. */
  remove(item?: Item): void {
    const place = item === undefined ? -1 : this.v.indexOf(item);
    if (item === undefined) this.v = [];
    else if (place !== -1) this.v = this.v.toSpliced(place, 1);
    this.#changed();
  }

  get(): Item[] {
    return [...this.v];
  }

  have(item: Item): boolean {
    return this.v.includes(item);
  }
}

/** Lists join what is there, too; nothing is there twice. */
export class GrowingField<Item> extends ListField<Item> {
  override set(value?: Item | readonly Item[] | null): boolean {
    if (!value) return super.set();
    const added = Array.isArray(value) ? (value as readonly Item[]) : [value as Item];
    return super.set([...new Map([...this.v, ...added].map((item) => [JSON.stringify(item), item])).values()]);
  }
}

/** For a `ListField` that refuses longer lists. */
export function atMost<Item>(count: number): (items: readonly Item[]) => readonly Item[] | undefined {
  return (items) => (items.length <= count ? items : undefined);
}

/** Listeners for changes, by key. */
export class Listeners {
  readonly on: { change: Map<string, (name: string, value: unknown) => void> } = { change: new Map() };

  off(key: string): void {
    this.on.change.delete(key);
  }

  protected tell(name: string, value: unknown): void {
    for (const listener of this.on.change.values()) listener(name, value);
  }
}
