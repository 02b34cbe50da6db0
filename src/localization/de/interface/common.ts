/** Words that many screens use, but not the first. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "OK",
  dsa: "Nicht mehr anzeigen",
  dontShowAgain: "Nicht mehr anzeigen",
  dcode: "Code",
  dcopyToClipboard: "In die Zwischenablage kopieren",
  dwarning: "Warnung",
  dyesclose: "Ja, schließen",
  remove: "Entfernen",
  continue: "weiter",
  showmore: "Mehr anzeigen",
  showall: "Alle anzeigen",
  successcopied: "Text wurde erfolgreich kopiert",
  urlsuccesscopied: "Link kopiert",

  // Waiting
  pleasewait: "Bitte warten",

  // Times
  fewseconds: "Vor ein paar Sekunden",
  oneminute: "Vor einer Minute",
  minutes: (count) => `Vor ${count} Minuten`,
  tenminutes: "Vor zehn Minuten",
  halfanhour: "Vor einer halben Stunde",
  anhour: "Vor einer Stunde",
  today: "Heute um",
});
