/** Collections as they are kept until they are published, and where a refused one comes back. */
import type { ModuleSettings } from "../../frame/module-settings";
import type { Collection } from "../../payloads/collection";
import type { RecordOf } from "../../payloads/payload";
import { text, texts } from "../../payloads/reading";
import { changeOf, type DraftKind } from "./kept-drafts";
import { PostDrafts } from "./post-drafts";

export const COLLECTIONS: DraftKind = { screen: "newcollection", item: "currentCollection", changed: new Map() };

/** The cover lies beside the words, for which it would be too large. */
export function keptForm(collection: Collection): RecordOf {
  const { i, ...words } = collection.export();
  return { ...words, images: i ? [i] : [] };
}

export function ofDraft(draft: RecordOf): RecordOf {
  return { ...draft, i: texts(draft["images"])[0] ?? text(draft["i"]) };
}

/** `changes` is the id of the collection that it would have changed. Answers whether that is news. */
export function giveBackCollection(
  settings: ModuleSettings,
  {
    author,
    collection,
    changes,
  }: { readonly author: string; readonly collection: Collection; readonly changes: string },
  act: string,
): boolean {
  const drafts = new PostDrafts(settings, author, COLLECTIONS);
  return drafts.giveBack(keptForm(collection), act, changes ? changeOf(changes) : undefined);
}
