/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Zeltcoin 가격",
  stakingHistory: "미국 달러 가격",
  stakingSince: (change) => `마지막 변동 이후 ${change}`,
  stakingTitle: "스테이킹 계산기",
  stakingAmount: "내 노드의 코인",
  stakingNow: "지금",
  staking6m: "6개월",
  staking1y: "1년",
  stakingEstimate: "현재 모든 노드가 가진 코인으로 계산한 값입니다. 아무도 보장할 수 없습니다",
  stakingAssumes: "번 코인을 노드에 그대로 두는 것으로 계산합니다",
  stakingFold: "계산기 숨기기",
  stakingUnfold: "계산기 보기",
  stakingEarn: "노드로 벌기",
});
