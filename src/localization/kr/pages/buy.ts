/** The page that says where to buy coins. */
import type { Catalogue } from "../../texts";

/**
 * Words the page on buying coins: by exchange, by card, with other cryptocurrency, or from another
 * member. The last way carries the warning that nobody can get the money back if a seller breaks a
 * promise.
 */
export const texts = (name: string): Catalogue => ({
  howtobuy_c1: "ZELT",
  howtobuy_c2: "구매 방법",
  howtobuy_c3: "암호화폐 거래소",
  howtobuy_c4: "Visa/Mastercard로 구매",
  howtobuy_c5: "암호화폐로 ZELT 구매",
  howtobuy_c6: `${name}의 다른 사용자에게서 ZELT 구매`,
  howtobuy_c7: "카드를 받는 판매자도 있습니다. 판매자의 게시물에서 확인하세요.",
  howtobuy_c8: "평판이 좋은 판매자를 고르세요. 판매자가 약속을 지키지 않아도 돈을 되찾아 줄 수 있는 사람은 없습니다.",
  howtobuy_c9: "그런 다음 채팅으로 이동하여 교환 조건을 상의하세요",
  howtobuy_c10: "개인 판매자 찾기",
  howtobuy_c11: "일부 국가의 카드는 사용하지 못할 수 있습니다.",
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
