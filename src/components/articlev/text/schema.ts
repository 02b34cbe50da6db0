/**
 * What an article is made of while somebody writes it. Whatever comes in, typed, pasted, dropped or from a server, becomes one
 * of these parts and marks, or plain words: nothing else can stand in the page.
 */
import { DOMParser as Reader, Fragment, Schema, type DOMOutputSpec, type Node, type NodeSpec } from "prosemirror-model";
import { safeUrl } from "../../../base/safe-url";
import { allowedPicture } from "../../../cards/allowed-picture";
import type { RecordOf } from "../../../payloads/payload";
import { parsed, record, text, texts } from "../../../payloads/reading";
import { filmAt } from "./films";

/** How a picture may stand there, as drafts call it. */
export const LOOKS = ["withBorder", "withBackground", "stretched"] as const;

/** How other clients' editors mark words, too. Ours has no buttons for that, and keeps it. */
export const FOREIGN = ["u", "s", "strike", "del", "ins", "mark", "small", "sub", "sup", "code"] as const;
/** Parts without words that were copied here, by what the clipboard holds of them. */
const copied = new Map<string, unknown>();

const part = { group: "part", selectable: false } as const;
const whole = { group: "part", selectable: true, draggable: true } as const;

/**
 * A part without words in the article's own text. `data` is what drafts hold of it, and so does the clipboard. Any page can put such a part
 * there: of one that wasn't copied here `read` takes only what the writer sees then.
 */
function closed(name: string, read: (data: RecordOf) => object | undefined): NodeSpec {
  return {
    ...whole,
    atom: true,
    attrs: { data: { default: {} } },
    parseDOM: [
      {
        tag: `div[data-part="${name}"]`,
        getAttrs: (el) => {
          const holds = el.getAttribute("data-holds") ?? "";
          const data = copied.get(name + holds) ?? read(record(parsed(holds)));
          return data !== undefined && { data };
        },
      },
    ],
    toDOM: (node) => drawnPart(name, node),
  };
}

function drawnPart(name: string, { attrs }: Node) {
  const holds = JSON.stringify(attrs["data"]);
  copied.set(name + holds, attrs["data"]);
  return ["div", { "data-part": name, "data-holds": holds }] as const;
}

/** An address that waits in its field, or an empty one. */
const typedOnly = (words: unknown) => (text(words).trim() ? { typed: text(words).trim() } : {});

