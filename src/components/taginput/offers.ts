/** What the tag input offers: topics and tags for what somebody types, and those to begin with. */
import { shownTag } from "../../base/tag-text";
import type { Screen } from "../../frame/screen";
import type { TagEntry, TagInputOptions } from "./options";

type Sources = Pick<Screen<"taginput">, "sdk" | "e">;

/** Topics first. Everything is known on the device, so each letter may ask. */
export async function matching(
  { sdk }: Sources,
  { addonlytags, filter, language }: TagInputOptions,
  words: string,
): Promise<readonly TagEntry[]> {
  const text = words.replaceAll("#", "").toLowerCase();
  const [categories, tags] = await Promise.all([
    addonlytags ? [] : sdk.categories.search(text, language?.()),
    sdk.tags.search(text),
  ]);
  const entries = [...categories.map(({ id, name }) => ({ id, name })), ...tags.map(tagEntry)];
  return filter ? entries.filter(filter) : entries;
}

export async function first(
  { sdk, e }: Sources,
  { addonlytags, addonlytagsFk, language }: TagInputOptions,
): Promise<readonly TagEntry[]> {
  const key = language?.();
  const hasTopics = !addonlytags && !(typeof addonlytagsFk === "function" ? addonlytagsFk() : addonlytagsFk);
  const [categories, own, cloud] = await Promise.all([
    hasTopics ? sdk.categories.get(key) : [],
    sdk.categories.getaddedtags(key),
    sdk.tags.loaded(key),
  ]);
  const popular = cloud?.map(({ tag }) => tag).toSorted() ?? [e("timages"), e("tvideos"), e("tmarket")];
  const tags = [...new Set([...own, ...popular])];
  return [...categories.map(({ id, name }) => ({ id, name })), ...tags.map(tagEntry)];
}

function tagEntry(tag: string): TagEntry {
  return { tag, name: shownTag(tag) };
}
