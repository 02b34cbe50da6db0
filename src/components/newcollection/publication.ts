/** How a post looks in the list of a collection that is being edited. */
import { nameOf } from "../../cards/person";
import { videoPicture } from "../../cards/post-link";
import { parseUrl } from "../../base/video-link";
import type { Application } from "../../frame/application";
import type { LabelKey } from "../../localization/texts";
import { wordsOf } from "../../payloads/article-text";
import type { pShare } from "../../payloads/shown-post";
import type { IconName } from "../../ui/icon-names";

export interface Publication {
  readonly sign: IconName;
  readonly kind: LabelKey;
  readonly isPaid: boolean;
  readonly isRepost: boolean;
  /** Its caption, or how it begins; may be empty. */
  readonly words: string;
  readonly cover: string;
  readonly images: number;
  readonly author: string;
  readonly time: string;
}

const LONGEST = 200;

export function publicationOf(post: pShare, app: Pick<Application, "zsdk" | "reltime">): Publication {
  const { zsdk } = app;
  const [sign, kind] = kindOf(post);
  const isPaid = post.visibility() === "paid";
  const isVideo = Boolean(parseUrl(post.url).type);
  const cover = post.images[0] ?? (isVideo ? videoPicture(post.url, zsdk.share.videos.get(post.url)) : "");
  const words = post.caption || (post.itisarticle() ? "" : wordsOf(post.message));
  return {
    kind,
    isPaid,
    isRepost: post.repost !== "",
    // Whoever collects posts may not have paid for this one: then nothing of it is shown
    sign: isPaid ? "lock-simple" : sign,
    words: isPaid ? "" : words.replace(/\s+/g, " ").trim().slice(0, LONGEST),
    cover: isPaid ? "" : cover,
    images: isPaid ? 0 : post.images.length,
    author: nameOf(zsdk.userInfo.getShortForm(post.address)),
    time: app.reltime(post.time),
  };
}

function kindOf(post: pShare): readonly [IconName, LabelKey] {
  const { list } = post.poll;
  if (post.itisarticle()) return ["article", "collectionTypeArticle"];
  if (post.itisstream()) return ["broadcast", "collectionTypeStream"];
  if (post.itisaudio()) return ["music-notes", "audio"];
  if (parseUrl(post.url).type) return ["play", "video"];
  if (Array.isArray(list) && list.length > 0) return ["chart-bar-horizontal", "collectionTypePoll"];
  return [post.images.length > 0 ? "images" : "file-text", "collectionTypePost"];
}

/**
 * The whole list, once the posts that are shown have a new order. The others may only be out of reach right now, and
 * keep their places.
 */
export function reordered(all: readonly string[], shown: readonly string[]): readonly string[] {
  const isShown = new Set(shown);
  const next = shown.values();
  return all.map((id) => (isShown.has(id) ? (next.next().value ?? id) : id));
}
