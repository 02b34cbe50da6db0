/** What draws articles comes with the first of them: it has the sanitiser with it, which nothing else in a feed needs. */
import type * as article from "./article";

export type ArticleCode = typeof article;

let code: ArticleCode | undefined;

/** The code for articles; nothing until it has come. */
export function articleCode(): ArticleCode | undefined {
  return code;
}

export async function loadArticleCode(): Promise<ArticleCode> {
  return (code ??= await import("./article"));
}
