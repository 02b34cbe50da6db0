/** What an account may still do, and what would give it more. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  limitsHint: "하루 안에 다시 채워집니다",
  limitLeft: ({ left, most }) => `${most}회 중 ${left}회 남음`,
  limitsUsed: "일부 한도를 모두 사용했습니다",
  limitsLow: "일부 한도가 얼마 남지 않았습니다",
  moreWithCoins: "계정에 10 ZELT가 있으면 한도가 늘어납니다",
  moreWithReputation: "평판이 100이 되면 한도가 늘어납니다",
  moreWithTrial: "평판이 높은 사용자들이 회원님의 게시물을 평가하면 한도가 늘어납니다",
  moreInApplication: `${name} 앱에서는 코인과 평판이 더 적어도 됩니다`,

  // Invitations
  invitesToChat: `${name} 채팅에 회원님을 초대합니다`,
});
