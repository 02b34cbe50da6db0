/** The post that an author wants to stand first on their page. */
import type { Application } from "../../frame/application";
import { entryOf, type FeedEntry } from "./entries";

export async function pinnedPost(
  { accSet, share }: Application["zsdk"],
  author: string,
): Promise<FeedEntry | undefined> {
  try {
    await accSet.load(author);
    const pin = accSet.get(author)?.pin;
    if (!pin) return undefined;
    await share.load(pin);
    const post = share.get(pin);
    return post && !post.deleted ? entryOf(post) : undefined;
  } catch {
    return undefined;
  }
}
