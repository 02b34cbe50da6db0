/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "로그인",

  // Sign-up and its key
  rtip1: "열두 단어를 적어 두세요",
  rcontinue: "계속",
  refresh: "새로 고침",
  skip: "건너뛰기",
  registration: "가입",

  // First steps
  welcome: "환영합니다",

  // An account's own pages
  rprofile: "프로필",
  rwallet: "지갑",
  mypage: "내 페이지",
  raccounts: "계정",
  rsettings: "설정",
  profile: "프로필",
  signout: "로그아웃",
  ractivities: "내 활동",
  notifications: "알림",
  reputation: "평판",
});
