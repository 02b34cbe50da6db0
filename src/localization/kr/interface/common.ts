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
});
