/**
 * The codes with which other sites show something in their pages. They stand there for years, so their form never
 * changes.
 */
import { hexEncode } from "../../base/hex-text";
import { playerPage } from "../../base/peertube-link";
import { parseUrl } from "../../base/video-link";
import type { pShare } from "../../payloads/shown-post";
import type { EmbeddingTarget } from "./options";

export type Setting = "black" | "comments" | "fullscreenvideo" | "onlyvideo";
/** What the person has chosen; nothing before they have. */
export type Choices = Readonly<Partial<Record<Setting, boolean | 0 | 1 | "last" | "all" | "no">>>;

/** Kinds of videos whose player can be told to fill its frame. */
const FILMS: ReadonlySet<unknown> = new Set(["youtube", "vimeo", "bitchute", "peertube", "ipfs"]);
const ACTIONS = {
  post: "lenta",
  channel: "channel",
  connect: "connect",
  comment: "comment",
  collection: "collection",
} as const satisfies Readonly<Record<EmbeddingTarget["type"], string>>;
const USUAL_SHAPE = 1.77;
const ALLOWED = "accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture";

/** Where the code is made, and for what. */
export interface CodeHost {
  readonly target: EmbeddingTarget;
  /** The post, where it is one that the page knows. */
  readonly post: pShare | undefined;
  /** Width by height of its video. */
  readonly shape: number | undefined;
  /** Address of the site. */
  readonly site: string;
  /** Tells the code's frame from others in the same page. */
  readonly seed: number;
  /** Who gets something if the code leads people to sign up. */
  readonly ref: string | undefined;
}

export function settingsFor({ target, post }: Pick<CodeHost, "target" | "post">): readonly Setting[] {
  if (target.type === "collection") return ["black", "comments"];
  if (target.type !== "post") return ["black"];
  if (post?.itisvideo()) return ["onlyvideo"];
  return ["black", "comments", ...(post && FILMS.has(parseUrl(post.url).type) ? (["fullscreenvideo"] as const) : [])];
}

/** The code for another site; the empty text if there is nothing to show. */
export function codeFor(host: CodeHost, choices: Choices): string {
  const { target, site, seed, ref } = host;
  const offered = settingsFor(host);
  if (!target.id) return "";
  if (offered.includes("onlyvideo")) return filmCode(host);
  const settings = {
    ...Object.fromEntries(offered.map((name) => [name, choices[name] ?? null])),
    ...(target.type === "comment" && {
      commentPs: { commentid: target.commentid, ...(target.parentid && { parentid: target.parentid }) },
    }),
    ...(ref && { ref }),
  };
  const words = [ACTIONS[target.type], target.id, hexEncode(JSON.stringify(settings))].map(inScript);
  return (
    `<div id="tessarine_${seed}"></div><script src="${inAttribute(site)}/js/widgets.js"></script>` +
    `<script type="text/javascript">(new window.TSWIDGETS()).make(${[seed, ...words].join(", ")})</script>`
  );
}

function filmCode({ target, post, shape, site }: CodeHost): string {
  const address = playerPage(site, target.id, post?.url ?? "");
  if (!address) return "";
  // Servers say 0 or nothing of films that they haven't looked at yet
  return `<iframe width="640" style="max-width:100%;aspect-ratio:${shape || USUAL_SHAPE}" src="${address.replaceAll('"', "%22")}" frameborder="0" allow="${ALLOWED}" allowfullscreen></iframe>`;
}

/** A quoted text that can't end its script either. */
function inScript(value: string): string {
  return JSON.stringify(value).replaceAll("<", "\\u003c");
}

function inAttribute(value: string): string {
  return value.replaceAll("&", "&amp;").replaceAll('"', "&quot;");
}
