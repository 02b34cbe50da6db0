/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

/**
 * Words the way from a low rating or a complaint to the jury's verdict. The first part lists the
 * banned kinds of content that justify one or two stars and asks for confirmation; the second asks
 * jurors about a post, a comment, a person or a collection. `name` is followed by "에" or "의",
 * which don't change with the last sound, so no particle has to be chosen here.
 */
export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "지금은 금지된 콘텐츠에만 별 1개나 2개를 줄 수 있습니다:",
  lowstar_reason_1: "선정적이거나 음란한 내용",
  lowstar_reason_2: "아동 착취",
  lowstar_reason_3: "직접적인 폭력 위협",
  lowstar_reason_4: "불법 마약",
  lowstar_reason_5: "저작권을 침해하는 콘텐츠",
  lowstar_reason_6: "스팸",
  lowstar2: "다른 이유로 별 1개나 2개를 주지 마세요.",
  lowstar3: "그저 마음에 들지 않는 게시물이라면 지나치거나 작성자를 차단하세요.",
  lowstaragree: "이 게시물에 위와 같은 금지된 콘텐츠가 있음을 확인합니다",
  e13148: "이 게시물을 신고하시겠습니까?",
  lcomlaindialog: "이 게시물을 정말 신고하시겠습니까?",
  complain_success: "신고가 접수되었습니다",

  // The jury
  juryQuestionPost: `다음 이유로 이 게시물이 ${name}에 적합하지 않다는 것을 확인하시겠습니까`,
  juryQuestionComment: `다음 이유로 이 댓글이 ${name}에 적합하지 않다는 것을 확인하시겠습니까`,
  juryQuestionUser: `다음 이유로 이 사용자가 ${name}의 규칙을 위반하고 있다는 것을 확인하시겠습니까`,
  juryvote_success: "투표가 성공적으로 제출되었습니다",
  juryconfirm: "결정을 확인하시겠습니까?",
  juryCaptionPost: `이 게시물이 ${name}의 콘텐츠 게시 규칙을 위반하나요?`,
  juryCaptionComment: `이 댓글이 ${name}의 콘텐츠 게시 규칙을 위반하나요?`,
  juryCaptionUser: `이 사용자 프로필이 ${name}의 콘텐츠 게시 규칙을 위반하나요?`,
  juryCaptionCollection: `이 컬렉션(제목, 설명, 표지)이 ${name}의 콘텐츠 게시 규칙을 위반하나요?`,
  juryCaptionReason: "사유",
  juryYes: "예, 위반합니다",
  juryNo: "아니요, 위반하지 않습니다",
  juryEmpty: "지금은 판단할 사안이 없습니다",
  sysmodcrv: "Corvella 콘텐츠 관리 시스템",
});
