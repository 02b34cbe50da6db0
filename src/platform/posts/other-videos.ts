/** What the list of further videos beside a post is embedded with: videos of its author first, then those with its tags. */
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";
import type { EssenseData } from "../../frame/load-record";

interface Options {
  /** Shows another video; without it the home screen does. */
  readonly open?: (txid: string) => void;
  /** What scrolls; the page without it. */
  readonly container?: HTMLElement;
  readonly startload?: boolean;
}

const COUNT = 20;
const DEPTH = 10_000;
/** For posts whose ids have no digits. */
const SEED = "49";

export function otherVideos(
  { user }: Pick<Application, "user">,
  { txid, address, language, tags }: pShare,
  options: Options = {},
): EssenseData<"recommendations"> {
  const seed = Number((txid.replace(/\D/g, "") || SEED).slice(-2));
  const query = { type: "video", depth: DEPTH, lang: language } as const;
  return {
    ...options,
    caption: "othervideos",
    loaders: [
      { loader: "getrecomendedcontents", parameters: { ...query, contentAddress: address, count: COUNT } },
      { loader: "gettopfeed", parameters: { ...query, count: 1.5 * COUNT, tagsfilter: tags } },
    ],
    // Not the same ones first beside each post, but always the same beside this one
    sorting: (posts) => {
      if (posts.length < 2) return posts;
      const rank = (place: number) => (place + seed) % (posts.length - 1);
      return posts
        .map((post, place) => ({ post, rank: rank(place) }))
        .toSorted((one, other) => one.rank - other.rank)
        .map(({ post }) => post);
    },
    filter: (posts) => posts.filter((post) => post.txid !== txid && !user.isItMe(post.address)).slice(0, COUNT),
    points: (post, points) => {
      const own = post.address === address ? points * 3 : points;
      return own + own * post.tags.filter((tag) => tags.includes(tag)).length;
    },
  };
}
