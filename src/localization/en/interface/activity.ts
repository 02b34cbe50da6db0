/** What somebody has done and what it has brought: the list of activities, statistics, reputation and limits. */
import { counting } from "../../plural";

/**
 * Made once when the module loads and shared by `a_block` and `commentatorsCount`. English tells
 * just two forms apart for counts, which is why both pass `one` and `other` and nothing more.
 */
const counted = counting("en");

/**
 * `name` is put into `ratings123` and `ratingss3` when this function is called, so another name
 * needs another call. The result mixes finished strings with functions that still need a value.
 * Turning a key from one kind into the other changes its type in `English`, and code that uses the
 * key has to follow.
 */
export const texts = (name: string) => ({
  // One's activity
  rall: "All",
  rinteractions: "Interactions",
  rblocking: "Blocking",
  rblockinglist: "List of blocked users",
  rcomment: "Comments",
  rsubscriber: "Subscriptions",
  a_unabledvideo: "The video is not available at the moment",
  rvideo: "Videos",
  contentscore: "You have left a rating of the publication",
  commentscorelike: "You liked the comment.",
  commentscoredislike: "You don't like the comment",
  commented: "You commented on the publication",
  ranswer: "You have responded to the comment",
  sentmoney: "You transferred funds to",
  a_unsubscribe: "You have unsubscribed from",
  a_subscribe: "You have subscribed to",
  a_collection: "You created a collection",
  // The count is optional, and 0 is treated like a missing one: `a_block()` and `a_block(0)` both
  // give "You have blocked", the bare opening of a sentence. `a_block(1)` goes through `counted`
  // with the form "user" at hand, and `a_block(3)` with "users".
  a_block: (count?: number) =>
    count ? `You have blocked ${counted(count, { one: "user", other: "users" })}` : "You have blocked",
  a_unblock: "You have unblocked",
  a_boost: "You boosted the post ",
  a_empty: "No statistics for the last 3 months",
  // From here to `activityCollection` the value goes inside a whole sentence, unlike `sentmoney`
  // and its like above, which end where a name would follow. That leaves the word order to the
  // text and not to the caller. An empty name isn't caught: it would leave "You transferred funds
  // to " with nothing after it.
  activityTransfer: (person: string) => `You transferred funds to ${person}`,
  activityAnswer: (person: string) => `You have responded to a comment by ${person}`,
  activityComment: (person: string) => `You commented on a post by ${person}`,
  activityBoost: (person: string) => `You boosted a post by ${person}`,
  activityRating: (person: string) => `You rated a post by ${person}`,
  activityLike: (person: string) => `You liked a comment by ${person}`,
  activityDislike: (person: string) => `You disliked a comment by ${person}`,
  activityFollow: (person: string) => `You followed ${person}`,
  activityUnfollow: (person: string) => `You unfollowed ${person}`,
  activityBlock: (person: string) => `You have blocked ${person}`,
  activityUnblock: (person: string) => `You have unblocked ${person}`,
  // The one function of this group that takes a title and not a person.
  activityCollection: (title: string) => `You created a collection: ${title}`,

  // Statistics and reputation
  referralsCount: "People who joined through your link",
  // `limit` is a threshold and not the exact number of comments, as the sentence says "more than".
  // There is no special case for 0 as in `a_block`: every value goes to `counted`.
  commentatorsCount: (limit: number) =>
    `Users have commented on you more than ${counted(limit, { one: "time", other: "times" })}`,
  from: "From",
  to: "to",
  apply: "Apply",
  sreps: "Reputation and limits",
  sdisconnected: "Not connected to a node",
  suseractivation: "Activation",
  sprofile: "Profile",
  spc: "Post count",
  spv: "Video Post count",
  spa: "Audio Post count",
  ssc: "Stars count",
  ccc: "Comments count",
  crc: "Comment Rate count",
  artc: "Articles count",
  stp: "Beginner",
  stpg: "Top",
  trialreputationtip:
    "To become a top user you need to have a valid reputation. It requires at least 100 different people with top reputation to upvote your content (after 3 months this requirement is relaxed to 30). The second requirement is minimum 100 overall reputation.",
  trialreputationtipaction: "More about reputation",
  srep: "Reputation",
  ccpl: "Complaints count",
  ratings123: `Only users with a high reputation and at least 10 publications in the feed can give 1, 2 or 3 star ratings, write comments and rate comments down. This protects authors, because ${name} does NOT require any personal information for registration.`,
  ratingss3: `Only users with high reputation can give 1, 2, 3 star ratings. This is done to protect authors, because ${name} does NOT require any personal information for registration.`,
  limits: "Limits",
  hodoiearnmore: "How do I earn more?",
  e13192: "Level",
  e13193: "Bonus",
  e13194: "Reputation and rewards",
  e13195: "Limits",
});

declare module "../../texts" {
  // Adds this file's keys to `English` by inheritance, so the body stays empty. Other files extend
  // the same interface. If two of them give one key different types, such as a string and a
  // function, the compiler objects. Two plain strings under the same key have the same type and
  // pass unnoticed.
  interface English extends ReturnType<typeof texts> {}
}
