/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "举报",
  askdefaultapplink: (app) => `要在 ${app} 小程序中打开此链接吗？`,
  nomoreaskdefaultapplink: (app) => `始终在 ${app.name} 小程序中打开 ${app.scope} 链接`,
  redirectminiappsuccess: (app) => `已在 ${app} 小程序中打开链接`,
});
