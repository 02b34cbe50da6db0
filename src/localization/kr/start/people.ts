/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  sub: "팔로우",
  shares: "게시물",
  followers: "팔로워",
  stpreal: "인증됨",
  stpdev: `${name} 개발자`,
  stpmoderator: "운영자",
  stpshark: "높은 평판",
  settings: "관리",
  blocked: "차단됨",
  block: "차단",
  startchat: "채팅",
  e13131: "회원님이 차단한 사용자입니다",
  unblock: "차단 해제",
  e13021: "더 보기",
});
