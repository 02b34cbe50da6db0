/** The German texts. They say "Sie" to people. */
import type { Catalogue } from "./texts";

/**
 * Builds the German part of the interface texts around one given `name`. Texts without a gap are
 * plain strings; those that need a value at the moment of use are functions, which put it into a
 * finished German sentence. `name` goes in when `de` is called, so with the name "X"
 * `foreground_service_mediaPlayback_text` is already the string "X spielt ein Video ab", and
 * another name needs another call. Values given later, such as a path or an app, go in at each
 * use. The return type `Catalogue` ties the keys to the other languages: translate the values and
 * leave the keys as they are, however odd they look.
 */
export const de = (name: string): Catalogue => ({
  // Buttons that everybody uses
  close: "Schließen",
  daccept: "Akzeptieren und fortfahren",
  dcancel: "Abbrechen",
  ucancel: "Abbrechen",
  okay: "Okay",
  dyes: "Ja",
  dno: "Nein",
  donotshowagain: "Nicht mehr anzeigen",

  // Start
  localNodeProxy: "Proxy des lokalen Knotens",
  torusing_directProxy: "Eingebauter Proxy",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,

  // Something went wrong
  errorreload: "Etwas ist schief gelaufen. Bitte laden Sie die Seite neu und versuchen Sie es nochmal.",
  e13230: "Unbekannter Verbindungsfehler",
  id189_1: "Sie wurden abgemeldet. Bitte melden Sie sich wieder an",

  // Pages that are not there
  page404Title: "Diese Seite gibt es hier nicht",
  page404Text: "Vielleicht ist der Link alt, oder unterwegs ging ein Buchstabe verloren.",
  page404Home: "Zur Startseite",

  // Screens that are still to come
  notBuiltTitle: "Das ist noch nicht fertig",
  // `path` goes in exactly as it is handed over, slash and all: "/x" gives "Die Seite „/x“ kommt
  // mit …". The result is a plain string and not markup. The curly German quotation marks belong
  // to the sentence and don't end the template.
  notBuiltText: (path) => `Die Seite „${path}“ kommt mit einer der nächsten Versionen.`,

  // Leaving for another site
  anotherSiteHeader: "Eine andere Website",
  anotherSiteCaption: "Dieser Link führt zu einer Website, die nicht zu uns gehört:",
  anotherSiteDisc: `Was Sie dort finden, verantworten nicht die Macher von ${name}. Bitte geben Sie keine persönlichen Daten auf Websites an, die Sie nicht kennen.`,
  // Here `app` is itself the text to show, unlike in the next entry, which takes an object.
  askdefaultapplink: (app) => `Soll dieser Link in der Mini-App ${app} geöffnet werden?`,
  // Needs two values, because the sentence says both whose links are meant and what opens them. `{
  // scope: "S", name: "N" }` gives "Links von S immer in der Mini-App N öffnen". Swapping the two
  // would still compile and would promise something else.
  nomoreaskdefaultapplink: (app) => `Links von ${app.scope} immer in der Mini-App ${app.name} öffnen`,
  // Takes a text again, as the question two entries above does. The object from the entry between
  // them would show up as "[object Object]".
  redirectminiappsuccess: (app) => `Link in der Mini-App ${app} geöffnet`,

  // The phone
  saveimage: "Bild speichern",
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} spielt ein Video ab`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} lädt ein Video hoch`,

  // The footer
  footerLanguage: "Sprache",

  // The invitation to the desktop application
  loc_caption: "Hallo",
  popupApplicationTitle: "Besser auf dem Computer",
  popupApplicationText: "Die Anwendung hebt Videos für später auf, geht durch Tor und spricht selbst mit dem Netzwerk.",
  // The value comes first because the German verb stands at the end: "X herunterladen". That is
  // why the whole phrase is a function, and not a word to which the caller adds a name.
  popupApplicationDownload: (application) => `${application} herunterladen`,
});
