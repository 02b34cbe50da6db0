/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Fehler",
  errorreload: "Etwas ist schiefgelaufen. Bitte laden Sie die Seite neu und versuchen Sie es erneut",
  tryagain: "Erneut versuchen",
  postWaitConf: "Der Beitrag wartet auf eine Bestätigung in der Blockchain",

  // Errors of the network, by their numbers
  e13230: "Wir erreichen das Netzwerk gerade nicht. Bitte prüfen Sie Ihre Verbindung und versuchen Sie es erneut",
  e13231: "Verbindung verloren",
  e13232: "Keine Verbindung zur Node möglich",
  e2000: "Wir haben keine Antwort bekommen. Bitte prüfen Sie Ihre Verbindung und versuchen Sie es erneut",
  error408: "Es gibt ein Problem mit der Verbindung",
});
