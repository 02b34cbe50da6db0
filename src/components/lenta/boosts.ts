/**
 * Boosted posts: somebody pays to have them shown, each in one of a few places of the feed. They come after the first
 * posts.
 */
import type { Screen } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import type { LongList } from "../../ui/long-list";
import { entryOf, type FeedEntry } from "./entries";
import { typeOf, type FeedMode, type FeedOptions } from "./options";

/** For so many blocks a list of boosted posts is used again. */
const KEPT = 3;
/** Where boosted posts may stand: behind the post with that index. */
const SLOTS = [4, 13, 27] as const;

export class Boosts {
  readonly #screen: Screen<"lenta">;
  readonly #options: FeedOptions;
  /** Whether boosted posts may stand between two posts of one author. */
  readonly #isLoose: boolean;
  /** Videos stand side by side. */
  readonly #isGrid: boolean;
  #posts: readonly pShare[] = [];
  #loadedAt = 0;

  constructor(screen: Screen<"lenta">, options: FeedOptions, mode: FeedMode, isGrid: boolean) {
    this.#screen = screen;
    this.#options = options;
    this.#isGrid = isGrid;
    this.#isLoose = options.author !== undefined || ["best", "recommended", "sub"].includes(String(mode));
  }

  /** `height`: the chain's height at which the feed began. */
  async load(height: number): Promise<void> {
    const { lang, tags } = this.#options;
    const { app, sdk, platform } = this.#screen;
    const { currentBlock } = platform;
    const isFresh = currentBlock === 0 || this.#loadedAt === 0 || this.#loadedAt + KEPT > currentBlock;
    const type = typeOf(this.#options);
    const query = {
      lang,
      height,
      tagsfilter: tags ?? sdk.categories.gettags(),
      tagsexcluded: sdk.categories.gettagsexcluded(),
      type: type === "audio" ? undefined : type,
    };
    const posts = await sdk.node.shares.getboostfeed(query, 3, isFresh);
    this.#posts = posts.filter(
      ({ txid, address }) => !platform.api.bond(address).blocked && !app.meta.hiddenPosts?.includes(txid),
    );
    this.#loadedAt = platform.currentBlock;
  }

  /** Puts the boosted posts into the list. Those that find no place yet are tried again with the feed's next page. */
  insert(list: LongList<FeedEntry>): void {
    const earlier = list.entries.filter((entry) => entry.kind === "post" && entry.mark === "boosted").length;
    for (const post of this.#posts) {
      if (list.has(post.txid)) continue;
      const after = boostPlace(list.entries, earlier, this.#isLoose);
      if (after === undefined) return;
      // In a grid that place is in sight from the start, and one more card there would leave a gap. The end is still to come
      if (this.#isGrid) {
        list.append([entryOf(post, "boosted")]);
        continue;
      }
      // Otherwise the posts that somebody is reading would move
      if (isOnScreen(list.elementOf(after))) return;
      list.insert(entryOf(post, "boosted"), after);
    }
  }
}

function isOnScreen(element: Element | undefined): boolean {
  if (!element) return false;
  const { bottom } = element.getBoundingClientRect();
  return bottom > 0 && bottom < innerHeight;
}

/**
 * The id of the entry behind which the next boosted post goes; nothing while the feed is too short or has enough of
 * them. Boosted posts that came `earlier` than with this page count as posts. None stands between two posts of one
 * author, unless the feed is `loose`.
 */
export function boostPlace(entries: readonly FeedEntry[], earlier: number, loose: boolean): string | undefined {
  const posts = entries.filter((entry) => entry.kind === "post");
  const slot = SLOTS[posts.filter(({ mark }) => mark === "boosted").length];
  const anchor = slot === undefined ? undefined : posts.filter(({ mark }) => mark !== "boosted")[slot - earlier];
  if (!anchor) return undefined;
  let index = entries.indexOf(anchor);
  if (!loose) while (authorOf(entries[index + 1]) === anchor.author) index += 1;
  return entries[index]?.id;
}

function authorOf(entry: FeedEntry | undefined): string | undefined {
  return entry && "author" in entry ? entry.author : undefined;
}
