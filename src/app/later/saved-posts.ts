/** Nothing is kept on the device yet. */
import type { SavedPosts } from "../../platform/feeds/neighbours";

export const laterSavedPosts: SavedPosts = { getShareIds: () => [], getShare: () => undefined };
