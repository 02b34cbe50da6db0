/** Where the first control of the phone's bar leads: a step back, or to another feed from the home screen. */
import type { Parameters } from "../../frame/href";
import type { LabelKey } from "../../localization/texts";
import type { IconName } from "../../ui/icon-names";

export interface Way {
  readonly href: string;
  readonly label: LabelKey;
  readonly icon: IconName;
  /** The page that this leads to takes the place of the present one in the history. */
  readonly replace?: boolean;
}

export interface Here {
  /** The page from which this one was opened. */
  readonly back: string | undefined;
  readonly path: string;
  readonly parameters: Parameters;
  readonly isMember: boolean;
  /** The feed that was read last. */
  readonly feed: string;
}

export function firstWay({ back, path, parameters, isMember, feed }: Here): Way {
  if (back !== undefined)
    return { href: back, label: "back", icon: back.includes("index") ? "house" : "arrow-left", replace: true };
  const isRoot = path === "" || path === "index";
  const allPosts: Way = { href: "index", label: "e13136", icon: "house" };
  const videos: Way = { href: "index?video=1", label: "video", icon: "video-camera" };
  if (!isRoot) return { href: feed === "index" ? "index?b=true" : feed, label: "back", icon: "house" };
  const { ss, sst, video, v } = parameters;
  if (isMember && (ss || sst)) return { ...allPosts, label: "back", icon: "arrow-left" };
  if (isMember && video && v) return { ...videos, label: "back", icon: "arrow-left", replace: true };
  return video ? allPosts : videos;
}