export const schema = new Schema({
  nodes: {
    doc: { content: "part+" },
    paragraph: {
      ...part,
      content: "inline*",
      // Articles have no tables: each row becomes a paragraph
      parseDOM: [
        // Otherwise an empty line would stand above each picture
        { tag: "p:has(img)", skip: true },
        { tag: "p" },
        { tag: "tr", contentElement: rowFrom },
        { tag: "pre", preserveWhitespace: true },
      ],
      toDOM: () => ["p", { dir: "auto" }, 0],
    },
    heading: {
      ...part,
      content: "inline*",
      // With `defining`, an empty one would be left above a quote that comes back together with half of a heading
      definingForContent: true,
      attrs: { level: { default: 2 } },
      parseDOM: [1, 2, 3, 4, 5, 6].map((size) => ({
        tag: `h${size}`,
        attrs: { level: Math.min(Math.max(size, 2), 4) },
      })),
      toDOM: ({ attrs }) => [`h${attrs["level"]}`, { dir: "auto" }, 0],
    },
    /** Readers see one kind of signs in a whole list: that of the outermost. */
    list: {
      ...part,
      content: "item+",
      attrs: { style: { default: "unordered" }, more: { default: {} } },
      parseDOM: [
        { tag: "ul", attrs: { style: "unordered" } },
        { tag: "ol", attrs: { style: "ordered" } },
      ],
      toDOM: ({ attrs }) => [attrs["style"] === "unordered" ? "ul" : "ol", 0],
    },
    item: {
      content: "paragraph list*",
      selectable: false,
      definingForContent: true,
      attrs: { meta: { default: {} } },
      parseDOM: [{ tag: "li" }],
      toDOM: () => ["li", 0],
    },
    quote: {
      ...part,
      content: "quoted author",
      defining: true,
      parseDOM: [{ tag: "blockquote.article_quote" }, { tag: "blockquote", getContent: quoteFrom }],
      toDOM: () => ["blockquote", { class: "article_quote" }, 0],
    },
    quoted: {
      content: "inline*",
      selectable: false,
      parseDOM: [{ tag: "div.article_quote_text" }],
      toDOM: () => ["div", { class: "article_quote_text", dir: "auto" }, 0],
    },
    author: {
      content: "inline*",
      selectable: false,
      parseDOM: [{ tag: "div.article_quote_author" }],
      toDOM: () => ["div", { class: "article_quote_author", dir: "auto" }, 0],
    },
    picture: {
      ...whole,
      isolating: true,
      content: "caption",
      attrs: { address: {}, looks: { default: [] }, more: { default: {} } },
      parseDOM: [
        {
          tag: "figure",
          getAttrs: (el) => {
            const address = addressOf(el.querySelector("img"));
            return (
              address !== "" && {
                address,
                looks: LOOKS.filter((look) => el.classList.contains(look)),
              }
            );
          },
          contentElement: (el) => (el as Element).querySelector("figcaption") ?? document.createElement("p"),
        },
        { tag: "img", getAttrs: (el) => addressOf(el) !== "" && { address: addressOf(el) } },
      ],
      toDOM: drawnPicture,
    },
    caption: {
      content: "inline*",
      selectable: false,
      parseDOM: [{ tag: "figcaption" }],
      toDOM: () => ["figcaption", { class: "article_image_caption", dir: "auto" }, 0],
    },
    row: {
      ...closed("row", () => undefined),
      // Elsewhere its pictures arrive one by one
      toDOM: (node) => {
        const [name, attributes] = drawnPart("row", node);
        return [name, attributes, ...picturesOf(node.attrs["data"]).map(({ url }) => ["img", { src: url }] as const)];
      },
    },
    film: closed("film", ({ source, embed, typed }) => filmAt(text(source)) ?? typedOnly(source || embed || typed)),
    link: closed("link", ({ link, meta, typed }) => {
      if (!safeUrl(text(link), "frame") || !URL.canParse(text(link))) return typedOnly(link || typed);
      const { title, description, image } = record(meta);
      const about = { title: text(title), description: text(description), image: { url: text(record(image)["url"]) } };
      return { link: text(link), ...(meta !== undefined && { meta: about }) };
    }),
    /** One that only other clients know. Nobody sees here what it says, so it comes from no other page. */
    unknown: closed("unknown", () => undefined),
    divider: {
      ...whole,
      parseDOM: [{ tag: "hr" }],
      toDOM: () => ["hr"],
    },
    break: {
      group: "inline",
      inline: true,
      selectable: false,
      linebreakReplacement: true,
      leafText: () => "\n",
      parseDOM: [{ tag: "br" }],
      toDOM: () => ["br"],
    },
    /** A picture among the words. Only other clients' editors put one there. */
    inset: {
      group: "inline",
      inline: true,
      attrs: { address: {} },
      leafText: () => "\ufffc",
      parseDOM: [
        {
          tag: "img[data-foreign]",
          priority: 60,
          getAttrs: (el) => ({ address: el.getAttribute("data-foreign") ?? "" }),
        },
      ],
      toDOM: ({ attrs }) => {
        const address = text(attrs["address"]);
        return ["img", { alt: "", src: shownPicture(address) || null, "data-foreign": address }];
      },
    },
    text: { group: "inline" },
  },
  marks: {
    anchor: {
      attrs: { href: {} },
      inclusive: false,
      parseDOM: [
        {
          tag: "a[href], a[data-href]",
          getAttrs: (el) => {
            const href = safeUrl(el.getAttribute("href") ?? el.dataset["href"]);
            return href !== "" && { href };
          },
        },
      ],
      toDOM: ({ attrs }) => ["a", { href: text(attrs["href"]) }, 0],
    },
    bold: {
      // Office programs say in a style what is bold, and some wrap all that they copy into a "b" that isn't
      parseDOM: [
        { tag: "b, strong", getAttrs: ({ style }) => style.fontWeight !== "normal" && null },
        { tag: "span", getAttrs: ({ style }) => /^(?:bold|[6-9]00)$/.test(style.fontWeight) && null, consuming: false },
      ],
      toDOM: () => ["b", 0],
    },
    italic: {
      parseDOM: [
        { tag: "i, em" },
        { tag: "span", getAttrs: ({ style }) => style.fontStyle === "italic" && null, consuming: false },
      ],
      toDOM: () => ["i", 0],
    },
    foreign: {
      attrs: { tag: {} },
      excludes: "",
      parseDOM: FOREIGN.map((tag) => ({ tag: `${tag}[data-foreign]`, attrs: { tag } })),
      toDOM: ({ attrs }) => [text(attrs["tag"]), { "data-foreign": "" }, 0],
    },
  },
});

