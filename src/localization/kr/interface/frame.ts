/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "다른 사이트",
  anotherSiteCaption: "이 링크는 저희 사이트가 아닌 곳으로 이어집니다:",
  anotherSiteDisc: `그곳의 내용은 ${name} 제작진이 책임지지 않습니다. 잘 모르는 사이트에는 개인 정보를 입력하지 마세요.`,
  openOriginal: "원본 열기",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name}에서 동영상을 재생하고 있습니다`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name}에서 동영상을 업로드하고 있습니다`,

  // Phrases in the middle of others
  etc: "등",
  e13120: "앱",
  e13196: "시간이 조금 걸릴 수 있습니다",
  с: "소요 시간",
  openin: "열기",
  e404: "오류 404",
  e404e: "페이지를 찾을 수 없습니다. 메인 페이지로 돌아가세요",

  // Pages that are not there, or not yet
  page404Title: "페이지를 찾을 수 없습니다",
  page404Text: "링크가 오래되었거나 주소에서 글자가 빠졌을 수 있습니다.",
  page404Home: "홈으로 가기",

  // The server has another release than the page that is open
  newerRelease: "새 버전이 나왔습니다. 계속하려면 불러오세요",
  newerReleaseLoad: "불러오기",

  // Ways to the makers' own pages
  aboutmenu: "더 알아보기",
  aboutus: "소개",
  howItWorks: "작동 방식",
  insteadOf: "대신 쓰기:",
  alternativeTo: "다음의 대안…",
});
