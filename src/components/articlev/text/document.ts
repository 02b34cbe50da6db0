/** From an article's blocks, as drafts and posts hold them, to the text that is written, and back. */
import { DOMParser as Reader, DOMSerializer as Writer, Fragment, type Node } from "prosemirror-model";
import { makeid } from "../../../base/ids";
import { nestedTags } from "../../../base/nested-tags";
import type { ArticleBlock } from "../../../payloads/article-document";
import type { RecordOf } from "../../../payloads/payload";
import { record, text, texts } from "../../../payloads/reading";
import { toEditable, toStored } from "../half-links";
import { isForeign } from "./pictures";
import { FOREIGN, isHeavy, LOOKS, schema } from "./schema";

const { nodes } = schema;
/** What only other clients' editors put among the words bears a sign on the page, but none in drafts and posts. */
const reader = new Reader(schema, [
  ...FOREIGN.map((tag) => ({ tag, mark: "foreign", attrs: { tag } })),
  { tag: "img", node: "inset", getAttrs: (el) => ({ address: el.getAttribute("src") ?? "" }) },
  ...Reader.fromSchema(schema).rules,
]);
const writer = new Writer(
  { ...Writer.nodesFromSchema(schema), inset: ({ attrs }) => ["img", { src: text(attrs["address"]) }] },
  { ...Writer.marksFromSchema(schema), foreign: ({ attrs }) => [text(attrs["tag"]), 0] },
);
const inert = document.implementation.createHTMLDocument();
const FIRM = "\u00a0";
const TAGS = ["a", "b", "strong", "i", "em", "span", "br", "img", ...FOREIGN];

/** Tools of other clients' editors, and what they are here. */
const CLOSED: Readonly<Record<string, "row" | "film" | "link">> = { carousel: "row", embed: "film", linkTool: "link" };

/** What stands between the marks is only read: nothing in it can run or load. */
function wordsFrom(markup: unknown): Fragment {
  const holder = inert.createElement("div");
  // As readers see it: all words, whatever stands around them, and one blank for each run of blanks and line feeds
  const written = text(markup).replace(/[\t\n\f\r ]+/g, " ");
  // Whoever goes on behind a firm blank at the end wouldn't want it to hold two words together
  holder.innerHTML = nestedTags(written.replace(/(?:&nbsp;|\u00a0)$/, " "), TAGS);
  return withBlanks(reader.parse(holder, { topNode: nodes.paragraph.create(), preserveWhitespace: true }), FIRM, " ");
}

function markupOf(node: Node): string {
  const holder = inert.createElement("div");
  holder.append(writer.serializeFragment(withBlanks(node, " ", FIRM), { document: inert }));
  return holder.innerHTML;
}

/** Of several blanks readers would see only one, and none where a line begins. So drafts and posts have firm ones there. */
function withBlanks({ children }: Node, given: string, wanted: string): Fragment {
  let isBehindBlank = true;
  const shown = children.map((node) => {
    const words = node.text ?? "";
    // Each run is read once: another page may have thousands in a line
    const changed = words.replace(new RegExp(`${given}+`, "g"), (run, start: number) => {
      const isAhead = words[start + run.length] === " ";
      const doubled = given === " " ? run.length - 1 : isAhead ? run.length : 0;
      const hidden = doubled || (start === 0 && isBehindBlank ? 1 : 0);
      return wanted.repeat(hidden) + run.slice(hidden);
    });
    isBehindBlank = words.endsWith(" ") || node.type === nodes.break;
    return words ? schema.text(changed, node.marks) : node;
  });
  return Fragment.from(shown);
}

/** A single part that can't be read, or would hold the page, doesn't keep the others from being written. */
function openable(block: ArticleBlock): Node {
  try {
    const node = nodeOf(block);
    node.check();
    if (!isHeavy(node.content)) return node;
  } catch (error) {
    reportError(error);
  }
  return nodes.unknown.create({ data: block });
}