export function drawnPicture({ attrs }: Node): DOMOutputSpec {
  const address = text(attrs["address"]);
  const shown = shownPicture(address);
  const looks = ["article_image", ...texts(attrs["looks"])].join(" ");
  return [
    "figure",
    { class: looks },
    ["img", { alt: "", ...(shown ? { src: shown } : { "data-address": address }) }],
    ["div", 0],
  ];
}

/** The address to load for a picture, if any: whoever loads one tells its server that they are here, and a drawing may hold the page. */
export function shownPicture(address: string): string {
  if (/^data:image\/svg/i.test(address)) return "";
  return /^(?:data|blob):/i.test(address) ? safeUrl(address, "media") : allowedPicture(address);
}

/** The pictures of a row, which is a list or a record of them. */
export function picturesOf(row: unknown): readonly { readonly url: string; readonly caption?: string }[] {
  return Object.values(Array.isArray(row) ? (row as readonly unknown[]) : record(row)).flatMap((item) => {
    const { url, caption } = record(item);
    return text(url) ? { url: text(url), ...(text(caption) && { caption: text(caption) }) } : [];
  });
}

/** Parts in each other, and pieces of one paragraph. With more the page would stand still. */
const MOST = { levels: 40, pieces: 2000 };

export function isHeavy({ content: nodes }: Fragment, level = 0): boolean {
  const isLong = nodes.length > MOST.pieces && nodes[0]?.isInline === true;
  return isLong || level > MOST.levels || nodes.some(({ content }) => isHeavy(content, level + 1));
}

function addressOf(picture: Element | null): string {
  return picture?.getAttribute("src") ?? picture?.getAttribute("data-address") ?? "";
}

/** Cells stand in one line. Those of office programs hold a paragraph each. */
function rowFrom(row: HTMLElement): HTMLElement {
  if (!(row instanceof HTMLTableRowElement)) return row;
  for (const cell of row.cells) {
    const { firstElementChild: words, childElementCount } = cell;
    if (childElementCount === 1 && words?.matches("p")) words.replaceWith(...words.childNodes);
  }
  return row;
}

/** Other pages have paragraphs and more in their quotes. */
function quoteFrom(el: globalThis.Node, { nodes }: Schema): Fragment {
  let words = Fragment.empty;
  Reader.fromSchema(schema)
    .parse(el)
    .descendants((node) => {
      if (!node.isTextblock || node.childCount === 0) return;
      if (words.size > 0) words = words.append(Fragment.from(nodes["break"]?.create()));
      words = words.append(node.content);
    });
  return Fragment.from(
    [nodes["quoted"]?.create(null, words), nodes["author"]?.create()].filter((node) => node !== undefined),
  );
}
