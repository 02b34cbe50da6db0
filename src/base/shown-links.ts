/**
 * What a link to the network's own site leads to, as something that can be shown in place of the link: in articles, and in other people's pages by
 * `js/widgets.js`.
 */
export interface ShownLink {
  /** How `platform.papi` and the page for frames call it. "publicroom" has no look yet. */
  readonly action: "channel" | "collectionpreview" | "comment" | "connect" | "lenta" | "publicroom" | "transaction";
  readonly id: string;
  readonly additional: {
    readonly node: string | null;
    /** The comment at which a conversation opens. */
    readonly commentPs?: { readonly commentid: string | null; readonly parentid: string | null };
    readonly openonclick?: true;
  };
}

/** `path` is that below the application's own; its first slash may be missing. */
export function shownLink(path: string, query: URLSearchParams): ShownLink {
  const node = query.get("node");
  const collection = query.get("c");
  if (/collection/i.test(path) && collection)
    return { action: "collectionpreview", id: collection, additional: { openonclick: true, node } };
  const [commentid, parentid] = [query.get("commentid"), query.get("parentid")];
  const additional = { commentPs: { commentid, parentid }, node };
  for (const [name, action] of [
    ["stx", "transaction"],
    ["publicroom", "publicroom"],
    ["connect", "connect"],
  ] as const) {
    const id = query.get(name);
    if (id) return { action, id, additional };
  }
  const post = query.get("s") || query.get("v");
  // A comment without its post can't be found; older links have them so
  if (commentid || post) return { action: commentid ? "comment" : "lenta", id: post ?? "", additional };
  const name = path.replace(/^\//, "");
  const id = /^authorn?$/.test(name) ? (query.get("address") ?? "") : name;
  return { action: "channel", id, additional };
}
