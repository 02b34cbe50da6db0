/** Following people, blocking them, and who follows whom. */
export const texts = () => ({
  subi: "Following",
  unsub: "Unfollow",
  joined: "Joined",
  joinedOn: (date: string) => `Joined ${date}`,
  uposts: "Posts",
  myuposts: "My posts",
  followers2: "Followers",
  following: "Following",
  following2: "Following",
  anofollowers: "This user has no followers",
  aynofollowers: "You have no followers",
  anofollowing: "This user is not following anyone",
  aynofollowing: "You are not following anyone",
  blockedusers: "Blocked Users",
  anoblocked: "This user has not blocked anyone",
  aynoblocked: "You have not blocked anyone",
  youarefollowing: "Following",
  follow: "Follow",
  noticesOfPosts: (name: string) => `Notifications of new posts: ${name}`,
  blockuser: "Block User",
  unblockuser: "Unblock User",
  e13022: (name: string) => `Do you really want to unfollow ${name}?`,
  unfollow: "Unfollow",
  reportuser: "Report User",
  e13023: (name: string) => `Do you really want to unblock ${name}?`,
  blockUserQ: (name: string) => `Do you want to block ${name}?`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
