/** Pages of authors: who they are, what they have written, whom they follow. */
export const texts = () => ({
  shareAuthor: "Share this author",
  authorSince: (date: string) => `Here since ${date}`,
  authorFollowers: (count: number) => (count === 1 ? "follower" : "followers"),
  authorFollows: (_count: number) => "following",
  authorReputation: "reputation",
  authorSections: (name: string) => `Posts of ${name}`,
  moreAboutAuthor: (name: string) => `More about ${name}`,
  sendCoinsTo: (name: string) => `Send coins to ${name}`,
  chatWith: (name: string) => `Chat with ${name}`,
  changeCover: "Change the cover",
  copyName: "Copy the name",
  copyAddress: "Copy the address",
  addressLabel: "Address",
  openExplorer: "Show it in the block explorer",
  searchClose: "Close the search",
  authorFailed: "We couldn't load this page. Please check your connection and try again",
  monthlyPrice: (amount: string) => `${amount} ZELT a month`,
  authorContents: "Contents",
  postOf: ({ number, all }: { number: number; all: number }) => `${number} of ${all}`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
