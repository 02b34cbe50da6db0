/** What the frame's address asks for. Anybody may have written it, so only what is known here counts. */
import { hexDecode } from "../base/hex-text";
import type { Embedding } from "../platform/posts/embedding";
import { record, text } from "../payloads/reading";

/** What the share window puts into its codes. */
export interface Settings {
  readonly black: boolean;
  readonly ref: string;
  readonly comments?: "last" | "all" | "no";
  readonly fullscreenvideo: boolean;
  readonly commentPs?: { readonly commentid: string; readonly parentid: string };
}

type Papi = Pick<
  Embedding,
  "channel" | "collection" | "collectionpreview" | "comment" | "connect" | "lenta" | "post" | "transaction"
>;

interface Act {
  readonly show: (papi: Papi, ids: readonly string[], el: HTMLElement, settings: Settings) => Promise<unknown>;
  readonly href: (id: string, settings: Settings) => string;
  /** The ids are those of posts. */
  readonly isPost?: true;
  /** It brings its own cards, with ways to the site. */
  readonly hasCards?: true;
}

const ofPosts = ({ comments, fullscreenvideo }: Settings) => ({ ...(comments && { comments }), fullscreenvideo });
const first = ([id = ""]: readonly string[]): string => id;
const inQuery = (start: string) => (id: string) => start + encodeURIComponent(id);
const isAddress = (id: string) => /^[A-Za-z\d]{34}$/.test(id);
/** Names consist of letters, digits and "_". With a dot one could be taken for another site's address. */
const authorOf = (id: string) => (isAddress(id) ? inQuery("authorn?address=")(id) : id.replace(/\W/g, "") || "index");

/** All that a frame can show. Other sites name these actions in their pages. */
const ACTS: ReadonlyMap<string, Act> = new Map<string, Act>([
  [
    "lenta",
    {
      isPost: true,
      hasCards: true,
      href: inQuery("post?s="),
      show: (papi, ids, el, settings) => papi.lenta(ids, el, { openapi: true, ...ofPosts(settings) }),
    },
  ],
  [
    "post",
    {
      isPost: true,
      hasCards: true,
      href: inQuery("post?s="),
      show: (papi, ids, el, settings) => papi.post(first(ids), el, ofPosts(settings)),
    },
  ],
  [
    "comment",
    {
      isPost: true,
      href: (id, { commentPs }) =>
        `post?s=${encodeURIComponent(id)}${commentPs ? `&${new URLSearchParams({ ...commentPs }).toString()}` : ""}`,
      show: (papi, ids, el, { commentPs }) =>
        papi.comment(first(ids), el, { openapi: true, ...(commentPs && { commentPs }) }),
    },
  ],
  [
    "collection",
    {
      hasCards: true,
      href: inQuery("collection?c="),
      show: (papi, ids, el, settings) => papi.collection(first(ids), el, ofPosts(settings)),
    },
  ],
  [
    "collectionpreview",
    {
      href: inQuery("collection?c="),
      show: (papi, ids, el) => papi.collectionpreview(first(ids), el, { openonclick: true }),
    },
  ],
  ["channel", { href: authorOf, show: (papi, ids, el) => papi.channel(first(ids), el) }],
  ["connect", { href: authorOf, show: (papi, ids, el) => papi.connect(first(ids), el) }],
  ["transaction", { href: inQuery("transactionview?stx="), show: (papi, ids, el) => papi.transaction(first(ids), el) }],
]);

export interface Asked {
  /** Nothing when nobody knows the action, or nothing is named. */
  readonly act: Act | undefined;
  readonly ids: readonly string[];
  readonly settings: Settings;
  /** Where the site shows the same. */
  readonly href: string;
}

export function readAsked(search: string): Asked {
  const given = new URLSearchParams(search);
  const read = (name: string) => given.get(name) ?? "";
  const ids = (read("id") ? [read("id")] : read("ids").split(",")).filter(Boolean);
  const act = ids.length > 0 ? ACTS.get(read("action")) : undefined;
  const settings = settingsIn(read("embeddingSettigns"));
  return { act, ids, settings, href: act?.href(first(ids), settings) ?? "index" };
}

function settingsIn(hex: string): Settings {
  let written: unknown;
  try {
    written = JSON.parse(hexDecode(hex));
  } catch {
    // They can't be read: the usual ones count
  }
  const { black, ref, comments, fullscreenvideo, commentPs } = record(written);
  const { commentid, parentid } = record(commentPs);
  const wanted = (["last", "all", "no"] as const).find((one) => one === comments);
  return {
    black: Boolean(black),
    ref: /^[\w-]*$/.test(text(ref)) ? text(ref) : "",
    fullscreenvideo: Boolean(fullscreenvideo),
    ...(wanted && { comments: wanted }),
    ...(text(commentid) && { commentPs: { commentid: text(commentid), parentid: text(parentid) } }),
  };
}
