/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "네트워크에 연결하는 중…",
  splashNetFinding: "프록시를 찾는 중…",
  splashNetConnected: "연결됨",
  splashNetFailed: "연결하지 못했습니다",
  splashTorStarting: "Tor를 시작하는 중…",
  splashTorConnected: "Tor에 연결되었습니다",
  splashTorFailed: "Tor에 연결하지 못했습니다",
  localNodeProxy: "로컬 노드 프록시",
  torusing_directProxy: "내장 프록시",
  connecting: "연결 중",

  // Menus and footer
  signinmenu: "로그인",
  signupmenu: "가입",
  footerLanguage: "언어",
  skipToContent: "본문으로 건너뛰기",
  tothetop: "맨 위로",
  getApplication: `${name} 앱 받기`,

  // Windows and menus, for those who hear them
  wndHide: "최소화",
  wndShow: "다시 열기",
  wndExpand: "전체 크기로 열기",
  wndPlace: "다른 모서리로 옮기기",
  menu: "메뉴",
});
