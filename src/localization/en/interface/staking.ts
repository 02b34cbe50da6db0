/** The coin's price, and what coins grow to in a node. */
export const texts = () => ({
  stakingPrice: "Price of Zeltcoin",
  stakingHistory: "Price in US dollars",
  stakingSince: (change: string) => `${change} since it last changed`,
  stakingTitle: "Staking calculator",
  stakingAmount: "Coins in your node",
  stakingNow: "Now",
  staking6m: "6 Months",
  staking1y: "1 Year",
  stakingEstimate: "An estimate, based on what all nodes hold right now. Nobody can promise it",
  stakingAssumes: "It assumes that what you earn stays in the node",
  stakingFold: "Hide the calculator",
  stakingUnfold: "Show the calculator",
  stakingEarn: "Earn with a node",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
