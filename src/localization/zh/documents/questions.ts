/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "如何购买 ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "在哪里可以买到 ZELT？",
          a: markup`<p>可以用钱向 ${name} 上的其他用户购买，也可以在钱包里用其他加密货币购买：在那里按“${e("buy")}”。</p>`,
        },
        {
          id: "buy-zelt23",
          q: "怎样找到卖家？",
          a: markup`<p>看看市场上的报价，以及是谁写的。选择信誉好、在这里有一段时间的人。</p>`,
        },
        {
          id: "buy-zelt3",
          q: "先谈什么？",
          a: markup`<p>价格、付款方式，以及谁先付。在聊天中联系卖家，并把谈好的内容留在那里。</p>`,
        },
        {
          id: "buy-zelt4",
          q: "卖家需要我提供什么？",
          a: markup`<p>只需要您的地址。它在钱包的“${e("wrecieve")}”里。绝不要把您的十二个单词告诉任何人：它们能打开您的账户。</p>`,
        },
        {
          id: "buy-zelt5",
          q: "币什么时候到账？",
          a: markup`<p>通常在卖家发送后几分钟内到账。钱包会自动显示。</p>`,
        },
        {
          id: "buy-zelt6",
          q: "如果出了问题怎么办？",
          a: markup`<p>付出的款项谁也无法追回，${name} 也不能。所以请先买一小笔，到账后再多买。</p>`,
        },
      ],
    },
  ],
});

export default questions;
