/**
 * A tree of groups and values of which people choose any number. What they have chosen is a short list of ids: a group stands for all that is
 * in it. The field `tree` shows it; whoever made it asks here what the list means.
 */

export interface TreeNode {
  /** Unique in the whole tree. */
  readonly id: string;
  readonly name: string;
  /** A node with a list is a group, also with an empty one. */
  readonly values?: readonly TreeNode[];
  /** A group that stands open at first. */
  readonly active?: boolean;
}

type Ids = Iterable<string>;

export class ValueTree {
  readonly possibleValues: readonly TreeNode[];
  readonly treemap: ReadonlyMap<string, TreeNode>;
  /** Groups around a node, the nearest first. */
  readonly #parents = new Map<string, readonly TreeNode[]>();
  /** Open groups. One that a search has opened shows only what was found in it. */
  readonly #open = new Map<string, "all" | "found">();
  #found: ReadonlySet<string> | undefined;

  /** The groups around the nodes in `shown` stand open at first. */
  constructor(possibleValues: readonly TreeNode[], shown: readonly string[] = []) {
    this.possibleValues = possibleValues;
    const map = new Map<string, TreeNode>();
    for (const node of below(possibleValues)) {
      map.set(node.id, node);
      const around = this.parentsOf(node.id);
      for (const child of node.values ?? []) this.#parents.set(child.id, [node, ...around]);
      if (node.active && node.values) this.#open.set(node.id, "all");
    }
    this.treemap = map;
    for (const id of shown) for (const group of this.parentsOf(id)) this.#open.set(group.id, "all");
  }

  parentsOf(id: string): readonly TreeNode[] {
    return this.#parents.get(id) ?? [];
  }

  // ---------- What is chosen ----------

  /** Whether a node is chosen, by itself or with a group around it. */
  isSelected(value: readonly string[], id: string): boolean {
    return value.includes(id) || this.parentsOf(id).some((group) => value.includes(group.id));
  }

  /** Adds a node to what is chosen. A group whose last part was chosen takes the place of its parts. */
  select(value: readonly string[], id: string): readonly string[] {
    if (!this.treemap.has(id) || this.isSelected(value, id)) return value;
    let chosen = id;
    for (const group of this.parentsOf(id)) {
      const now = new Set([...value, chosen]);
      if (!(group.values ?? []).every((child) => now.has(child.id))) break;
      chosen = group.id;
    }
    return composeValues(value, [chosen], idsOf(this.treemap.get(chosen)?.values));
  }

  /** Takes a node away from what is chosen. What else was chosen with a group around it stays chosen. */
  unselect(value: readonly string[], id: string): readonly string[] {
    const around = this.parentsOf(id);
    const chosen = around.findIndex((group) => value.includes(group.id));
    const beside = around.slice(0, chosen + 1).flatMap(({ values = [] }) => values);
    return composeValues(value, idsOf(beside, false), [id, ...idsOf(around, false)]);
  }

  /** The chosen nodes as they stand in the list. Those that are no longer in the tree are missing. */
  convertValues(value: readonly string[]): readonly TreeNode[] {
    return value.flatMap((id) => this.treemap.get(id) ?? []);
  }

  /** Every single value that is chosen, in the tree's order; if wanted with the groups that were chosen around them. */
  convertValuesToAll(value: readonly string[], withgroup = false): readonly TreeNode[] {
    return [...below(this.possibleValues)].filter(
      (node) => (withgroup || !node.values) && this.isSelected(value, node.id),
    );
  }

  // ---------- What is shown ----------

  /** The parts of a group that can be seen, or the tree's first level. */
  shown(group?: TreeNode): readonly TreeNode[] {
    const state = group ? this.#open.get(group.id) : "found";
    const found = state === "found" ? this.#found : undefined;
    const nodes = group ? (group.values ?? []) : this.possibleValues;
    return state ? nodes.filter(({ id }) => !found || found.has(id)) : [];
  }

  isOpen({ id }: TreeNode): boolean {
    return this.#open.has(id);
  }

  toggle({ id }: TreeNode): void {
    if (!this.#open.delete(id)) this.#open.set(id, "all");
  }

  /** Shows what has the text in its name or as its id, with the groups around it. Less than two characters show the whole tree, closed. */
  search(text: string): void {
    this.#open.clear();
    this.#found = undefined;
    if (text.length < 2) return;
    const wanted = text.toLowerCase();
    const matches = [...this.treemap.values()].filter(
      ({ id, name }) => id === wanted || name.toLowerCase().includes(wanted),
    );
    const groups = matches.flatMap(({ id }) => idsOf(this.parentsOf(id), false));
    for (const id of groups) this.#open.set(id, "found");
    this.#found = new Set([...idsOf(matches, false), ...groups]);
  }
}

/** Ids that read as whole numbers come first, in rising order, then the others as they were added: the order of an object's keys. */
function composeValues(value: Ids, adding: Ids, removing: Ids): readonly string[] {
  const gone = new Set(removing);
  const left = [...value, ...adding].filter((id) => !gone.has(id));
  return Object.keys(Object.fromEntries(left.map((id) => [id, true])));
}

function idsOf(nodes: readonly TreeNode[] = [], isDeep = true): readonly string[] {
  return (isDeep ? [...below(nodes)] : nodes).map(({ id }) => id);
}

/** A group comes before what is in it. */
function* below(nodes: readonly TreeNode[]): Generator<TreeNode, void> {
  for (const node of nodes) {
    yield node;
    yield* below(node.values ?? []);
  }
}
