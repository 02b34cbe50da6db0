/** All that an account has written on this device and not sent, but for articles. It waits for the account, unless its writer gives it up. */
import type { ModuleSettings } from "../../frame/module-settings";
import { COLLECTIONS } from "./collection-draft";
import { COMMENTS } from "./comment-drafts";
import { FILMS } from "./film-words";
import { LETTERS } from "./letter-drafts";
import { POSTS, PostDrafts } from "./post-drafts";

const draftsOf = (settings: ModuleSettings, author: string) =>
  [POSTS, COMMENTS, COLLECTIONS, FILMS, LETTERS].map((kind) => new PostDrafts(settings, author, kind));

export function hasUnsent(settings: ModuleSettings, author: string): boolean {
  return draftsOf(settings, author).some(({ hasWords }) => hasWords);
}

export async function forgetUnsent(settings: ModuleSettings, author: string): Promise<void> {
  const pictures = draftsOf(settings, author).map((drafts) => drafts.forgetPictures());
  settings.clear(author);
  await Promise.allSettled(pictures);
}
