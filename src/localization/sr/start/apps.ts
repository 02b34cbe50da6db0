/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "Пријави",
  askdefaultapplink: (app) => `Отворити овај линк у мини-апликацији ${app}?`,
  nomoreaskdefaultapplink: (app) => `Линкове за ${app.scope} увек отварај у мини-апликацији ${app.name}`,
  redirectminiappsuccess: (app) => `Линк је отворен у мини-апликацији ${app}`,
});
