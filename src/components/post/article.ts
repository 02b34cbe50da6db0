/** An article as plain words: headings, paragraphs and lists. */
import { decodeEntities } from "../../base/html-preview";
import { withoutTags } from "../../base/text";
import type { CardHost } from "../../cards/host";
import { blocksOf, decoded } from "../../payloads/article-text";
import { record, text } from "../../payloads/reading";
import type { ArticleDocument } from "../../payloads/share";
import { html, nothing, type Content, type Template } from "../../ui/html";

export function articleWords(message: string | ArticleDocument, host: CardHost): Template {
  const blocks = blocksOf(message);
  // One that broke on its way still has words
  const shown = blocks
    ? blocks.map((block) => blockOf(record(block), host))
    : html`<p>${host.words(text(message))}</p>`;
  return html`<div class="article_body" dir="auto">${shown}</div>`;
}

function blockOf(block: Readonly<Record<string, unknown>>, { words }: CardHost): Content {
  const { text: said, caption, items, level } = record(block["data"]);
  const plain = (value: unknown) =>
    decodeEntities(withoutTags(decoded(text(value)).replace(/<br\s*\/?>/gi, "\n"))).trim();
  if (Array.isArray(items)) {
    const rows = (items as readonly unknown[]).map((item) => plain(record(item)["content"] ?? item)).filter(Boolean);
    return html`<div class="article_list">
      <ul>
        ${rows.map((row) => html`<li>${words(row)}</li>`)}
      </ul>
    </div>`;
  }
  const [main, below] = [plain(said), plain(caption)];
  if (block["type"] === "header" && main)
    return Number(level) > 2 ? html`<h3 dir="auto">${main}</h3>` : html`<h2 dir="auto">${main}</h2>`;
  return html`${main ? html`<p dir="auto">${words(main)}</p>` : nothing}${
    below ? html`<p class="note" dir="auto">${words(below)}</p>` : nothing
  }`;
}
