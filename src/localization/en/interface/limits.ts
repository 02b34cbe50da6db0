/** What an account may still do, and what would give it more. */
export const texts = (name: string) => ({
  limitsHint: "They fill up again within a day",
  limitLeft: ({ left, most }: { left: number; most: number }) => `${left} of ${most} left`,
  limitsUsed: "You have used up some of your limits",
  limitsLow: "Some of your limits are running out",
  moreWithCoins: "With 10 ZELT in your account you can do more",
  moreWithReputation: "With a reputation of 100 you can do more",
  moreWithTrial: "You can do more once people with a high reputation have rated your posts",
  moreInApplication: `The ${name} application asks for fewer coins and less reputation`,

  // Invitations
  invitesToChat: `invites you to a chat on ${name}`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
