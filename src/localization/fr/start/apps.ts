/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "Signaler",
  askdefaultapplink: (app) => `Ouvrir ce lien dans la mini-application ${app} ?`,
  nomoreaskdefaultapplink: (app) => `Toujours ouvrir les liens ${app.scope} dans la mini-application ${app.name}`,
  redirectminiappsuccess: (app) => `Lien ouvert dans la mini-application ${app}`,
});
