/** Posts, and what is known of their videos. On their way to the app they lose whatever isn't plain data. */
import type { ShownOf } from "../../queue/action";
import { action, type Actions } from "../action";
import { missing, MOST_ASKED, numberIn, textIn, textsIn } from "../given";

export const actions: Actions = {
  "get.videos": action({
    read: (given) => ({
      urls: given["urls"] ? textsIn(given, "urls", MOST_ASKED) : [],
      update: Boolean(given["update"]),
    }),
    run: async ({ urls, update }, { app }) => {
      const { videos } = app.sdk;
      await videos.info(urls, update);
      return urls.map((url) => videos.storage.get(url));
    },
  }),

  "get.videosWithShares": action({
    read: (given) => {
      const links = textsIn(given, "links", MOST_ASKED);
      for (const name of ["update", "proxyupdate"]) if (!given[name]) throw missing(name);
      return { links, count: numberIn(given, "count"), depth: numberIn(given, "depth") };
    },
    run: async ({ links, count, depth }, { app }) =>
      plain(await app.sdk.videos.infoWithShares(links, { update: true, proxyupdate: true, count, depth })),
  }),

  "get.feed": action({
    read: (given) => ({
      author: textIn(given, "author"),
      count: numberIn(given, "count"),
      depth: numberIn(given, "depth"),
    }),
    run: async (query, { app }) => plain(await app.sdk.feed.get(query)),
  }),
};

/** What the queue knows of a post that is on its way is no app's business, and its act can't travel. */
const MARKS: readonly string[] = [
  "__action",
  "actionId",
  "checkSend",
  "editing",
  "inputs",
  "optype",
  "outputs",
  "rejected",
  "relay",
  "timeUpd",
] satisfies readonly (keyof ShownOf<"share">)[];

function plain<Found extends { readonly shares: readonly object[] }>(found: Found) {
  const shares = found.shares.map((post) =>
    Object.fromEntries(Object.entries(post).filter(([name]) => !MARKS.includes(name))),
  );
  return { ...found, shares };
}
