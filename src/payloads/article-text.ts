/** An article's text travels as a list of blocks whose texts are percent-encoded. */
import { withoutTags } from "../base/text";
import { parsed, record, text } from "./reading";
import type { ArticleDocument } from "./share";

/** What the editor writes in place of signs that markup needs, and for blanks at a line's end. */
const SIGNS: Readonly<Record<string, string>> = { nbsp: " ", amp: "&", lt: "<", gt: ">", quot: '"' };

/** The blocks of an article, which nodes give as JSON text. Nothing for other posts. */
export function blocksOf(message: unknown): readonly unknown[] | undefined {
  const isText = typeof message === "string";
  const { blocks } = record(isText && !message.startsWith("{") ? undefined : parsed(message));
  return Array.isArray(blocks) ? (blocks as readonly unknown[]) : undefined;
}

/** The words of a post; those of an article with a line for each block. */
export function wordsOf(message: string | ArticleDocument): string {
  const blocks = blocksOf(message);
  if (!blocks) return typeof message === "string" ? message : "";
  return blocks
    .flatMap((block) => {
      const { text: words, caption, items } = record(record(block)["data"]);
      const listed = Array.isArray(items) ? (items as readonly unknown[]) : [];
      return [words, caption, ...listed.map((item) => record(item)["content"] ?? item)];
    })
    .map((words) => plainWords(decoded(text(words))))
    .filter(Boolean)
    .join("\n");
}

/**
 * What somebody has written in a field of the editor, without its markup. Signs are read in one pass: who has written
 * "&amp;lt;" means the words "&lt;".
 */
export function plainWords(written: string): string {
  const words = withoutTags(written.replace(/<br ?\/?>\s*/gi, " "));
  return words.replace(/&(nbsp|amp|lt|gt|quot);/g, (_, name: string) => SIGNS[name] ?? "").trim();
}

export function decoded(words: string): string {
  try {
    return decodeURIComponent(words);
  } catch {
    return words;
  }
}
