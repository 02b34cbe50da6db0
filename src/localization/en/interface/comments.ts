/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";

const counted = counting("en");

export const texts = (name: string) => ({
  // One comment
  commentBy: (author: string) => `Comment by ${author}`,
  commentOfAuthor: "Author",
  commentGood: (count: number) => (count > 0 ? `Good comment, ${count}` : "Good comment"),
  commentBad: (count: number) => (count > 0 ? `Bad comment, ${count}` : "Bad comment"),
  commentGift: (amount: string) => `+${amount} ZELT`,
  commentPicture: ({ index, count }: { index: number; count: number }) => `Picture ${index} of ${count}`,
  actionWaitConf: "Action is waiting for a blockchain confirmation",
  commentFailed: "This comment wasn't sent",
  commentGivenBack: "The network refused your comment. You will find its text under the post",

  // The whole conversation
  commentsOrderLabel: "Order",
  commentsNew: (count: number) => `${count} new`,
  commentsShowAll: (count: number) => `Show all comments (${count})`,
  commentsFold: "Show only the last comment",
  commentsNotLoaded: "We couldn't load the comments",
  commentsNone: "Nobody has commented yet",
  commentsOf: "Comments",

  // Writing
  commentSendReply: "Send Reply",
  commentYours: "Your comment",
  commentAnswerTo: (author: string) => `Your reply to ${author}`,
  commentChange: "Edit your comment",
  commentDrop: "Discard your changes?",
  commentClose: "Close the reply",
  commentCloseEdit: "Stop editing",
  commentCoins: "Add coins for the author",
  commentUnsentAnswer: (author: string) => `Your reply to ${author} isn't sent yet`,
  commentUnsentChange: "You have started to edit a comment",
  charactersLeft: (count: number) => `${counted(count, { one: "Character", other: "Characters" })} Available`,
  charactersOver: (count: number) => `You are ${counted(count, { one: "character", other: "characters" })} over`,

  // Below posts
  signToComment: "Sign in to comment",
  e13029: "Message is empty",
  e13030: "This comment is too long. Please shorten it a little",
  e13031: "Share this comment",
  e13032: "Do you really want to delete this comment?",
  e13033: "Comment has been removed",
  e13034: "Yes",
  e13035: "No, cancel",
  e13036: "Show earlier comments",
  e13037: "Replies",
  answersCount: (count: number) => `Replies (${count})`,
  e13038: "Comment Now",
  e13039: "Comment Now",
  e13040: "You do not have commenting privileges",
  commentBannerTitle: "Comment on this post",
  commentBannerDescription: `Commenting unlocks features on ${name} and helps you find friends 😀`,
  commentBannerTitle2: (author: string) => `Follow ${author} to see more posts by them`,
  commentBannerDescription2: (author: string) => `Following ${author} will show more content like this in your feed.`,
  commentBannedWarning: (author: string) => `${author} blocked you. You won't be able to comment on it.`,
  reply: "Reply",
  editcomment: "Edit",
  e13122: "Latest comments",
  showhiddenComment: "Show",
  lockedaccountacomment:
    "The account of this comment's author is blocked because of people's reports or a jury decision",
  blockedbymeHiddenCommentLabel: "This comment is hidden because you have blocked its author",
  hiddenCommentsLabel: "This comment is hidden because its author is rated low",

  // Hidden ones
  hiddenCommentLabel: "This comment is hidden because of its low rating, or because its author has blocked you",
  hiddenCommentLabelLink:
    "The comment has been hidden because it contains a link to an external resource from a user with insufficient rating.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
