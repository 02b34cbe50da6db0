/** Words that many screens use, but not the first. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "확인",
  dsa: "다시 표시 안 함",
  dontShowAgain: "다시 표시 안 함",
  dcode: "코드",
  dcopyToClipboard: "클립보드에 복사",
  dwarning: "경고",
  dyesclose: "예, 닫기",
  remove: "삭제",
  continue: "계속",
  showmore: "더 보기",
  showall: "모두 보기",
  successcopied: "텍스트가 복사되었습니다",
  urlsuccesscopied: "링크가 복사되었습니다",

  // Waiting
  pleasewait: "기다려 주세요",

  // Times
  fewseconds: "몇 초 전",
  oneminute: "1분 전",
  minutes: (count) => `${count}분 전`,
  tenminutes: "10분 전",
  halfanhour: "30분 전",
  anhour: "1시간 전",
  today: "오늘",

  // What has happened to an account or to a request
  pleaseTryAgain: "문제가 발생했습니다. 다시 시도하세요",
  id189_1: "로그아웃되었습니다. 다시 로그인하세요",
  e13229: "잘못된 개인 키",
  lockedaccount: "신고 또는 배심원의 결정으로 회원님의 계정이 차단되었습니다",
});
