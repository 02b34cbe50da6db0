/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Supplies the labels of the boost dialog and of the boost history with its columns, badges and
 * summary line. Most entries are fixed strings; the probability sentence and the summary are built
 * from arguments.
 */
export const texts = (): Catalogue => ({
  boost: "부스트",
  enterTheAmount: "금액을 입력하세요",
  probability: "확률",
  // Goes through `markup` because the sentence carries bold tags. The 1 day and the top 30 are
  // written into the text, so a change of either rule has to be made here too.
  probabilitytext: (language) =>
    markup`게시물이 약 <b>1</b>일 동안 <b>${language}</b> 언어 피드의 상위 <b>30</b>개 게시물에 나타날 확률`,
  probabilitytexterror: "노출 확률을 계산할 수 없습니다",
  reachtexterror: "도달 범위를 계산할 수 없습니다",
  boostlabel: "Corvella에서 광고하는 방법",
  boosts_title: "부스트",
  boosts_both: "모두",
  boosts_sent: "보냄",
  boosts_received: "받음",
  boosts_sent_badge: "보냄",
  boosts_received_badge: "받음",
  boosts_date: "날짜",
  boosts_direction: "유형",
  boosts_amount: "금액",
  boosts_amount_loaded: "불러온 금액",
  boosts_participants: "참여자",
  boosts_booster: "부스터",
  boosts_contentauthor: "작성자",
  boosts_content: "콘텐츠",
  boosts_transaction: "거래",
  boosts_height: "높이",
  boosts_loaded: "불러옴",
  boosts_empty: "부스트가 없습니다",
  boosts_error: "부스트 기록을 사용할 수 없습니다",
  boosts_loadmore: "더 불러오기",
  boosts_me: "나",
  boosts_show: "보기",
  boosts_txcopied: "거래가 복사되었습니다",
  // Both defaults matter: called with nothing, or with `{}`, it still gives "부스트 0회 · 0 ZELT".
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) => `부스트 ${count}회 · ${amount} ZELT`,
  boostReaders: "독자",
  boostSpent: "이 코인은 어떤 경우에도 소모됩니다. 아무도 받지 않으며 돌려받을 수 없습니다.",
  boostHow: "확률 계산 방법",
  boostHowText:
    "내 부스트와 게시물에 이미 있는 부스트의 합에 3을 곱하고, 이 언어의 다른 모든 게시물의 부스트로 나눕니다. 다른 사람들도 부스트하므로 바뀔 수 있습니다.",
});
