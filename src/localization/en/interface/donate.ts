/** Thanking an author with coins. */
export const texts = (name: string) => ({
  postlabel: "Donations to this address",
  donationlabel: "Donation",
  donationwel: `If you want to thank the author you can use a ${name} transaction`,
  donationwela: `${name} transaction`,
  donationwelan: "or another currency",
  donateTo: (author: string) => `Donate to ${author}`,
  successfullycopiedaddress: "The address was copied",
  thankTheAuthor: "Thank the author",
  encourageAuthor: "Encourage the author",
  donateself: "You can't donate to yourself",
  donated: "donated",
  incoins: "You don't have that many coins",
  yourbalance: "Your balance",
  sumoftransaction: "Sum",
  applydonate: "Apply",
  donatebalancenotenouth: "You do not have enough funds to make a donation",
  e130961: "How much ZELT do you want to send?",
  e130962: "Available balance",
  e130961donate: "How much ZELT do you want to donate?",
  sendToAuthor: "Send to author",
  zeltComment: "ZELT comment",
  liftUpThePost: "Lift up the post",
  giftArrives: "Arrives",
  giftNobody: "Sign in to send coins",
  giftLater: "Nothing is sent yet",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
