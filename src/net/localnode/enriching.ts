/** Feeds with what their screens draw at once: who has commented last, and what is remembered of linked videos. Proxies add it themselves. */
import { parselink } from "../../base/peertube-link";
import type { LocalNodePeertube } from "./video-servers";

/** Whether the authors of the last comments come, too. */
const FEEDS: Readonly<Record<string, boolean>> = {
  gethierarchicalstrip: true,
  getsubscribesfeed: true,
  getprofilefeed: true,
  getmostcommentedfeed: true,
  getrecommendedcontentbyaddress: false,
  gethotposts: false,
};

interface Post {
  readonly txid?: string;
  readonly type?: string;
  /** Its link, percent-encoded. */
  readonly u?: string;
  readonly address?: string;
  readonly lastComment?: { readonly address?: string } | null;
}

export function isEnriched(method: string): boolean {
  return Object.hasOwn(FEEDS, method);
}

/** `ask` puts a plain question to a node. Fails if that does, or if the profiles don't come. */
export async function enrich(
  method: string,
  parameters: readonly unknown[],
  ask: (method: string, parameters: readonly unknown[]) => Promise<unknown>,
  servers: Pick<LocalNodePeertube, "ensureList" | "trustedHosts" | "videos">,
): Promise<object> {
  const plain = await ask(method, parameters);
  const isRecord = typeof plain === "object" && plain !== null && !Array.isArray(plain) && "contents" in plain;
  const listed: unknown = isRecord ? plain.contents : plain;
  const posts = (Array.isArray(listed) ? (listed as readonly (Post | null)[]) : []).filter(
    (post) => post?.txid,
  ) as Post[];
  const authors = new Set(posts.map(({ address }) => address));
  const commentators = new Set(posts.flatMap(({ lastComment }) => lastComment?.address || []));
  const addresses = FEEDS[method] ? [...commentators].filter((address) => !authors.has(address)) : [];

  const [users, videos] = await Promise.all([
    addresses.length > 0 ? ask("getuserprofile", [addresses, "1"]) : undefined,
    findVideos(posts, servers).catch(() => undefined),
  ]);
  return { ...(isRecord && plain), contents: posts, ...(users !== undefined && { users }), ...(videos && { videos }) };
}

/** Only what is remembered: no feed waits for video servers, nor for their list. Nothing where no post has a video on one of them. */
async function findVideos(
  posts: readonly Post[],
  servers: Pick<LocalNodePeertube, "ensureList" | "trustedHosts" | "videos">,
): Promise<object | undefined> {
  const linked = posts.flatMap(({ type, u }) => ((type === "video" || type === "audio") && u ? decoded(u) : []));
  if (linked.length === 0) return undefined;
  void servers.ensureList();
  const trusted = servers.trustedHosts();
  const urls = linked.filter((link) => trusted.has(parselink(link).host));
  return urls.length > 0 ? servers.videos({ urls, fast: true }) : undefined;
}

function decoded(link: string): string {
  try {
    return decodeURIComponent(link);
  } catch {
    return link;
  }
}
