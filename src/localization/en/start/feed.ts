/** The feeds of the home screen, and what stands in them beside posts. */
export const texts = () => ({
  lloadprev: "Show new posts",
  lend: "You have reached the end",
  zerop: "There are no posts here yet",
  zeroTopics: "No posts on the topics you chose",
  zeroFollowed: "Sign in to see posts by the people you follow",
  discussed: "Most Discussed",
  miniapps: "Mini Applications",
  e13136: "All Posts",
  e13137: "My Subscriptions",
  e13138: "Top posts",
  empty: "Empty",
  lloadprevwithtags: "Show new posts with these tags",
  continuesubscribefeedCaption: "You have seen all new posts of the people you follow",
  recommendations: "Recommendations",
  zeron: "We found nothing",
  searchFailed: "The search didn't work. Please try again",
  searchStart: "Search",
  longreads: "Long Reads",
  newShare: "New post",
  readarticle: "Read",
  video: "Video",
  audio: "Audio",
  saved: "Saved",
  jury: "Jury",
  recommended: "Recommended",
  feeds: "Feeds",
  unseenPosts: "new",
  topicsAndTags: "Topics and tags",
  inUse: "in use",
  // The field is called name and is renamed to author inside, to tell it from the product's name
  // that other files take under that word. No plural forms are needed, as "more" stays the same
  // for every number: count 1 and name "Ann" give "1 more from Ann", count 3 gives "3 more from
  // Ann".
  moreOfAuthor: ({ count, name: author }: { count: number; name: string }) => `${count} more from ${author}`,
});

/**
 * Keys of all families share one space, so short words such as empty, video, saved and feeds are
 * taken for the whole program once they stand here.
 */
declare module "../../texts" {
  // A second file with the same key and the same type would still compile, since both say string.
  // The English test finds such doubles by counting keys.
  interface English extends ReturnType<typeof texts> {}
}
