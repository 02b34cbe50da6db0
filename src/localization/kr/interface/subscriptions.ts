/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Words paid subscriptions from both sides. Authors set, change or drop a price; readers choose a
 * period, confirm, pay, and then see how long it lasts. The options ending in `_p` are for paying
 * just the difference, when part of the sum has already been sent. Dates and amounts arrive ready
 * for display.
 */
export const texts = (): Catalogue => ({
  managePaidSubscription: "프리미엄 구독",
  paidsubscription_condition_caption: "프리미엄 구독 설정",
  paidsubscription_condition_text:
    "채널의 프리미엄 구독 가격을 정하면 회원님을 후원하는 사용자만 볼 수 있는 게시물을 올릴 수 있습니다. 사용자가 콘텐츠를 보려면 그 기간에 보낸 금액이 회원님이 정한 금액 이상이어야 합니다.",
  paidsubscription_condition_hyvalue: "6개월 동안",
  paidsubscription_condition_yvalue: "연간",
  paidsubscription_condition_value: "월간 프리미엄 구독 비용",
  paidsubscription_removecondition: "프리미엄 구독 해제",
  paidsubscription_removecondition_question:
    "회원님의 프리미엄 구독을 정말 해제하시겠습니까? 해제하면 회원님을 팔로우하는 모든 사용자가 회원님의 게시물을 볼 수 있습니다.",
  paidsubscription_addcondition: "프리미엄 구독 조건 추가",
  paidsubscription_updatecondition: "프리미엄 구독 조건 업데이트",
  paidsubscription_updatecondition_question:
    "프리미엄 구독 가격을 정말 업데이트하시겠습니까? 이전 게시물을 보는 조건도 함께 바뀝니다.",
  paidsubscription_updatecondition_success:
    "프리미엄 구독 조건이 변경되었습니다. 변경 사항은 하루 안에 사용자에게 적용됩니다.",
  getpaidsubscription2: "프리미엄 구독자 되기",
  getpaidsubscription3: "프리미엄 구독 연장",
  getpaidsubscription_text: "프리미엄 구독으로 작성자의 모든 게시물을 이용하세요!",
  getpaidsubscription_acceptQuestion: "다음 작업을 확인하시겠습니까: ",
  // Completes the confirmation question, which ends in a colon, by naming the transfer. The `name`
  // field is the author's and is renamed `author`, so it isn't taken for the product's name that
  // other catalogues receive as `name`.
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`프리미엄 구독을 위해 <b>${author}</b>님에게 <b>${amount} ZELT</b> 송금`,
  // The second act that can follow the same question; it needs no amount, since following costs
  // nothing in this wording.
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`<b>${author}</b>님 팔로우`,
  getpaidsubscription_option_1m: "1개월 구독 구매",
  getpaidsubscription_option_6m: "6개월 구독 구매",
  getpaidsubscription_option_1y: "1년 구독 구매",
  getpaidsubscription_option_1m_p: "1개월 구독 차액 결제",
  getpaidsubscription_option_6m_p: "6개월 구독 차액 결제",
  getpaidsubscription_option_1y_p: "1년 구독 차액 결제",
  getpaidsubscription_select_option: "프리미엄 구독 결제 옵션을 선택하세요",
  getpaidsubscription_option_p: (date) => `구독은 ${date}에 종료되지만, 나중에 더 저렴하게 연장할 수 있습니다.`,
  getPaidSubscription: "프리미엄 구독",
  getpaidsubscription_paidsuccess_text: "프리미엄 구독이 이미 결제되었습니다.",
  // A markup value because the date is bold, unlike `getpaidsubscription_until`, which returns a
  // plain string.
  getpaidsubscription_paidsuccess_until: (date) => markup`<b>${date}</b>까지 구독 결제 완료`,
  getpaidsubscription_paidsuccess_text_relation:
    "프리미엄 구독자용 게시물 이용료는 이미 결제되었습니다. 이제 작성자를 팔로우하기만 하면 됩니다",
  getpaidsubscription_paidsuccess_removecodition_text:
    "작성자가 프리미엄 구독을 해제하여, 작성자를 팔로우하면 누구나 프리미엄 구독자용 게시물을 볼 수 있습니다.",
  getpaidsubscription_until: (date) => `${date}까지`,
  getpaidsubscription_given: "이미 보낸 금액",
  getpaidsubscription_toPay: "결제할 금액",
  // Adds the unit itself, so the amount is the bare number: "15" gives "15 ZELT 결제".
  getpaidsubscription_pay: (amount) => `${amount} ZELT 결제`,
  getpaidsubscription_changed: "그사이 부족한 금액이 바뀌었습니다. 방금은 아무것도 결제되지 않았습니다.",
  getpaidsubscription_ends: "구독은 저절로 끝나며, 나중에 자동으로 결제되지 않습니다.",
  getpaidsubscription_noprice: "이 작성자는 프리미엄 구독을 제공하지 않습니다.",
});
