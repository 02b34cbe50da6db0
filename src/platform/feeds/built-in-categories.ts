/**
 * The topics that everybody can choose, the same twenty in each language. Posts carry their tags, feeds are asked for them. Each
 * language's names and tags are loaded when somebody needs them.
 */
import { CodedError } from "../../base/coded-error";
import type { IconName } from "../../ui/icon-names";

/** In the order in which people see them. */
const ICONS = {
  c2: "fa-smile",
  c3: "fa-award",
  c4: "fa-btc",
  c5: "fa-microscope",
  c55: "fa-book",
  c6: "fa-dollar-sign",
  /** Trade in the network's coin. */
  c63: "fa-mouse-pointer",
  c72: "fa-thermometer",
  c7: "fa-flag-checkered",
  /** The network itself. */
  c71: "fa-mouse-pointer",
  c8: "fa-running",
  c9: "fa-gamepad",
  c11: "fa-music",
  c12: "fa-newspaper",
  c13: "fa-history",
  c14: "fa-bookmark",
  c15: "fa-film",
  c16: "fa-paw",
  c17: "fa-route",
  c18: "fa-pencil-ruler",
} as const satisfies Readonly<Record<string, IconName>>;

type BuiltInId = keyof typeof ICONS;
/** Name and tags of each topic in one language. Tags are in the form that posts carry. */
export type CategoryTable = Readonly<Record<BuiltInId, readonly [name: string, ...tags: string[]]>>;

export interface BuiltInCategory {
  readonly id: BuiltInId;
  readonly name: string;
  readonly tags: readonly string[];
  readonly icon: IconName;
}

const FILES = import.meta.glob<CategoryTable>("./built-in-categories/*.ts", { import: "default" });

export async function builtInCategories(language: string): Promise<readonly BuiltInCategory[]> {
  const table = await FILES[`./built-in-categories/${language}.ts`]?.();
  if (!table) throw new CodedError("language");
  return (Object.keys(ICONS) as BuiltInId[]).map((id) => {
    const [name, ...tags] = table[id];
    return { id, name, tags, icon: ICONS[id] };
  });
}
