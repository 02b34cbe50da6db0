/** What a proxy adds to a page of posts, so that it can be drawn without further calls: some people and some videos. */
import type { FeedRecord } from "../../src/net/wire/records";
import type { World } from "../contract";
import { ask } from "./ask";
import type { VideoServers } from "./videos";

/** Whether a method's pages come with the people who have commented last; those of all others come as they are. */
const WITH_PEOPLE: ReadonlyMap<string, boolean> = new Map([
  ["gethierarchicalstrip", true],
  ["getsubscribesfeed", true],
  ["getprofilefeed", true],
  ["getmostcommentedfeed", true],
  ["gethotposts", false],
  ["getrecommendedcontentbyaddress", false],
]);

export function completed(method: string, page: unknown, world: World, videoServers: VideoServers): unknown {
  const withPeople = WITH_PEOPLE.get(method);
  if (withPeople === undefined) return page;
  const { contents } = page as FeedRecord;
  // Clients ask for the authors themselves, afterwards
  const authors = new Set(contents.map(({ address }) => address));
  const others = new Set(
    contents
      .flatMap(({ lastComment }) => (typeof lastComment === "object" ? lastComment.address : []))
      .filter((one) => !authors.has(one)),
  );
  const users = withPeople && others.size > 0 && ask(world, "getuserprofile", [...others], "1");
  const videos = videoServers.ofPage(contents);
  return { ...(page as FeedRecord), ...(users && { users }), ...(videos && { videos }) };
}
