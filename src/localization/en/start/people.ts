/** Authors: following them, blocking them, and who follows whom. */
export const texts = (name: string) => ({
  sub: "Follow",
  shares: "Shares",
  followers: "Followers",
  stpreal: "Verified",
  stpdev: `${name} developer`,
  stpmoderator: "Moderator",
  stpshark: "High reputation",
  settings: "Manage",
  blocked: "Blocked",
  block: "Block",
  startchat: "Chat",
  e13131: "You have blocked this user",
  unblock: "Unblock",
  e13021: "Show more",
});

/**
 * The key settings reads "Manage" here, while rsettings in the account texts reads "Settings".
 * Both end up in one interface, so neither can take the other's key without replacing its text.
 */
declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
