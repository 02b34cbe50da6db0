/** What cards say of comments. */
export const texts = () => ({
  comment: "Comment",
  complain: "Complain",
  hide: "Hide",
  post: "Post",
  hiddenCommentLabel: "This comment is hidden because of its low rating, or because its author has blocked you",
  hiddenCommentLabelLink:
    "The comment has been hidden because it contains a link to an external resource from a user with insufficient rating.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
