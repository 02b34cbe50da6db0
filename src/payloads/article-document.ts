/**
 * An article's document: blocks as the editor makes them. Drafts hold their texts as they are; in published posts each text is
 * percent-encoded. Whoever passes from one form to the other walks over all texts with `withTexts`.
 */
import { decoded } from "./article-text";
import { record, text } from "./reading";
import type { RecordOf } from "./payload";

export interface ArticleBlock {
  readonly id?: string | undefined;
  readonly type: string;
  readonly data: unknown;
}

export interface EditableDocument {
  readonly blocks?: readonly ArticleBlock[];
  readonly version?: string | number;
  readonly time?: number;
}

type Change = (value: string) => string;
type Walker = (data: RecordOf, change: Change) => unknown;

export const articleEncode: Change = (value) => encodeURIComponent(value.replace(/\p{Surrogate}/gu, "\ufffd"));
/** What isn't encoded stays as it is. */
export const articleDecode: Change = decoded;

const keepNothing = (value: unknown, change: Change) => (text(value) ? change(text(value)) : value);
const only =
  (...names: readonly string[]): Walker =>
  (data, change) =>
    Object.fromEntries(names.map((name) => [name, change(text(data[name]))]));

/** A nested list has the same form as the whole. */
function items(list: unknown, change: Change): unknown {
  if (!Array.isArray(list)) return list;
  return list.map((item: unknown) => {
    if (typeof item === "string") return change(item);
    const { content, items: below, ...rest } = record(item);
    return {
      ...rest,
      content: keepNothing(content, change),
      ...(below !== undefined && { items: items(below, change) }),
    };
  });
}

const WALKERS: Readonly<Record<string, Walker>> = {
  paragraph: only("text"),
  header: (data, change) => ({ level: data["level"], text: change(text(data["text"])) }),
  list: (data, change) => ({ ...data, items: items(data["items"], change) }),
  quote: only("caption", "text"),
  code: only("code"),
  warning: only("title", "message"),
  embed: (data, change) => ({
    ...data,
    embed: change(text(data["embed"])),
    source: change(text(data["source"])),
    caption: keepNothing(data["caption"], change),
  }),
  image: ({ file, caption, ...data }, change) => ({
    ...data,
    caption: keepNothing(caption, change),
    ...(typeof file === "string"
      ? { file: change(file) }
      : file !== undefined && { file: { ...record(file), url: change(text(record(file)["url"])) } }),
  }),
  carousel: (data, change) =>
    Object.values(data).map((item) => {
      const { url, caption, ...rest } = record(item);
      return { ...rest, url: change(text(url)), ...(text(caption) && { caption: change(text(caption)) }) };
    }),
  linkTool: ({ link, meta, ...data }, change) => {
    const { title, description, image, ...rest } = record(meta);
    const picture = image === undefined ? {} : { image: { ...record(image), url: change(text(record(image)["url"])) } };
    const about = { ...rest, title: change(text(title)), description: change(text(description)), ...picture };
    return { ...data, link: change(text(link)), ...(meta !== undefined && { meta: about }) };
  },
};

/** A copy with each text changed. Nothing but blocks' ids, types and data is in it. */
export function withTexts(document: EditableDocument, change: Change): EditableDocument {
  const { blocks } = document;
  if (!Array.isArray(blocks)) return { ...document };
  return {
    ...document,
    blocks: (blocks as readonly unknown[]).map((block) => {
      const { id, type, data } = record(block);
      const kind = text(type);
      const walk = Object.hasOwn(WALKERS, kind) ? WALKERS[kind] : undefined;
      const content = Array.isArray(data) ? Object.fromEntries(data.entries()) : record(data);
      return { id: text(id) || undefined, type: kind, data: walk ? walk(content, change) : { ...content } };
    }),
  };
}

/** A copy with the address of each picture changed. Words that look like one stay as they are. */
export function withPictures(document: EditableDocument, change: Change): EditableDocument {
  const { blocks } = document;
  if (!Array.isArray(blocks)) return document;
  return { ...document, blocks: (blocks as readonly ArticleBlock[]).map((block) => withPicture(block, change)) };
}

function withPicture(block: ArticleBlock, change: Change): ArticleBlock {
  const { type, data } = block;
  if (type === "carousel") {
    const pictures = Object.values(Array.isArray(data) ? (data as readonly unknown[]) : record(data));
    return { ...block, data: pictures.map((item) => ({ ...record(item), url: change(text(record(item)["url"])) })) };
  }
  const { file, ...others } = record(data);
  if (type !== "image" || !file) return block;
  const changed = typeof file === "string" ? change(file) : { ...record(file), url: change(text(record(file)["url"])) };
  return { ...block, data: { ...others, file: changed } };
}

/** Chinese and Japanese have no blanks between words: there each sign is counted, as other editors do. */
const BETWEEN_WORDS = /\s+|(?=[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}])/u;

/** Counts words as the editor does: an address is a word, and an empty text, too. */
export function wordCount(document: EditableDocument | null | undefined): number {
  let count = 0;
  if (document)
    withTexts(document, (value) => {
      count += value.split(BETWEEN_WORDS).length;
      return value;
    });
  return count;
}

/** Addresses of all pictures, in their order. */
export function picturesIn({ blocks = [] }: EditableDocument): readonly string[] {
  return blocks.flatMap(({ type, data }) => {
    if (type === "image") return pictureOf(record(data)) || [];
    if (type !== "carousel") return [];
    return Object.values(record(Array.isArray(data) ? Object.fromEntries(data.entries()) : data)).flatMap(
      (item) => text(record(item)["url"]) || [],
    );
  });
}

export function pictureOf({ file }: RecordOf): string {
  return typeof file === "string" ? file : text(record(file)["url"]);
}
