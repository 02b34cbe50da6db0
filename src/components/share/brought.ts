/** What a link, another site or another screen brings for a new post. */
import { quickMark } from "../../base/fingerprints";
import { BROUGHT } from "../../platform/posts/brought-drafts";
import type { PostContent } from "./content";
import type { ComposerOptions } from "./options";

/**
 * The name of the draft for what is brought: the same link, opened again, finds what was written with it. Nothing if
 * nothing is brought.
 */
export function markOf(options: Partial<ComposerOptions>): string | undefined {
  const { description, dontsave, images, share, url, videoLink } = options;
  const brought = [videoLink, url, description, ...(images ?? [])];
  return !share && (dontsave || brought.some(Boolean)) ? BROUGHT + quickMark(JSON.stringify(brought)) : undefined;
}

export function takeBrought(content: PostContent, options: Partial<ComposerOptions>): void {
  const { videoLink, name, url, description, tags = [], images } = options;
  const { post } = content;
  if (videoLink) {
    post.caption.set("");
    content.takeVideo(videoLink, name);
  }
  if (url) post.url.set(url);
  if (description) post.message.set(content.stored(description));
  for (const tag of tags) post.tags.set([...post.tags.v, tag]);
  if (images) post.images.set([...images]);
}
