/** Opens the conversation under a post of a feed: where the opener wants all of it, and where the reader wants to take part. */
import type { PostHost } from "../../cards/post-host";
import type { Opened } from "../../frame/load-record";
import type { Screen } from "../../frame/screen";
import { COMMENTS } from "../../platform/posts/comment-drafts";
import { KeptDrafts } from "../../platform/posts/kept-drafts";
import type { FeedOptions } from "./options";

type Opening = Promise<Opened<"comments"> | undefined>;

const known = new WeakMap<Element, Opening>();

/** Once for each place; it ends with the card. `init`: its field takes the focus. */
export function openThread(
  place: HTMLElement,
  screen: Screen<"lenta">,
  options: FeedOptions,
  posts: PostHost,
  init = false,
): Opening {
  const post = screen.zsdk.share.get(place.dataset["thread"] ?? "");
  if (!post) return Promise.resolve(undefined);
  const { comments, openapi = false, renderClbk } = options;
  const isWhole = comments === "all";
  const essenseData = {
    txid: post.txid,
    receiver: post.address,
    close: true,
    preview: true,
    listpreview: !isWhole,
    fromtop: isWhole,
    init,
    cantsend: posts.hidden(post) !== false,
    openapi,
    ...(renderClbk && { renderClbk }),
  };
  const opening =
    known.get(place) ??
    screen.embed("comments", place, essenseData).catch(() => {
      // Its code hasn't come; the next drawing tries again
      known.delete(place);
      return undefined;
    });
  known.set(place, opening);
  return opening;
}

/** The posts below which the reader has begun a comment, an answer or a change. */
export function begunPosts({ settings, user }: Screen<"lenta">): readonly string[] {
  const { names } = new KeptDrafts(settings, user.address.value, COMMENTS);
  return names.flatMap((name) => name.split(" ", 1));
}
