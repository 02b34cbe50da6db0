/** Where the texts of each language come from. English comes with the page. */
import type { LanguageKey } from "./choice";
import type { Pieces } from "./pieces";

/** What each language but English has. A language is there when its folder is; the others show English. */
export type Catalogues = { readonly [Key in LanguageKey]?: () => Promise<Pieces> };

const FOLDERS = import.meta.glob<Pieces>(["./*/index.ts", "!./en/index.ts"], { import: "default" });

export const catalogues: Catalogues = Object.fromEntries(
  Object.entries(FOLDERS).map(([path, load]) => [path.split("/")[1], load]),
);
