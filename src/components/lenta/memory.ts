/** Feeds that somebody has left: where they were in it, for when they come back or load the page again. */
import { keepNewest } from "../../base/newest";
import type { Shapes } from "../../cards/post-pictures";
import { openDeviceStorage } from "../../page/device-storage";
import type { KeptList } from "../../ui/long-list";
import type { FeedEntry } from "./entries";
import type { Delivered, PagingState } from "./paging";

export interface KeptFeed {
  readonly list: KeptList<FeedEntry>;
  readonly paging: PagingState;
  readonly sign: Delivered["sign"];
  /** Missing in what an earlier release has stored. */
  readonly shapes?: Shapes;
  /** How far down the page the reader was. */
  readonly scrolled: number;
  /** Newer posts of its author are behind the bar. */
  readonly isFromPost?: boolean;
  /** The feed comes from the tab's storage: the page was loaded again since. */
  readonly isStored?: boolean;
}

const STORED = "feed";
const MOST = 12;
/** Pixels. Somebody who reloads the page so near its top wants to see what is new, not the stored feed. */
const AT_TOP = 100;

const feeds = new Map<string, KeptFeed>();
const session = openDeviceStorage(() => sessionStorage);

export function keepFeed(place: string, feed: KeptFeed): void {
  feeds.delete(place);
  feeds.set(place, feed);
  keepNewest(feeds, MOST);
}

/** Stores the open feed when the page closes or is loaded again. The others are forgotten. */
export function storeFeed(place: string, feed: KeptFeed): void {
  // Blocks have functions, which can't be stored. The feed inserts them again with its next page
  const list = JSON.stringify({ place, feed }, (_, value: unknown) =>
    Array.isArray(value) ? value.filter((entry: Partial<FeedEntry> | null) => entry?.kind !== "block") : value,
  );
  session.setItem(STORED, list);
}

/** The reader has reloaded the page; on the way back from another site it is loaded, too. */
export function isReloaded(): boolean {
  const [visit] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
  return visit?.type === "reload";
}

export function recallFeed(place: string): KeptFeed | undefined {
  const known = feeds.get(place);
  if (known) return known;
  try {
    const stored = JSON.parse(session.getItem(STORED) ?? "null") as { place: string; feed: KeptFeed } | null;
    session.removeItem(STORED);
    return stored?.place === place && stored.feed.scrolled > AT_TOP ? { ...stored.feed, isStored: true } : undefined;
  } catch {
    return undefined;
  }
}
