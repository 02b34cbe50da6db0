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

  // What has happened to an account or to a request
  pleaseTryAgain: "Etwas ist schiefgelaufen. Bitte versuchen Sie es erneut",
  id189_1: "Sie wurden abgemeldet. Bitte melden Sie sich wieder an",
  e13229: "Ungültiger privater Schlüssel",
  lockedaccount: "Ihr Konto ist gesperrt, weil es gemeldet wurde oder weil die Jury so entschieden hat",
});
