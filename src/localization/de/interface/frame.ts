/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "Eine andere Website",
  anotherSiteCaption: "Dieser Link führt zu einer Website, die nicht zu uns gehört:",
  anotherSiteDisc: `Was Sie dort finden, verantworten nicht die Macher von ${name}. Bitte geben Sie keine persönlichen Daten auf Websites an, die Sie nicht kennen.`,
  openOriginal: "Original öffnen",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} spielt ein Video ab`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} lädt ein Video hoch`,

  // Phrases in the middle of others
  etc: "und mehr",
  e13120: "Apps",
  e13196: "Das kann etwas dauern",
  с: "Es kann dauern",
  openin: "Öffnen in",
  e404: "404",
  e404e: "Seite nicht gefunden. Zurück zur Startseite",

  // Pages that are not there, or not yet
  page404Title: "Diese Seite gibt es hier nicht",
  page404Text: "Vielleicht ist der Link alt, oder unterwegs ging ein Buchstabe verloren.",
  page404Home: "Zur Startseite",

  // The server has another release than the page that is open
  newerRelease: "Es gibt eine neuere Version. Laden Sie sie, um weiterzumachen",
  newerReleaseLoad: "Laden",

  // Ways to the makers' own pages
  aboutmenu: "mehr erfahren",
  aboutus: "Über uns",
  howItWorks: "So funktioniert es",
  insteadOf: "Statt",
  alternativeTo: "Alternative zu …",
});
