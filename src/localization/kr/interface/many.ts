/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Words two ways of sending: one list of "address amount" lines to many receivers, and one sum
 * split into many pieces. Both have texts for payments that are still waiting or whose outcome is
 * unclear, where sending again could pay twice.
 */
export const texts = (): Catalogue => ({
  manyTitle: "여러 명에게 보내기",
  manyReceivers: "받는 사람",
  manyReceiversExample: "주소 금액\n주소 금액",
  manyMessage: "메시지",
  manyMessageExample: "예: a:donate",
  manyEmpty: "목록이 비어 있습니다",
  manyCount: (count) => `주소 ${count}개`,
  manySkipped: (lines) => `“주소 금액” 형식이 아닌 줄은 제외했습니다(줄 번호: ${lines})`,
  // The total brings its own unit, and the fixed "를" needs it to end in a vowel sound, as "12
  // ZELT" does.
  manyQuestion: ({ total, count }) => `주소 ${count}개로 총 ${total}를 보내시겠습니까?`,
  // The two counts are turned into strings before they enter the markup; the total goes in as it
  // comes.
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`중요! 거래가 <b>${String(groups)}</b>건으로 나뉩니다. 주소 ${String(count)}개로 총 ${total}를 보내시겠습니까?`,
  manyFee: (fee) => `수수료 ${fee}는 금액에서 차감됩니다.`,
  manyUnpaid: (count) => `주소 ${count}개는 아무것도 받지 못했으며 아직 목록에 있습니다.`,
  manyDone: "보낸 내역",
  manyWaits: "대기 중이며 자동으로 전송됩니다",
  manyUnclear: "이미 도착했을 수 있습니다. 다시 보내지 마세요",
  splitTitle: "나누어 보내기",
  splitKey: "개인 키",
  splitKeyHint: "비워 두면 회원님의 계정에서 코인이 나갑니다",
  splitKeyWrong: "개인 키가 아닙니다",
  splitOutputs: "나눌 개수",
  splitMessage: "내 메시지",
  splitOwn: "현재 계정에서 코인을 보내시겠습니까?",
  splitOwnNo: "아니요, 취소",
  splitNoReceiver: "받는 사람 주소를 입력하세요",
  splitNoAmount: "금액을 입력하세요",
  splitTooSmall: "금액을 그렇게 많이 나눌 수 없습니다",
  splitPieces: "나눈 개수",
  splitStay:
    "그때까지 이 창을 열어 두세요. 키는 저장되지 않습니다. 창을 닫으면 여기에서 키를 다시 사용할 때 송금이 계속됩니다",
  splitSignIn: "이 키로 이 주소에 보낸 이전 송금이 아직 처리되지 않았습니다. 계속하려면 이 키로 로그인하세요",
  splitEarlier: "이전 송금",
  splitEarlierOnly: "방금 입력하신 내용은 보내지 않았습니다",
  splitDone: "완료되었습니다!",
});
