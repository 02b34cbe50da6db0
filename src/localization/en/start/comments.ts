/** Comments below posts. */
export const texts = (name: string) => ({
  // Comments
  comment: "Comment",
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
  e13038: "Comment Now",
  e13039: "Comment Now",
  e13040: "You do not have commenting privileges",
  complain: "Complain",
  commentBannerTitle: "Comment on this post",
  commentBannerDescription: `Commenting unlocks features on ${name} and helps you find friends 😀`,
  commentBannerTitle2: (author: string) => `Follow ${author} to see more posts by them`,
  commentBannerDescription2: (author: string) => `Following ${author} will show more content like this in your feed.`,
  commentBannedWarning: (author: string) => `${author} blocked you. You won't be able to comment on it.`,
  reply: "Reply",
  editcomment: "Edit",
  hide: "Hide",
  post: "Post",
  e13122: "Latest comments",

  // Hidden comments
  showhiddenComment: "Show",
  lockedaccountacomment:
    "The account of this comment's author is blocked because people complained or the jury decided so",
  hiddenCommentLabel: "This comment is hidden because of its low rating, or because its author has blocked you",
  blockedbymeHiddenCommentLabel: "This comment is hidden because you have blocked its author",
  hiddenCommentsLabel: "This comment is hidden because its author is rated low",
  hiddenCommentLabelLink:
    "The comment has been hidden because it contains a link to an external resource from a user with insufficient rating.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
