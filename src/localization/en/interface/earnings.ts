/** What authors earn and advertisers spend. */
export const texts = () => ({
  earnings: "Earnings",
  earnings2: "Your earnings",
  amountLottery: "Rewards",
  amountDonation: "Donations",
  amountTransfer: "Transfers",
  monetization_Period: "Period",
  monetization_Publications: "Publications",
  monetization_Ratings: "Ratings",
  monetization_Comments: "Comments",
  monetization_Reward: "Reward",
  monetization_start: "Start monetization program",
  monetization_Monetization: "Monetization",
  monetization_enable: "Enable monetization",
  monetization_monetizationText: "Enable monetization and earn income every week",
  monetization_disable: "Disable the program",
  monetization_disable_question: "Are you sure you want to stop participating in the monetization program?",
  monetization_exchange: "Exchange zeltcoin",
  monetization_buychat: "Contact via chat",
  monetization_disable_time: "You will be disconnected from the monetization program within twenty minutes.",
  advertising_Period: "Period",
  advertising_Publications: "Publications",
  advertising_Boostscount: "Boosts",
  advertising_Ratings: "Ratings",
  advertising_Comments: "Comments",
  advertising_Amount: "Spent",
  advertising_Advertising: "Advertising",
  advertising_exchange: "Buy cryptocurrency",
  advertising_buychat: "Contact via chat",
  advertising_Date: "Date",
  grouping: "Group by",
  groupBy_shares: "shares",
  groupBy_months: "months",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
