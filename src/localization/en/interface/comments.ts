/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";

const counted = counting("en");

export const texts = () => ({
  // One comment
  commentBy: (name: string) => `Comment by ${name}`,
  commentOfAuthor: "Author",
  commentGood: (count: number) => (count > 0 ? `Good comment, ${count}` : "Good comment"),
  commentBad: (count: number) => (count > 0 ? `Bad comment, ${count}` : "Bad comment"),
  commentGift: (amount: string) => `+${amount} ZELT`,
  commentPicture: ({ index, count }: { index: number; count: number }) => `Picture ${index} of ${count}`,
  commentFailed: "This comment wasn't sent",
  commentGivenBack: "The network refused your comment. You find its words again under the post",

  // The whole conversation
  commentsOrderLabel: "Contents",
  commentsNew: (count: number) => `${count} new`,
  commentsShowAll: (count: number) => `Show all comments (${count})`,
  commentsFold: "Show only the last comment",
  commentsNotLoaded: "The comments didn't come",
  commentsNone: "Nobody has commented yet",
  commentsOf: "Comments",

  // Writing
  commentSendReply: "Send Reply",
  commentYours: "Your comment",
  commentAnswerTo: (name: string) => `Your answer to ${name}`,
  commentChange: "Change your comment",
  commentDrop: "Forget what you have changed?",
  commentClose: "Close the answer",
  commentCloseEdit: "Stop changing",
  commentCoins: "Add coins for the author",
  commentUnsentAnswer: (name: string) => `Your answer to ${name} isn't sent yet`,
  commentUnsentChange: "You have begun to change a comment",
  charactersLeft: (count: number) => `${counted(count, { one: "Character", other: "Characters" })} Available`,
  charactersOver: (count: number) => `You are ${count} characters over`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
