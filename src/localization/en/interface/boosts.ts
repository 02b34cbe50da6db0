/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";

const counted = counting("en");

export const texts = () => ({
  boost: "Boost",
  enterTheAmount: "Enter the amount",
  probability: "Probability",
  probabilitytext: (language: string) =>
    markup`Probability that a post will appear among the first <b>30</b> posts in the feed by language <b>${language}</b> for approximately <b>1</b> day`,
  probabilitytexterror: "Unable to calculate promotion probability",
  reachtexterror: "Unable to calculate reach",
  boostlabel: "How to advertise on Corvella",
  boosts_title: "Boosts",
  boosts_both: "Both",
  boosts_sent: "Sent",
  boosts_received: "Received",
  boosts_sent_badge: "Sent",
  boosts_received_badge: "Received",
  boosts_date: "Date",
  boosts_direction: "Type",
  boosts_amount: "Amount",
  boosts_amount_loaded: "Sum of the boosts shown",
  boosts_participants: "People",
  boosts_booster: "Booster",
  boosts_contentauthor: "Author",
  boosts_content: "Content",
  boosts_transaction: "Transaction",
  boosts_height: "Block",
  boosts_loaded: "Shown",
  boosts_empty: "No boosts found",
  boosts_error: "Boost history is unavailable",
  boosts_loadmore: "Load more",
  boosts_me: "You",
  boosts_show: "Show",
  boosts_txcopied: "Transaction copied",
  boosts_summary_stat: ({ count = 0, amount = "0" }: { count?: number; amount?: string } = {}) =>
    `${counted(count, { one: "boost", other: "boosts" })} · ${amount} ZELT`,
  boostReaders: "Readers",
  boostSpent: "These coins are spent in any case: nobody receives them, and they don't come back.",
  boostHow: "How the chance is counted",
  boostHowText:
    "Your boost, with what the post already has, times three, divided by the boosts of all other posts of this language. Others boost too, so this can change.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
