/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "Schließen",
  daccept: "Akzeptieren und fortfahren",
  dcancel: "Abbrechen",
  ucancel: "Abbrechen",
  okay: "Okay",
  dyes: "Ja",
  dno: "Nein",
  yes: "Ja",
  no: "Nein",
  donotshowagain: "Nicht mehr anzeigen",
  clearField: "Leeren",
  save: "Speichern",
  delete: "Löschen",
  add: "Hinzufügen",
  back: "Zurück",
  next: "Weiter",
  more: "Mehr",
  copy: "Kopieren",
  cancel: "Abbrechen",
  all: "Alle",

  // Waiting
  loading: "Wird geladen",
  idle: "Einen Moment bitte",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,
  labelled: ({ label, value }) => `${label}: ${value}`,
});
