/**
 * Opens the conversation under a post of a feed, if the feed shows all conversations or the reader wants to take part.
 */
import type { PostHost } from "../../cards/post-host";
import type { Opened } from "../../frame/load-record";
import type { Screen } from "../../frame/screen";
import { COMMENTS } from "../../platform/posts/comment-drafts";
import { KeptDrafts } from "../../platform/posts/kept-drafts";
import type { FeedOptions } from "./options";

type Opening = Promise<Opened<"comments"> | undefined>;

const known = new WeakMap<Element, Opening>();

/** Opens the conversation in `place`, once; it ends with the card. `init`: its field takes the focus. */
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
      // Its code couldn't be loaded: the next drawing tries again
      known.delete(place);
      return undefined;
    });
  known.set(place, opening);
  return opening;
}

/**
 * Scrolls along when a conversation opens above the visible part, so that what is read doesn't move. Most browsers do
 * that by themselves.
 */
function holdBelow(place: HTMLElement): void {
  const card = place.closest("article");
  if (!card || CSS.supports("overflow-anchor", "auto")) return;
  // Counts the last comment, too: it stands there until the conversation does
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