function nodeOf(block: ArticleBlock): Node {
  const { type, data: given } = toEditable(block);
  const data = record(given);
  const closed = Object.hasOwn(CLOSED, type) ? CLOSED[type] : undefined;
  if (closed) return nodes[closed].create({ data: given ?? {} });
  switch (type) {
    case "paragraph":
      return nodes.paragraph.create(null, wordsFrom(data["text"]));
    case "header": {
      const size = Number(text(data["level"]));
      // As readers see it
      const level = size === 3 ? 3 : size > 3 ? 4 : 2;
      return nodes.heading.create({ level }, wordsFrom(data["text"]));
    }
    case "list":
      return listFrom(data);
    case "quote":
      return nodes.quote.create(null, [
        nodes.quoted.create(null, wordsFrom(data["text"])),
        nodes.author.create(null, wordsFrom(data["caption"])),
      ]);
    case "image": {
      const { caption, ...more } = data;
      const { file } = more;
      const address = text(file) || text(record(file)["url"]);
      const looks = LOOKS.filter((look) => data[look] === true);
      return nodes.picture.create({ address, looks, more }, nodes.caption.create(null, wordsFrom(caption)));
    }
    case "delimiter":
      return nodes.divider.create();
    default:
      return nodes.unknown.create({ data: block });
  }
}

function listFrom({ items, style, ...more }: RecordOf): Node {
  const found = Array.isArray(items) ? (items as readonly unknown[]).map((item) => itemFrom(item, style)) : [];
  const attributes = { style: text(style), more };
  return nodes.list.create(attributes, found.length > 0 ? found : itemFrom("", style));
}

/** Earlier lists had plain words, or had them under another name. */
function itemFrom(item: unknown, style: unknown): Node {
  const { content, text: words, meta, items } = record(item);
  const paragraph = nodes.paragraph.create(null, wordsFrom(text(item) || text(content) || text(words)));
  const below = Array.isArray(items) && items.length > 0 ? [listFrom({ items, style })] : [];
  return nodes.item.create({ meta: record(meta) }, [paragraph, ...below]);
}

/** Nothing for a part that is still empty, unless that is an empty line. */
function contentOf(node: Node): Pick<ArticleBlock, "type" | "data"> | undefined {
  const { type, attrs, textContent } = node;
  const words = textContent.trim();
  switch (type) {
    case nodes.paragraph:
      return { type: "paragraph", data: { text: words && markupOf(node) } };
    case nodes.heading:
      return words ? { type: "header", data: { text: markupOf(node), level: attrs["level"] as number } } : undefined;
    case nodes.list:
      return words
        ? { type: "list", data: { style: text(attrs["style"]), ...record(attrs["more"]), items: itemsOf(node) } }
        : undefined;
    case nodes.quote:
      return words
        ? { type: "quote", data: { text: markupOf(node.child(0)), caption: markupOf(node.child(1)) } }
        : undefined;
    case nodes.picture:
      return pictureFrom(node);
    case nodes.divider:
      return { type: "delimiter", data: {} };
    case nodes.unknown:
      return record(attrs["data"]) as unknown as ArticleBlock;
    default: {
      const tool = Object.keys(CLOSED).find((name) => nodes[CLOSED[name] ?? "row"] === type) ?? "";
      const data: unknown = attrs["data"];
      return Object.values(record(data)).length > 0 || (Array.isArray(data) && data.length > 0)
        ? { type: tool, data }
        : undefined;
    }
  }
}

function pictureFrom({ attrs, firstChild }: Node): ReturnType<typeof contentOf> {
  const url = text(attrs["address"]);
  const more = record(attrs["more"]);
  const caption = firstChild ? markupOf(firstChild) : "";
  // Until a picture has arrived it is kept elsewhere, but not what is written below it
  if (!more["file"] && (url.startsWith("blob:") || isForeign(url)))
    return caption ? { type: "paragraph", data: { text: caption } } : undefined;
  if (!url && !caption) return undefined;
  const looks = Object.fromEntries(LOOKS.map((look) => [look, texts(attrs["looks"]).includes(look)]));
  return { type: "image", data: { ...more, ...looks, caption, file: { ...record(more["file"]), url } } };
}

/** Readers see nothing of an item without words, nor of those below it: they take its place. */
function itemsOf(list: Node): readonly object[] {
  return list.children.flatMap((item) => {
    const items = item.children.slice(1).flatMap(itemsOf);
    const content = markupOf(item.child(0));
    return content ? [{ content, meta: record(item.attrs["meta"]), items }] : items;
  });
}

interface First {
  readonly node: Node;
  readonly block: ArticleBlock;
}

interface Known {
  readonly block: ArticleBlock | undefined;
  /** What stood there when the article was opened. */
  readonly first?: First | undefined;
}

