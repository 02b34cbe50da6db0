/** The feeds of the home screen as links: on that screen, and on others from which people shall find to them. */
import type { Application } from "../../frame/application";
import { joinHref, type Parameters } from "../../frame/href";
import type { LabelKey, Translate } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import type { Counter, Counts } from "./new-materials";

type Section = "index" | "sub" | "video" | "read" | "audio" | "saved" | "recommended" | "best" | "miniapps" | "jury";

export interface Mode {
  readonly value: Section;
  readonly link: string;
  readonly label: LabelKey;
  readonly icon: IconName;
  /** While somebody searches, the link opens this feed with the same search. */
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

/** Feeds that have an order of their own, and show no topics. */
const UNFILTERED: ReadonlySet<string> = new Set<Section>(["sub", "saved", "recommended", "best", "jury"]);

/** Whether topics and tags choose what a feed of the home screen shows. */
export function canBeFiltered(section: string): boolean {
  return !UNFILTERED.has(section);
}

export function modesFor(app: Application): readonly Mode[] {
  return MODES.filter((mode) => mode.if?.(app) !== false);
}

const isSearch = ({ ss, sst }: Parameters): boolean => Boolean(ss || sst);

/** The link of a mode, with what the person is looking for. */
function linkTo({ link, savesearch }: Mode, address: Parameters): string {
  if (!savesearch || !isSearch(address)) return link;
  const { ss = "", sst = "", st = "" } = address;
  const [path = "", query = ""] = link.split("?");
  return joinHref(path, { ss, sst, st, ...Object.fromEntries(new URLSearchParams(query)) });
}

interface Links {
  readonly e: Translate;
  readonly modes: readonly Mode[];
  /** The one that is open. */
  readonly section?: string;
  /** Parameters of the open page. Links to other feeds take the search over from them. */
  readonly address?: Parameters;
  /** Posts that have come since the person last looked. */
  readonly counts: Counts;
  /** The person has chosen topics: nobody knows how many of the new posts fit them. */
  readonly hasTopics?: boolean;
}

/**
 * For the column beside a screen; `more` stands below them. There are none while somebody searches, as what was found
 * belongs to no feed.
 */
export function sideLinks({ more = nothing, ...links }: Links & { readonly more?: Content }): Content {
  const { address = {}, e, modes } = links;
  if (isSearch(address)) return nothing;
  const words = (mode: Mode) => html`${icon(mode.icon)}<span>${e(mode.label)}</span>${unseenPosts(mode, links)}`;
  return html`
    <nav aria-label="${e("feeds")}">${modes.map((mode) => anchor(mode, links, "side-link", words(mode)))}${more}</nav>
  `;
}

/**
 * A row of names, for where there is no column beside the feed; `first` stands before them. Above what was found it
 * stands in every layout, with the feeds that can be searched.
 */
export function rowOfLinks({ first = nothing, ...links }: Links & { readonly first?: Content }): Template {
  const { address = {}, e } = links;
  const isFound = isSearch(address);
  const modes = links.modes.filter(({ savesearch }) => !isFound || savesearch);
  return html`
    <nav class="feed-choice bleed ${isFound ? "found" : ""}" aria-label="${e("feeds")}">
      ${isFound ? nothing : first}${modes.map((mode) => anchor(mode, links, "tag", html`${e(mode.label)}${unseenPosts(mode, links)}`))}
    </nav>
  `;
}

/** Links of the column have a title, as it may have room for icons only. */
function anchor(mode: Mode, { e, section, address = {} }: Links, style: string, content: Content): Template {
  return html`
    <a
      class="${style}"
      href="${linkTo(mode, address)}"
      title="${style === "side-link" ? e(mode.label) : nothing}"
      handler
      aria-current="${mode.value === section ? "page" : nothing}"
      >${content}</a
    >
  `;
}

/** Larger numbers of new posts say nothing more. */
const MOST = 99;

/** The number of new posts beside a feed's name. The open feed has a bar of its own for them. */
function unseenPosts({ counter, value }: Mode, { counts, e, hasTopics = false, section }: Links): Content {
  const count = counter ? (counts[counter] ?? 0) : 0;
  if (count === 0 || value === section) return nothing;
  const isDot = hasTopics && counter !== "sub";
  return html`<span class="count lentaunseen ${isDot ? "dot" : ""}" key="${counter}"
    >${isDot ? nothing : Math.min(count, MOST)}<span class="visually-hidden"> ${e("unseenPosts")}</span></span
  >`;
}
