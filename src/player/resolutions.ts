/** The qualities in which a video can be seen, and which of them is chosen. The engine fills the list, the quality menu shows it. */

/** The choice that leaves it to the engine. */
export const AUTO = -1;

export interface Resolution {
  /** Index of the level in the stream; -1 for the automatic choice. */
  readonly id: number;
  readonly height?: number | undefined;
  readonly label: string;
  readonly selected: boolean;
  /** Applies the choice to the engine. */
  readonly selectCallback: () => void;
}

interface Choice {
  readonly id: number;
  /** Which level the engine plays while it chooses. */
  readonly autoResolutionChosenId?: number | undefined;
  /** The engine tells what it has done; it needn't be told again. */
  readonly byEngine?: boolean;
}

export class Resolutions {
  readonly #changed: () => void;
  #list: readonly Resolution[] = [];
  #autoChosenId: number | undefined;

  constructor(changed: () => void) {
    this.#changed = changed;
  }

  /** Lists the qualities of a new engine, in place of those that an earlier one had. */
  add(list: readonly Resolution[]): void {
    const first = list.find(({ selected }) => selected);
    this.#list = list
      .map((one) => ({ ...one, selected: one === first }))
      .toSorted((one, other) => rank(other) - rank(one));
    this.#autoChosenId = undefined;
    this.#changed();
  }

  /** Tallest first, the automatic choice last. */
  getResolutions(): readonly Resolution[] {
    return this.#list;
  }

  getSelected(): Resolution | undefined {
    return this.#list.find(({ selected }) => selected);
  }

  getAutoResolutionChosen(): Resolution | undefined {
    return this.#list.find(({ id }) => id === this.#autoChosenId);
  }

  select({ id, autoResolutionChosenId, byEngine = false }: Choice): void {
    if (id === this.getSelected()?.id && autoResolutionChosenId === this.#autoChosenId) return;
    this.#autoChosenId = autoResolutionChosenId === AUTO ? undefined : autoResolutionChosenId;
    this.#list = this.#list.map((one) => ({ ...one, selected: one.id === id }));
    if (!byEngine) this.getSelected()?.selectCallback();
    this.#changed();
  }
}

function rank({ id, height = 0 }: Resolution): number {
  return id === AUTO ? -Infinity : height;
}
