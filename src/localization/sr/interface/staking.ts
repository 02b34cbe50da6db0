/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Цена Zeltcoin-а",
  stakingHistory: "Цена у америчким доларима",
  stakingSince: (change) => `${change} од последње промене`,
  stakingTitle: "Калкулатор стејкинга",
  stakingAmount: "Новчићи у вашем чвору",
  stakingNow: "Сада",
  staking6m: "6 месеци",
  staking1y: "1 година",
  stakingEstimate: "Рачунато према ономе што сви чворови заједно сада имају. То нико не може да обећа",
  stakingAssumes: "Рачуна се да зарада остаје у чвору",
  stakingFold: "Сакриј калкулатор",
  stakingUnfold: "Прикажи калкулатор",
  stakingEarn: "Зарађуј уз чвор",
});
