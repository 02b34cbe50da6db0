/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "닫기",
  daccept: "수락",
  dcancel: "취소",
  ucancel: "취소",
  okay: "확인",
  dyes: "예",
  dno: "아니요",
  yes: "예",
  no: "아니요",
  donotshowagain: "다시 표시 안 함",
  clearField: "지우기",
  save: "저장",
  delete: "삭제",
  add: "추가",
  back: "이전",
  next: "다음",
  more: "더 보기",
  copy: "복사",
  cancel: "취소",
  all: "전체",

  // Waiting
  loading: "불러오는 중",
  idle: "잠시만 기다려 주세요",

  // Times
  timeAt: ({ day, time }) => `${day} ${time}`,
  labelled: ({ label, value }) => `${label}: ${value}`,
});