/**
 * The blocks of the article that is written. Those that nobody has touched, or that are again what they were, stay as they came, to the letter:
 * other clients may say more in them, and an article without changes isn't published anew.
 */
export class KnownBlocks {
  readonly #known = new WeakMap<Node, Known>();
  /** What stood there when the article was opened, by its words. */
  readonly #firsts = new Map<string, First[]>();
  #parts: readonly Node[] = [];
  #blocks: readonly ArticleBlock[] = [];

  open(blocks: readonly ArticleBlock[]): Node {
    this.#firsts.clear();
    const parts = blocks.map((block) => {
      const node = openable(block);
      const first = { node, block };
      this.#known.set(node, { block, first });
      const alike = this.#firsts.get(node.textContent) ?? [];
      alike.push(first);
      this.#firsts.set(node.textContent, alike);
      return node;
    });
    // Whoever opens it can go on writing at its end
    if (parts.at(-1)?.type !== nodes.paragraph) parts.push(nodes.paragraph.create());
    const doc = nodes.doc.create(null, parts);
    this.#note(doc.children, [], doc.children);
    this.#parts = doc.children;
    this.#blocks = blocks;
    return doc;
  }

  read({ children: parts }: Node): readonly ArticleBlock[] {
    const before = this.#parts;
    if (parts === before) return this.#blocks;
    const { gone, fresh } = difference(before, parts);
    if (fresh.some((part) => !this.#known.has(part))) this.#note(parts, gone, fresh);
    this.#parts = parts;
    const end = parts.findLastIndex((part) => !this.#isUnwritten(part)) + 1;
    this.#blocks = parts.slice(0, end).flatMap((part) => this.#known.get(part)?.block ?? []);
    return this.#blocks;
  }

  /** Empty lines at the end wait for words, unless the article came with them. */
  #isUnwritten(part: Node): boolean {
    const { block, first } = this.#known.get(part) ?? {};
    return part.type === nodes.paragraph && !part.textContent.trim() && block !== first?.block;
  }

  #note(parts: readonly Node[], gone: readonly Node[], fresh: readonly Node[]): void {
    const present = new Set<ArticleBlock>();
    const changed = new Set<string>();
    for (const part of parts) {
      const { block, first } = this.#known.get(part) ?? {};
      if (block) present.add(block);
      if (block?.id && block !== first?.block) changed.add(block.id);
    }
    const lastAt = (place: number) => {
      const last = gone[place];
      return last && this.#known.get(last);
    };
    // First all that are again what they were: others may take their ids otherwise
    for (const [place, part] of fresh.entries()) {
      if (this.#known.has(part)) continue;
      const firsts = [lastAt(place)?.first, ...(this.#firsts.get(part.textContent) ?? [])];
      const isFree = ({ block }: First) => !present.has(block) && !changed.has(block.id ?? "");
      const first = firsts.find((one) => one && isFree(one) && isSame(one.node, part));
      if (!first) continue;
      present.add(first.block);
      this.#known.set(part, { block: first.block, first });
    }
    const ids = new Set([...present].map((block) => block.id));
    for (const [place, part] of fresh.entries()) {
      if (this.#known.has(part)) continue;
      const last = lastAt(place);
      const known = last?.block?.id;
      const id = known && !ids.has(known) ? known : makeid(true).slice(0, 10);
      const content = contentOf(part);
      const block = content && toStored({ id, type: content.type, data: content.data });
      ids.add(id);
      this.#known.set(part, { block, first: last?.first });
    }
  }
}

/** What other clients say of a part beside what people see gets lost on its way through the clipboard. */
function isSame(one: Node, other: Node): boolean {
  if (one.eq(other) || one.isAtom) return one.eq(other);
  const seen = (node: Node) =>
    JSON.stringify(node, (name, value: unknown) => (name === "more" || name === "meta" ? undefined : value));
  return one.textContent === other.textContent && seen(one) === seen(other);
}

/** What only one of two lists has. What is the same at both ends is left out. */
function difference<Item>(
  before: readonly Item[],
  after: readonly Item[],
): Readonly<Record<"gone" | "fresh", readonly Item[]>> {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let same = 0;
  while (same < shorter - start && before.at(-1 - same) === after.at(-1 - same)) same += 1;
  return { gone: before.slice(start, before.length - same), fresh: after.slice(start, after.length - same) };
}
