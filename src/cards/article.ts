/**
 * An article as it is read. All of it comes from strangers: words pass the sanitiser, pictures come only from places that are allowed. Other posts
 * don't need this code, so it comes with the first article.
 */
import type { SafeHtml } from "../base/safe-html";
import { changePictures, donottrustLink } from "../base/markup-words";
import { nestedTags } from "../base/nested-tags";
import type { CardHost } from "./host";
import { articleDecode, pictureOf, picturesIn, withTexts, type ArticleBlock } from "../payloads/article-document";
import { blocksOf, plainWords } from "../payloads/article-text";
import type { RecordOf } from "../payloads/payload";
import { record, text } from "../payloads/reading";
import type { ArticleDocument } from "../payloads/share";
import { html, icon, nothing, type Content, type Template } from "../ui/html";
import { superXSS, type AllowList } from "../ui/sanitise";
import { allowedPicture } from "./allowed-picture";
import { hasPlayer } from "./outside-player";

export interface ArticleHost extends Pick<CardHost, "e" | "words"> {
  /** The in-app address of a link to the own site; others come back unchanged. */
  readonly inApp: (link: string) => string;
  readonly openPicture: (pressed: string, all: readonly string[]) => void;
  /** Draws a film that plays where it stands. */
  readonly film: (link: string) => Content;
}

const INLINE: AllowList = {
  a: ["href", "title", "target"],
  img: ["src"],
  ...Object.fromEntries(
    ["br", "b", "span", "i", "em", "u", "strong", "strike", "mark", "code"].map((tag) => [tag, []]),
  ),
};
/** How the address of a film's page begins, by service. */
export const FILMS: Readonly<Partial<Record<string, string>>> = {
  youtube: "https://youtu.be/",
  vimeo: "https://vimeo.com/",
};
/** No sensible list goes deeper, and browsers give up long before a broken one ends. */
const DEEPEST = 50;
/**
 * Most pictures among the words of one article. They have no size before they have loaded, so the browser would ask for
 * all of them at once.
 */
const MOST_PICTURES = 100;
/**
 * Most blocks, list items and pictures in rows of one article. Nobody writes so many, but a post has room for 40,000,
 * which would hold the page for minutes.
 */
const MOST_PIECES = 2000;

export function articleBody(message: string | ArticleDocument, host: ArticleHost): Template {
  const blocks = blocksOf(message);
  // An article whose blocks can't be read is shown as plain words
  if (!blocks) return html`<div class="article_body" dir="auto"><p>${host.words(text(message))}</p></div>`;
  const fitting = roomFor(MOST_PIECES);
  const parts = fitting(blocks).map(readable);
  const all = picturesIn({ blocks: parts }).flatMap((address) => allowedPicture(address) || []);
  const open = (address: string) => () => host.openPicture(address, all);
  const around = { host, open, fitting, inline: inlineReader() };
  return html`<div class="article_body" dir="auto">
    ${parts.map(({ type, data }) => blockOf(type, record(data), data, around))}
  </div>`;
}

/** Answers a function that shortens lists: all of them together get at most so many pieces. */
function roomFor(most: number): Around["fitting"] {
  let left = most;
  return (pieces) => {
    const taken = pieces.slice(0, left);
    left -= taken.length;
    return taken;
  };
}

/** A block with its texts decoded. One that can't be read comes back empty, so that the others are still shown. */
function readable(block: unknown): ArticleBlock {
  try {
    const [part] = withTexts({ blocks: [block as ArticleBlock] }, articleDecode).blocks ?? [];
    if (part && (part.type !== "list" || !isDeeper(record(part.data)["items"], DEEPEST))) return part;
  } catch {
    // Its lists lie deeper in each other than a browser can follow
  }
  return { type: "", data: {} };
}

function isDeeper(items: unknown, than: number): boolean {
  if (!Array.isArray(items)) return false;
  return than === 0 || items.some((item) => isDeeper(record(item)["items"], than - 1));
}

interface Around {
  readonly host: ArticleHost;
  readonly open: (address: string) => () => void;
  readonly fitting: (pieces: readonly unknown[]) => readonly unknown[];
  readonly inline: (value: unknown) => SafeHtml;
}

function blockOf(type: string, data: RecordOf, list: unknown, around: Around): Content {
  const { e } = around.host;
  const { inline } = around;
  switch (type) {
    case "paragraph":
      return html`<p>${inline(data["text"])}</p>`;
    case "header":
      return heading(data, around);
    case "delimiter":
      return html`<div class="article_delimiter">${[1, 2, 3].map(() => icon("asterisk-simple"))}</div>`;
    case "list":
      return html`<div class="article_list">${listOf(data["items"], data["style"] === "unordered", around)}</div>`;
    case "image":
      return pictureBlock(data, around);
    case "carousel":
      return row(Array.isArray(list) ? around.fitting(list) : [], around);
    case "quote":
      return html`<blockquote class="article_quote">
        <div class="article_quote_text">${inline(data["text"])}</div>
        <div class="article_quote_author">${inline(data["caption"])}</div>
      </blockquote>`;
    case "code":
      return html`<pre><code>${text(data["code"])}</code></pre>`;
    case "warning":
      return html`<div class="article_warning">
        <div class="article_warning_icon">${icon("warning")}</div>
        <div class="article_warning_content">
          <div class="article_warning_title">${inline(data["title"])}</div>
          <div class="article_warning_message">${inline(data["message"])}</div>
        </div>
      </div>`;
    case "embed":
      return film(data, around);
    case "linkTool":
      return link(data, around.host);
    default:
      return html`<p class="note">${e("articlePartUnknown")}</p>`;
  }
}

