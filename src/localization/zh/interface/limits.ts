/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  limitsHint: "一天之内会重新补满",
  limitLeft: ({ left, most }) => `剩余 ${left} / ${most}`,
  limitsUsed: "您的部分限额已经用完",
  limitsLow: "您的部分限额快用完了",
  moreWithCoins: "账户中有 10 ZELT，限额就会提高",
  moreWithReputation: "信誉达到 100，限额就会提高",
  moreWithTrial: "信誉高的用户给您的帖子评分后，限额就会提高",
  moreInApplication: `在 ${name} 应用中，需要的币和信誉都更少`,

  // Invitations
  invitesToChat: `邀请您在 ${name} 上聊天`,
});
