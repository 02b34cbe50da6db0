/** What cards say of comments. */
export const texts = () => ({
  comment: "Comment",
  complain: "Complain",
  hide: "Hide",
  post: "Post",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
