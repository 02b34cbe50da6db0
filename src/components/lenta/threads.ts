/** Opens the conversation under a post of a feed. Loaded by feeds whose opener wants them: embedded ones, and collections. */
import type { PostHost } from "../../cards/post-host";
import type { Screen } from "../../frame/screen";
import type { FeedOptions } from "./options";

const taken = new WeakSet<Element>();

/** Once for each place; it ends with the card. */
export function openThread(place: HTMLElement, screen: Screen<"lenta">, options: FeedOptions, posts: PostHost): void {
  const post = screen.zsdk.share.get(place.dataset["thread"] ?? "");
  if (!post || taken.has(place)) return;
  taken.add(place);
  const { comments, openapi = false, renderClbk } = options;
  const isWhole = comments === "all";
  const essenseData = {
    txid: post.txid,
    receiver: post.address,
    close: true,
    preview: true,
    listpreview: !isWhole,
    fromtop: isWhole,
    cantsend: posts.hidden(post) !== false,
    openapi,
    ...(renderClbk && { renderClbk }),
  };
  // Its code hasn't come; the next drawing tries again
  screen.embed("comments", place, essenseData).catch(() => taken.delete(place));
}
