/** The coin's price, and what coins grow to in a node. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  stakingPrice: "Цена Zeltcoin",
  stakingHistory: "Цена в долларах США",
  stakingSince: (change) => `${change} с прошлого изменения`,
  stakingTitle: "Калькулятор стейкинга",
  stakingAmount: "Монеты в вашей ноде",
  stakingNow: "Сейчас",
  staking6m: "6 месяцев",
  staking1y: "1 год",
  stakingEstimate: "Рассчитано по тому, сколько монет сейчас во всех нодах. Обещать этого никто не может",
  stakingAssumes: "Расчет исходит из того, что заработанное остается в ноде",
  stakingFold: "Скрыть калькулятор",
  stakingUnfold: "Показать калькулятор",
  stakingEarn: "Зарабатывать с нодой",
});
