/** Signing in with words or a key, and what becomes of them on this device. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  id0: "Bei Ihrem Konto anmelden",
  id1: "Sie haben schon ein Konto? Dann melden Sie sich hier an",
  stay: "Angemeldet bleiben",
  signinHint: "Zwölf Wörter oder ein privater Schlüssel",
  showSecret: "Eingabe anzeigen",
  keyFromFile: "Aus Bild oder Datei übernehmen",
  secretLocked:
    "Ihr Schlüssel ist auf diesem Gerät, lässt sich aber gerade nicht lesen. Schließen Sie diese Seite und öffnen Sie sie wieder, oder geben Sie den Schlüssel hier ein",
  secretNotKept:
    "Dieses Gerät kann Ihren Schlüssel nicht aufbewahren. Halten Sie ihn bereit: Beim nächsten Mal müssen Sie sich wieder damit anmelden",
  orcreate: "Noch kein Konto?",
  createnew: "Neues Konto erstellen",
  e13024: "Ihr privater Schlüssel",
  e13025: "Neues Konto erstellen",
  e13026: `Registrierung bei ${name}`,
  e13027: "Angemeldet bleiben",
  e13028: "Dieser private Schlüssel ist ungültig",
  unknownWord: (word) => `„${word}“ gehört nicht zu den Wörtern, die Konten öffnen`,
  copyprivkey: "Wörter kopieren",
  filedamaged: "Die Datei enthält keinen gültigen privaten Schlüssel",
  successfullycopied: "Schlüssel kopiert",
  signoutKey:
    "Ohne Ihre zwölf Wörter kann niemand dieses Konto wieder öffnen, auch wir nicht. Bitte schreiben Sie sie zuerst auf",

  // What acts ask of visitors
  stateactionDefault: "Dafür brauchen Sie ein Konto. Melden Sie sich an oder registrieren Sie sich.",
});
