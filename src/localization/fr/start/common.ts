/** Words that every screen uses: buttons, times, what is being waited for. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  close: "Fermer",
  daccept: "Accepter et continuer",
  dcancel: "Annuler",
  ucancel: "Annuler",
  okay: "OK",
  dyes: "Oui",
  dno: "Non",
  yes: "Oui",
  no: "Non",
  donotshowagain: "Ne plus afficher",
  clearField: "Effacer",
  save: "Enregistrer",
  delete: "Supprimer",
  add: "Ajouter",
  back: "Retour",
  next: "Suivant",
  more: "Plus",
  copy: "Copier",
  cancel: "Annuler",
  all: "Tout",

  // Waiting
  loading: "Chargement",
  idle: "Un instant, s'il vous plaît",

  // Times
  timeAt: ({ day, time }) => `${day}, ${time}`,
  labelled: ({ label, value }) => `${label} : ${value}`,
});
