/** Searches as feeds read them: some posts at a time, until all that were found have been shown. */
import type { Application } from "../../frame/application";
import type { FeedPage } from "./shares";

type App = Pick<Application, "sdk" | "zsdk">;

const PAGE = 10;

/** For a feed's `loader`. With `author`, only among their posts. */
export function foundPosts({ sdk, zsdk }: App, words: string, author = ""): () => Promise<FeedPage> {
  let start = 0;
  let total = Infinity;
  /** As soon as the chain's height is known all pages are from there, so that new posts move nothing. */
  let block: number | undefined;
  return async () => {
    const count = Math.min(PAGE, total - start);
    if (count <= 0) return { posts: [], count: PAGE };
    const found = await sdk.search.get(words, "posts", { start, count, author, ...(block && { block }) });
    block = found.block ?? undefined;
    start += found.data.length;
    total = found.count ?? total;
    const ids = zsdk.share.insertFromResponseSmall(found.data.filter(Boolean)).map(({ key }) => key);
    return { posts: zsdk.share.gets(ids), count: PAGE };
  };
}
