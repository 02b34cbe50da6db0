/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  reportminiapp: "Denunciar",
  askdefaultapplink: (app) => `¿Abrir este enlace en la miniaplicación ${app}?`,
  nomoreaskdefaultapplink: (app) => `Abrir siempre los enlaces de ${app.scope} en la miniaplicación ${app.name}`,
  redirectminiappsuccess: (app) => `Enlace abierto en la miniaplicación ${app}`,
});
