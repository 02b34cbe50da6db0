/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  close: "Schließen",
  daccept: "Akzeptieren und fortfahren",
  dcancel: "Abbrechen",
  ucancel: "Abbrechen",
  okay: "Okay",
  dyes: "Ja",
  dno: "Nein",
  donotshowagain: "Nicht mehr anzeigen",
  timeAt: ({ day, time }) => `${day}, ${time}`,
});
