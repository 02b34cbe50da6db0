/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  errorreload: "Etwas ist schief gelaufen. Bitte laden Sie die Seite neu und versuchen Sie es nochmal.",
  e13230: "Unbekannter Verbindungsfehler",
  id189_1: "Sie wurden abgemeldet. Bitte melden Sie sich wieder an",
});
