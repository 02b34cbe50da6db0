/** The feeds of the home screen, and how its address names them. */
import type { Application } from "../../frame/application";
import { joinHref, type Parameters } from "../../frame/href";
import type { LabelKey } from "../../localization/texts";
import type { Counter } from "../../platform/feeds/new-materials";
import type { IconName } from "../../ui/icon-names";

export type Section =
  | "index"
  | "sub"
  | "video"
  | "read"
  | "audio"
  | "saved"
  | "recommended"
  | "best"
  | "miniapps"
  | "jury";

export interface Mode {
  readonly value: Section;
  readonly link: string;
  readonly label: LabelKey;
  readonly icon: IconName;
  /** Who looks for something goes on looking there. */
  readonly savesearch?: true;
  /** Which number of new posts is this feed's. */
  readonly counter?: Counter;
  readonly if?: (app: Application) => boolean;
}

const MODES: readonly Mode[] = [
  { value: "index", link: "index", label: "e13136", icon: "house", savesearch: true, counter: "common" },
  {
    value: "sub",
    link: "index?r=sub",
    label: "e13137",
    icon: "users",
    counter: "sub",
    if: ({ user, sdk }) => user.getstate() === 1 && !sdk.user.myaccauntdeleted(),
  },
  { value: "video", link: "index?video=1", label: "video", icon: "video-camera", savesearch: true, counter: "video" },
  { value: "read", link: "index?read=1", label: "longreads", icon: "article", savesearch: true, counter: "article" },
  { value: "audio", link: "index?audio=1", label: "audio", icon: "speaker-high", savesearch: true },
  {
    value: "saved",
    link: "index?r=saved",
    label: "saved",
    icon: "bookmark-simple",
    if: (app) => app.savesupported() || app.savesupportedForBrowser(),
  },
  { value: "recommended", link: "index?r=recommended", label: "discussed", icon: "chats-circle" },
  { value: "best", link: "index?r=best", label: "e13138", icon: "fire" },
  { value: "miniapps", link: "home", label: "miniapps", icon: "squares-four" },
  {
    value: "jury",
    link: "index?r=jury",
    label: "jury",
    icon: "scales",
    counter: "jury",
    if: ({ sdk }) => sdk.user.isjury(),
  },
];

export function modesFor(app: Application, later: ReadonlySet<string>): readonly Mode[] {
  return MODES.filter((mode) => !later.has(mode.value) && mode.if?.(app) !== false);
}

/** What the screen shows, read from its address. */
export interface View {
  /** The feed's own mode. */
  readonly r: string;
  readonly layout: "video" | "read" | "audio" | undefined;
  readonly ss: string;
  readonly sst: readonly string[];
}

const BETWEEN_TAGS = /[,.!?;:() \r\n]+/;

export function viewOf({ r = "", video, read, audio, ss = "", sst = "" }: Parameters, television: boolean): View {
  const layout = television || video ? "video" : audio ? "audio" : read ? "read" : undefined;
  return { r: r || "common", layout, ss, sst: [...new Set(sst.split(BETWEEN_TAGS).filter(Boolean))] };
}

export function sectionOf({ layout, r }: View): string {
  return layout ?? (r === "common" ? "index" : r);
}

/** Two addresses that show the same. */
export function isSame(one: View, other: View): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}

/** The link of a mode, with what the person is looking for. */
export function linkTo({ link, savesearch }: Mode, { ss = "", sst = "", st = "" }: Parameters): string {
  if (!savesearch || !(ss || sst)) return link;
  const [path = "", query = ""] = link.split("?");
  return joinHref(path, { ss, sst, st, ...Object.fromEntries(new URLSearchParams(query)) });
}
