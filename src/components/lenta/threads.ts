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
  if (!known.has(place)) holdBelow(place);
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

/** One that opens above the window moves nothing that is read. Most browsers see to that themselves. */
function holdBelow(place: HTMLElement): void {
  const card = place.closest("article");
  if (!card || CSS.supports("overflow-anchor", "auto")) return;
  // What has come with the post stands there until the conversation does
  const height = () => place.offsetHeight + ((place.nextElementSibling as HTMLElement | null)?.offsetHeight ?? 0);
  let before = height();
  new ResizeObserver(() => {
    const grown = height() - before;
    before += grown;
    if (card.getBoundingClientRect().bottom - grown <= 0) scrollBy({ top: grown, behavior: "instant" });
  }).observe(place);
}

/** The posts below which the reader has begun a comment, an answer or a change. */
export function begunPosts({ settings, user }: Screen<"lenta">): readonly string[] {
  const { names } = new KeptDrafts(settings, user.address.value, COMMENTS);
  return names.flatMap((name) => name.split(" ", 1));
}
