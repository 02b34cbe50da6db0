/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "신고",
  askdefaultapplink: (app) => `이 링크를 ${app} 미니 앱에서 열까요?`,
  nomoreaskdefaultapplink: (app) => `${app.scope} 링크를 항상 ${app.name} 미니 앱에서 열기`,
  redirectminiappsuccess: (app) => `${app} 미니 앱에서 링크를 열었습니다`,
});
