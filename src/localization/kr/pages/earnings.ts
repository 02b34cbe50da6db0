/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

/**
 * Explains earning by writing in the order a reader would ask: where the money comes from, who may
 * take part, how it is paid out, how a share is worked out, and how to raise it. The factory takes
 * no argument, so the product's name stands in the sentences themselves. The weekly payout appears
 * in both the withdrawal and the calculation texts, which have to agree.
 */
export const texts = (): Catalogue => ({
  monet_title: "Corvella에 글을 쓰고 수익을 얻으세요",
  monet_subtitle: "광고주가 부스트에 지불한 돈을 작성자들이 나눕니다.",
  monet_howworks_title: "작동 방식",
  monet_howworks_text_1:
    "광고주는 Zeltcoin을 사서 Corvella에서 자신의 게시물을 부스트합니다. 그 일부는 사람들이 읽고 평가하고 이야기하는 게시물의 작성자에게 돌아갑니다. 광고주와 노드 운영자는 웹사이트에서 더 자세히 알아볼 수 있습니다.",
  monet_participation_title: "참여할 수 있는 사람",
  monet_participation_text_1: "직접 쓴 게시물로 솔직한 평가와 댓글을 받는 사람이면 누구나 참여할 수 있습니다.",
  monet_participation_text_2:
    "Corvella에서 프로필을 열고 수익 창출을 선택해 켜세요. 궁금한 점이 있으면 지원팀에 문의하세요.",
  monet_participation_text_3: "규칙을 어긴 게시물은 수익을 얻지 못합니다.",
  monet_monet_withdrawal_title: "수익을 받는 방법",
  monet_monet_withdrawal_text_1:
    "수익은 매주 회원님의 지갑으로 들어옵니다. 그대로 두거나, 부스트에 쓰거나, 환전할 수 있습니다. 빠진 금액이 있으면 지원팀에 문의하세요.",
  monet_calculation_title: "지급액을 계산하는 방법",
  monet_calculation_text1:
    "한 주 동안 평판이 좋은 사람들이 회원님의 게시물에 남긴 평가와 댓글을 세어 모든 작성자의 것과 비교합니다.",
  monet_increaseearnings_title: "수익을 늘리는 방법",
  monet_increaseearnings_text1: "잘 아는 내용을 꾸준히 쓰세요.",
  monet_increaseearnings_text2: "게시물에 댓글을 단 사람들에게 답글을 쓰세요.",
  monet_increaseearnings_text3: "Corvella에 쓴 게시물을 추천 링크와 함께 다른 사이트에 공유하세요.",
  monet_footer_1: "Corvella에 글을 쓰고 Zeltcoin을 버세요",
  monet_signup: "Corvella에 가입하기",
  monet_footer_2: "궁금한 점이 있으신가요? 지원팀에 문의하세요.",
});
