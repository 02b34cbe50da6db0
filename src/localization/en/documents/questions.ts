/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";
import type { QuestionGroup } from "../../questions";

declare module "../../documents" {
  interface Documents {
    readonly questions: { readonly groups: readonly QuestionGroup[] };
  }
}

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "How to buy ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Where can I buy ZELT?",
          a: markup`<p>From other people on ${name}, who take money for it, or in your wallet with another cryptocurrency: press “${e("buy")}” there.</p>`,
        },
        {
          id: "buy-zelt23",
          q: "How do I find a seller?",
          a: markup`<p>Look at the offers in the market, and at who has written them. Choose somebody with a good reputation who has been here for a while.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "What do we talk about first?",
          a: markup`<p>The price, how you pay, and who goes first. Write to the seller in the chat, and keep what you have agreed on there.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "What does the seller need from me?",
          a: markup`<p>Only your address. It stands in your wallet under “${e("wrecieve")}”. Never give anybody your twelve words: they open your account.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "When do the coins arrive?",
          a: markup`<p>Usually within a few minutes after the seller has sent them. Your wallet shows them by itself.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "What if something goes wrong?",
          a: markup`<p>Nobody can bring a payment back, not even ${name}. So begin with a small amount, and buy more when it has arrived.</p>`,
        },
      ],
    },
  ],
});

export default questions;
