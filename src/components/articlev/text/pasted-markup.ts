/** The markup of office programs and other pages, brought into a form that the schema can read. */
import { DOMParser as Reader, type ParseOptions, type Slice } from "prosemirror-model";
import { schemeOf } from "../../../base/safe-url";
import { FILMS } from "../../../cards/article";
import { PLAYERS } from "../../../cards/outside-player";
import { schema } from "./schema";

/** In the page itself, pictures would load as soon as they are moved. */
const inert = document.implementation.createHTMLDocument();

/** Pixels. */
const LINE = 24;

class PastedMarkup extends Reader {
  override parseSlice(dom: globalThis.Node, options?: ParseOptions): Slice {
    // What was copied in an article has its form already
    if (dom instanceof Element && !dom.querySelector("[data-pm-slice]")) tidy(dom);
    return super.parseSlice(dom, options);
  }
}

export const pastedMarkup = new PastedMarkup(schema, Reader.fromSchema(schema).rules);

/** What nobody reads in the other program's text, or only those who work on it: comments, deleted and hidden words. */
const UNREAD = [
  ".MsoCommentReference",
  ".msocomanchor",
  "[style*='mso-element:comment']",
  "del[cite]",
  "del[datetime]",
  "[hidden]",
  "[style*='mso-hide:all']",
  "[style*='display:none']",
  "[style*='display: none']",
].join();

function tidy(all: Element): void {
  for (const unread of all.querySelectorAll(UNREAD)) unread.remove();
  for (const cell of all.querySelectorAll("td, th")) cell.append(" ");
  // Nobody sees a line break where a line ends anyway. Office programs put one into each empty line, and between their paragraphs
  for (const end of all.querySelectorAll(":is(p, li, h1, h2, h3, h4, h5, h6) > br"))
    if (!end.nextElementSibling && !end.nextSibling?.textContent?.trim()) end.remove();
  for (const end of all.querySelectorAll(":is(p, ul, ol, h1, h2, h3, h4, h5, h6, blockquote, table, pre) + br"))
    end.remove();
  for (const { lastChild } of all.querySelectorAll("pre, pre > code"))
    if (lastChild instanceof Text) lastChild.data = lastChild.data.replace(/\n$/, "");
  // Here they would lead to our own pages: notes at a text's foot, for one
  for (const link of all.querySelectorAll("a[href]"))
    if (schemeOf(link.getAttribute("href") ?? "") === "") link.removeAttribute("href");
  for (const line of all.querySelectorAll<HTMLElement>("p[style*='mso-list:']")) toItem(line);
  for (const picture of all.querySelectorAll("img")) {
    const words = picture.getAttribute("alt") ?? "";
    // Many pages draw their emojis. What is no higher than a line, such as icons, is no picture for readers either
    if (/[\p{Extended_Pictographic}\p{Regional_Indicator}\u20e3]/u.test(words) && !/\p{L}/u.test(words))
      picture.replaceWith(words);
    else if (["width", "height"].some((side) => Number.parseFloat(picture.getAttribute(side) ?? "") <= LINE))
      picture.remove();
  }
  for (const line of all.querySelectorAll(".article_delimiter")) line.replaceWith(inert.createElement("hr"));
  for (const card of all.querySelectorAll("a > .article_link_custom")) {
    const text = (name: string) => card.querySelector(`.article_link_custom_${name}`)?.textContent?.trim();
    const image = { url: card.querySelector("img")?.getAttribute("src") };
    const meta = { title: text("title"), description: text("description"), image };
    const link = card.parentElement as HTMLAnchorElement;
    link.replaceWith(partOf("link", { link: link.getAttribute("href"), meta }));
  }
  for (const frame of all.querySelectorAll("iframe")) {
    const embed = frame.getAttribute("src") ?? "";
    for (const [service, page] of Object.entries(FILMS)) {
      const player = PLAYERS[service] ?? "";
      const id = embed.startsWith(player) && /^[\w-]+/.exec(embed.slice(player.length))?.[0];
      if (id) frame.replaceWith(partOf("film", { source: page + id }));
    }
  }
}

/** As the schema writes it, and reads it with all caution. */
function partOf(name: "link" | "film", data: object): Element {
  const part = inert.createElement("div");
  part.dataset["part"] = name;
  part.dataset["holds"] = JSON.stringify(data);
  return part;
}

/** Word writes an item of a list as a paragraph that begins with its sign, and tells in a style how deep it lies. */
function toItem(line: HTMLElement): void {
  const depth = Number(/mso-list:[^;]*level(\d)/.exec(line.getAttribute("style") ?? "")?.[1] ?? 0);
  if (depth === 0) return;
  const sign = line.querySelector("[style*='mso-list:Ignore' i]");
  const kind = /^\(?[\p{L}\d]+[.)]/u.test(sign?.textContent?.trim() ?? "") ? "ol" : "ul";
  sign?.remove();
  const item = inert.createElement("li");
  item.append(...line.childNodes);
  const above = line.previousElementSibling;
  let list = above?.matches("[data-word]") ? above : inert.createElement(kind);
  if (list !== above) {
    list.setAttribute("data-word", "");
    line.before(list);
  }
  for (let level = 1; level < depth; level += 1) {
    const last = list.lastElementChild ?? list;
    const below = last.lastElementChild?.matches("ul, ol") ? last.lastElementChild : inert.createElement(kind);
    last.append(below);
    list = below;
  }
  list.append(item);
  line.remove();
}
