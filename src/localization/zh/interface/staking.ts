/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Zeltcoin 价格",
  stakingHistory: "美元价格",
  stakingSince: (change) => `较上次变动 ${change}`,
  stakingTitle: "质押计算器",
  stakingAmount: "您节点中的币",
  stakingNow: "现在",
  staking6m: "6 个月",
  staking1y: "1 年",
  stakingEstimate: "按目前所有节点持有的币总量估算，谁也无法保证",
  stakingAssumes: "假设您赚到的币留在节点里",
  stakingFold: "收起计算器",
  stakingUnfold: "显示计算器",
  stakingEarn: "用节点赚取收益",
});
