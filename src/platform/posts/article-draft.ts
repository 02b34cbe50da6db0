/** An unfinished article as drafts hold it, and all that can be told from it alone. */
import { makeid } from "../../base/ids";
import { withPictures, type EditableDocument } from "../../payloads/article-document";
import { record, text, texts } from "../../payloads/reading";

export interface ArticleDraft {
  readonly id: string;
  caption: { value: string };
  images: readonly string[];
  content: EditableDocument | null;
  tags: readonly string[];
  u: string;
  version: number;
  /** When it was changed last. */
  time: string | null;
  cover: string;
  visibility: number | string;
  language: string;
  /** The published article that it changes, and what that was like. */
  editing?: string;
  shash?: string;
  /** Its visibility then. */
  readers?: string;
  /** What this device has made of it since, and the nodes may not show yet. */
  sent?: string;
  /** Of the article that it has become, and when. */
  txid?: string;
  ptime?: number;
}

/** Stands in a stored draft for a picture that lies elsewhere. */
export const KEPT = "kept:";

export function isKept(picture: string): boolean {
  return picture.startsWith(KEPT);
}

/** The first version that is listed. Drafts of the editor before it can't be opened any more. */
export const LISTED = 2;

/** The change of a published article is found where that is changed, unless it has become a draft of its own. */
export function isOnItsOwn({ id, editing }: ArticleDraft): boolean {
  return id !== editing;
}

/** The article that it would have changed has been deleted elsewhere: it is one of its own from now on. */
export const DETACHED = { editing: "", shash: "", sent: "" } satisfies Partial<ArticleDraft>;

/** The same as a draft again: what is written in it from now on isn't published. */
export function unpublished({ txid: _, ptime: __, ...draft }: ArticleDraft): ArticleDraft {
  return draft;
}

/** The time of a change: later than the one before, whatever the clock does. */
export function timeAfter({ time }: Pick<ArticleDraft, "time">): string {
  return new Date(Math.max(Date.now(), (Date.parse(time ?? "") || 0) + 1)).toISOString();
}

/** A cover or a topic may come before the first word. */
export function isBegun({ caption, content, cover, tags }: ArticleDraft): boolean {
  return caption.value !== "" || (content?.blocks?.length ?? 0) > 0 || cover !== "" || tags.length > 0;
}

export function changePictures(draft: ArticleDraft, change: (address: string) => string): ArticleDraft {
  return { ...draft, cover: change(draft.cover), content: draft.content && withPictures(draft.content, change) };
}

export function blank(language: string, id = makeid()): ArticleDraft {
  return {
    id,
    caption: { value: "" },
    images: [],
    content: null,
    tags: [],
    u: "",
    version: LISTED,
    time: null,
    cover: "",
    visibility: 0,
    language,
  };
}

/** What can't be read isn't there. */
export function readDrafts(stored: string): readonly ArticleDraft[] {
  try {
    const list: unknown = JSON.parse(stored);
    return Array.isArray(list) ? list.flatMap(readDraft) : [];
  } catch {
    return [];
  }
}

function readDraft(stored: unknown): readonly ArticleDraft[] {
  const draft = record(stored) as Partial<ArticleDraft>;
  if (!text(draft.id)) return [];
  const { caption, tags } = draft;
  return [
    { ...blank(text(draft.language)), ...draft, caption: { value: text(record(caption)["value"]) }, tags: texts(tags) },
  ];
}
