/** What kind of post something is, told from its link, its settings and its tags; for payloads and for shown posts. */
import { parseVideo } from "../base/video-link";
import type { ShareSettings } from "./share";

interface Post {
  readonly url: string;
  readonly settings: Partial<ShareSettings>;
  readonly tags: readonly string[];
}

const EMBEDDED: readonly unknown[] = ["youtube", "vimeo", "bitchute", "brighteon", "ipfs"];
/** Offers in the marketplace. */
const MARKET = "zelt_commerce";

/** What kind of video the post's link leads to. The link of an article says nothing about the post. */
function linkType({ url, settings }: Post): unknown {
  return settings.v === "a" || !url ? undefined : parseVideo(url).type;
}

export const isVideo = (post: Post): boolean => linkType(post) === "peertube" && !endsWithAudio(post);
export const isAudio = (post: Post): boolean => linkType(post) === "peertube" && endsWithAudio(post);
/** Its film or its sound lies on a video server. */
export const isRecorded = (post: Post): boolean => linkType(post) === "peertube";
export const isStream = (post: Post): boolean => linkType(post) === "peertube" && post.url.includes("stream");
export const isEmbedded = (post: Post): boolean => EMBEDDED.includes(linkType(post));
export const isIpfs = (post: Post): boolean => linkType(post) === "ipfs";
export const isArticle = ({ settings }: Post): boolean => settings.v === "a" && Number(settings.version) >= 2;
export const isOffer = ({ tags }: Post): boolean => tags.includes(MARKET);

/** Under which kind nodes list it. */
export function kindOf(post: Post): "video" | "audio" | "article" | "share" {
  if (isVideo(post)) return "video";
  if (isAudio(post)) return "audio";
  return isArticle(post) ? "article" : "share";
}

function endsWithAudio({ url }: Post): boolean {
  return url.split("/").at(-1) === "audio";
}
