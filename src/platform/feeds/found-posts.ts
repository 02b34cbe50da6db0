/** Searches as feeds read them: some posts at a time, until all that were found have been shown. */
import type { Application } from "../../frame/application";
import type { FeedPage } from "./shares";

type App = Pick<Application, "sdk" | "zsdk">;

const PAGE = 10;

interface Among {
  /** Searches only the posts of this author. */
  readonly author?: string;
  readonly kind?: "posts" | "videos";
}

/** For a feed's `loader`. */
export function foundPosts(
  { sdk, zsdk }: App,
  words: string,
  { author = "", kind = "posts" }: Among,
): () => Promise<FeedPage> {
  let start = 0;
  let total = Infinity;
  /**
   * The chain's height, once it is known. All later pages are asked for at that height, so that new posts move nothing.
   */
  let block: number | undefined;
  return async () => {
    const count = Math.min(PAGE, total - start);
    if (count <= 0) return { posts: [], count: PAGE };
    const found = await sdk.search.get(words, kind, { start, count, author, ...(block && { block }) });
    block = found.block ?? undefined;
    start += found.data.length;
    total = found.count ?? total;
    const ids = zsdk.share.insertFromResponseSmall(found.data.filter(Boolean)).map(({ key }) => key);
    return { posts: zsdk.share.gets(ids), count: PAGE };
  };
}
