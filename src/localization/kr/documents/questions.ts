/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Builds the Korean questions and answers about buying ZELT, as one group whose array order is the
 * reading order. The ids don't run in sequence, since buy-zelt23 stands between buy-zelt1 and
 * buy-zelt3, so they can't be used for sorting. Answers are markup with the network's name filled
 * in; questions are plain strings. Calls to e with the keys "buy" and "wrecieve" fill the quoted
 * labels, so those keys must keep their exact spelling.
 */
const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "ZELT 구매 방법",
      group: [
        {
          id: "buy-zelt1",
          q: "ZELT는 어디에서 살 수 있나요?",
          a: markup`<p>${name}의 다른 사용자에게 돈을 내고 사거나, 지갑에서 다른 암호화폐로 살 수 있습니다. 지갑에서 “${e("buy")}”를 누르세요.</p>`,
        },
        {
          id: "buy-zelt23",
          q: "판매자는 어떻게 찾나요?",
          a: markup`<p>마켓의 제안과 그 제안을 쓴 사람을 살펴보세요. 평판이 좋고 오래 활동한 사람을 고르세요.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "먼저 무엇을 이야기하나요?",
          a: markup`<p>가격, 지불 방법, 누가 먼저 보낼지를 정하세요. 채팅으로 판매자에게 연락하고, 합의한 내용을 채팅에 남겨 두세요.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "판매자에게 무엇을 알려 줘야 하나요?",
          a: markup`<p>회원님의 주소만 알려 주면 됩니다. 주소는 지갑의 “${e("wrecieve")}”에 있습니다. 열두 단어는 누구에게도 알려 주지 마세요. 계정을 여는 열쇠입니다.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "코인은 언제 도착하나요?",
          a: markup`<p>보통 판매자가 보낸 뒤 몇 분 안에 도착합니다. 지갑에 저절로 표시됩니다.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "문제가 생기면 어떻게 하나요?",
          a: markup`<p>보낸 돈은 누구도 되돌릴 수 없습니다. ${name}도 마찬가지입니다. 적은 금액으로 시작하고, 도착한 뒤에 더 구매하세요.</p>`,
        },
      ],
    },
  ],
});

export default questions;
