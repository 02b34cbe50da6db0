/** Whether the home screen keeps a place for its strip of top videos. That has to be known before the posts below it stand, or they would move. */

export const TOP_VIDEOS = "topvideos";
/** A strip of fewer videos isn't worth its room. */
export const LEAST_VIDEOS = 3;
/** Blocks in which their stars count. */
export const VIDEOS_PERIOD = 1440;

/** True, unless the network had too few videos the last time. */
export function hasTopVideos(storage: Pick<Storage, "getItem">): boolean {
  return storage.getItem(TOP_VIDEOS) !== "0";
}

export function noteTopVideos(storage: Pick<Storage, "setItem">, videos: readonly unknown[]): void {
  storage.setItem(TOP_VIDEOS, videos.length < LEAST_VIDEOS ? "0" : "1");
}
