/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "Melden",
  askdefaultapplink: (app) => `Soll dieser Link in der Mini-App ${app} geöffnet werden?`,
  nomoreaskdefaultapplink: (app) => `Links von ${app.scope} immer in der Mini-App ${app.name} öffnen`,
  redirectminiappsuccess: (app) => `Link in der Mini-App ${app} geöffnet`,
});
