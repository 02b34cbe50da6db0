/** Buying coins, and paying for them in another currency. */
import { counting } from "../../plural";

const counted = counting("en");

export const texts = () => ({
  // Buying coins
  buyforcrypto: "Buy with another cryptocurrency",
  buywithcreditcard: "Buy with a card",
  buylogo: "Buy Zeltcoin (ZELT)",
  buypeertopeer: "Buy from other people",
  buy: "Buy",
  stakelogo: "Stake WZELT",
  stakewrap: "Wrap ZELT",
  zelt_stake_info: "WZELT is ZELT in the form of an Ethereum token. You need a browser wallet such as Metamask.",
  stakewzelt: "Stake WZELT",
  zelt_application_info: "Buy ZELT in a payment mini-app",
  buyswipelux: "Buy with a payment mini-app",
  buycard: "Buy with a card",
  buyusers: "Buy from other people",
  buyviacrypto: "Buy with another cryptocurrency",
  buyzeltexchnage: "Buy on an exchange",
  buyzeltexchnage_info: "Pay with another cryptocurrency or a card",
  buyzeltexchnagep2p: "Buy from other people",
  howToBuy: "How to buy ZELT",
  zelt_commerce_tag_share_error:
    "The tag “zelt_commerce” can only stand alone, and a post with it can't hold videos or pictures",
  zelt_commerce_info: "Any peer-to-peer ZELT transactions are not moderated and at your own risk.",
  e13181: "We couldn't create the offer. Please try again",
  e13197: "Get coins",

  // Paying in another currency
  notselected: "Not selected",
  donation: "Donation",
  e13074: (minutes: number) =>
    `Awaiting funds. The address is valid for ${counted(minutes, { one: "minute", other: "minutes" })}`,
  e13075: "The time for this payment is over",
  reactivate: "Reactivate",
  e13076: "Scan this code to pay",
  e13204: "Address for your ZELT",
  e13205: "Options",
  e13206: "You get",
  e13207: "You send",
  e13208: "Available",
  e13209: "Buy with another cryptocurrency",
  e13210: "New payment",
  e13211: "Please fill in these fields",
  amount: "Amount",
  label: "Label",
  message: "Message",
  copylink: "Copy link",
  e13212: "Create a QR code",
  e13213: "Receiver's address",
  process: "Next",
  source: "From",
  yourmessage: "Your message",
  e13214: "Amount of ZELT",
  currency: "Currency",
  e13215: "Choose a currency",
  e13216: "Current currency",
  e13217: "The time for this payment is over.",
  e13218: "Waiting for the network to confirm",
  e13219: "Sending your ZELT",
  e13220: "Your ZELT have arrived",
  e13221: "Do you want to delete the record of this payment? The payment itself can't be stopped.",
  e13198: "Expected waiting time",
  dealList: "List of deals",
  dealOpen: "Deal",
  dealUpdate: "Check again",
  dealError: (number: string) => `Something went wrong. Please reload page and try again (error: ${number})`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
