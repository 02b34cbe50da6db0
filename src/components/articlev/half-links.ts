/**
 * Addresses that somebody is still typing into the field of a link or a film. Drafts hold them as plain paragraphs that
 * name their field: code that doesn't know of that shows words, and never sends half an address as a link.
 */
import { escapeHtml } from "../../base/safe-html";
import type { ArticleBlock } from "../../payloads/article-document";
import { record, text } from "../../payloads/reading";

/** The part in whose field somebody types, as the editor calls it, and what stands there. */
interface Field {
  readonly tool: string;
  readonly typed: string;
}

export function fieldOf({ type, data }: ArticleBlock): Field | undefined {
  const { tool, typed } = record(record(data)["field"]);
  return type === "paragraph" && text(tool) && text(typed) ? { tool: text(tool), typed: text(typed) } : undefined;
}

/** From the editor into the draft. */
export function toStored(block: ArticleBlock): ArticleBlock {
  const typed = text(record(block.data)["typed"]);
  if (!typed) return block;
  const field: Field = { tool: block.type, typed };
  return { ...block, type: "paragraph", data: { text: escapeHtml(typed), field } };
}

/** From the draft into the editor. */
export function toEditable(block: ArticleBlock): ArticleBlock {
  const field = fieldOf(block);
  return field ? { ...block, type: field.tool, data: { typed: field.typed } } : block;
}
