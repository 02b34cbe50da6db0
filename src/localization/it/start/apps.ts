/** Links that a mini-app can open. */
import type { Catalogue } from "../../texts";

/**
 * Asks in Italian whether links should open in a mini-app, and confirms when one has.
 */
export const texts = (): Catalogue => ({
  reportminiapp: "Segnala",
  askdefaultapplink: (app) => `Aprire questo link nella mini-app ${app}?`,
  // Takes an object with scope and name, whereas the two entries around it insert app directly and
  // would show a plain object as "[object Object]".
  nomoreaskdefaultapplink: (app) => `Apri sempre i link di ${app.scope} nella mini-app ${app.name}`,
  redirectminiappsuccess: (app) => `Link aperto nella mini-app ${app}`,
});