/**
 * Answers a function that makes the words of one article safe. Links in them lead out of the application, and say so
 * first.
 */
function inlineReader(): Around["inline"] {
  let pictures = 0;
  const addressOf = (written: string) => (pictures++ < MOST_PICTURES ? allowedPicture(written) : "");
  return (value) =>
    donottrustLink(changePictures(superXSS(nestedTags(text(value), Object.keys(INLINE)), INLINE), addressOf));
}

function heading({ text: words, level }: RecordOf, { inline }: Around): Template {
  const depth = Number(text(level));
  if (depth === 3) return html`<h3>${inline(words)}</h3>`;
  return depth > 3 ? html`<h4>${inline(words)}</h4>` : html`<h2>${inline(words)}</h2>`;
}

function listOf(items: unknown, isBulleted: boolean, around: Around): Content {
  if (!Array.isArray(items) || items.length === 0) return nothing;
  const rows = around.fitting(items).map((item) => {
    const { content, items: below } = record(item);
    const words = typeof item === "string" ? item : text(content);
    return words ? html`<li>${around.inline(words)}${listOf(below, isBulleted, around)}</li>` : nothing;
  });
  return isBulleted
    ? html`<ul>
        ${rows}
      </ul>`
    : html`<ol>
        ${rows}
      </ol>`;
}

function pictureBlock(data: RecordOf, { open, inline }: Around): Content {
  const address = allowedPicture(pictureOf(data));
  if (!address) return nothing;
  const caption = plainWords(text(data["caption"]));
  const looks = ["withBackground", "withBorder", "stretched"].filter((look) => data[look] === true);
  return html`<figure class="article_image ${looks.join(" ")}">
    <button class="article_picture" aria-label="${caption || nothing}" @click=${open(address)}>
      <img src="${address}" alt="${caption}" loading="lazy" decoding="async" />
    </button>
    ${caption ? html`<figcaption class="article_image_caption">${inline(data["caption"])}</figcaption>` : nothing}
  </figure>`;
}

function row(items: readonly unknown[], { open }: Around): Content {
  const pictures = items.flatMap((item) => allowedPicture(text(record(item)["url"])) || []);
  return html`<div class="picture-row article_carousel">
    <div class="carousel">
      ${pictures.map(
        (address) =>
          html`<button class="picture carousel_item article_picture" @click=${open(address)}>
            <img src="${address}" alt="" loading="lazy" decoding="async" />
          </button>`,
      )}
    </div>
  </div>`;
}

function film({ service, source, embed, caption }: RecordOf, { host, inline }: Around): Content {
  const page = FILMS[text(service)];
  // Other editors may name nothing but the player's address, which ends with the film's id
  const line =
    text(embed)
      .split(/[\n\r\u2028\u2029]/)
      .at(-1) ?? "";
  const id = /(?:^|[^\w-])([\w-]+)\/?(?:[?#]|$)/.exec(line)?.[1] ?? "";
  const address = page && [text(source), page + id].find(hasPlayer);
  if (!address)
    return html`<div class="unsupportedplayer note">Only Youtube and Vimeo Embeds are supported right now.</div>`;
  return html`<figure class="article_image">
    ${host.film(address)}${text(caption) ? html`<figcaption class="article_image_caption">${inline(caption)}</figcaption>` : nothing}
  </figure>`;
}

function link({ link: address, meta }: RecordOf, { inApp, e }: ArticleHost): Content {
  const href = text(address);
  const own = inApp(href);
  if (own !== href)
    return html`<div class="article_own">
      <a class="article_link" href="${own}">${text(record(meta)["title"]) || href}</a>
      <div data-own-link="${own}"></div>
    </div>`;
  if (!/^https?:\/\//i.test(href) || !URL.canParse(href)) return html`<p class="note">${e("articlePartUnknown")}</p>`;
  return html`<a href="${href}" donottrust="true">${linkCard(href, meta)}</a>`;
}

/** `meta`: what the linked page says of itself. Its writer sees the same. */
export function linkCard(href: string, meta: unknown): Template {
  const { title, description, image } = record(meta);
  const words = text(description);
  const picture = allowedPicture(text(record(image)["url"]));
  return html`<div class="article_link_custom">
    ${picture ? html`<div class="article_link_custom_image"><img src="${picture}" alt="" loading="lazy" /></div>` : nothing}
    <div class="article_link_custom_content">
      <div class="article_link_custom_title">${text(title) || new URL(href).hostname}</div>
      ${words && words !== href ? html`<div class="article_link_custom_description clamp">${words}</div>` : nothing}
      <div class="article_link_custom_href clamp" style="--lines: 1">${href}</div>
    </div>
  </div>`;
}
