/** How much a post promises somebody; recommendations are sorted by it. */
import type { pShare } from "../../payloads/shown-post";

/** What others think of it, how close its author is, and whether the person has watched its video already (0 to 100). */
export function promiseOf(post: pShare, closeness: number, watched: number): number {
  const points = post.score + 10 * post.comments + 50 * post.reposted + 10 * closeness;
  if (!post.itisvideo()) return points;
  return watched > 94 ? points / 100 : watched > 5 ? points * 10 : points;
}
