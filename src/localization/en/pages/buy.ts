/** The page that says where to buy coins. */
export const texts = (name: string) => ({
  howtobuy_c1: "How To Buy",
  howtobuy_c2: "ZELT",
  howtobuy_c3: "Cryptocurrency Exchanges",
  howtobuy_c4: "Buying For A Visa/Mastercard",
  howtobuy_c5: "Buying ZELT with cryptocurrency",
  howtobuy_c6: `Buying ZELT from other people on ${name}`,
  howtobuy_c7: "Some sellers take cards. They say so in their posts.",
  howtobuy_c8:
    "Choose a seller with a good reputation. Nobody can bring your money back if a seller doesn't keep their word.",
  howtobuy_c9: "Next, go to the chat and discuss the terms of the exchange",
  howtobuy_c10: "Find peer-to-peer Sellers",
  howtobuy_c11: "Cards of some countries may not work.",
  howtobuy_c12: "",
  howtobuy_c13: "",
  howtobuy_c14: "",
  howtobuy_c15: "",
  howtobuy_c16: "",
  howtobuy_c17: "",
  howtobuy_c18: "",
  howtobuy_c19: "",
  howtobuy_c20: "",
});

/**
 * Adds this page's keys to the shared English interface, which the other text files extend in the
 * same way. TypeScript merges such declarations, so a key written above is known wherever English
 * is used, with no list to keep by hand. The keys from howtobuy_c12 to howtobuy_c20 may stay empty
 * because the English test names them as exceptions; an empty howtobuy_c21 would make that test
 * fail.
 */
declare module "../../texts" {
  // The members come from what the function returns, so removing a key above also removes it from
  // the type, and code that still asks for it by that key stops compiling.
  interface English extends ReturnType<typeof texts> {}
}
