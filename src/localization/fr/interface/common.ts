/** Words that many screens use, but not the first. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Buttons that everybody uses
  ok: "OK",
  dsa: "Ne plus afficher",
  dontShowAgain: "Ne plus afficher",
  dcode: "Code",
  dcopyToClipboard: "Copier",
  dwarning: "Attention",
  dyesclose: "Oui, fermer",
  remove: "Supprimer",
  continue: "continuer",
  showmore: "Voir plus",
  showall: "Tout voir",
  successcopied: "Texte copié",
  urlsuccesscopied: "Lien copié",

  // Waiting
  pleasewait: "Patientez",

  // Times
  fewseconds: "Il y a quelques secondes",
  oneminute: "Il y a une minute",
  minutes: (count) => `Il y a ${count} minutes`,
  tenminutes: "Il y a dix minutes",
  halfanhour: "Il y a une demi-heure",
  anhour: "Il y a une heure",
  today: "Aujourd'hui à",

  // What has happened to an account or to a request
  pleaseTryAgain: "Un problème est survenu. Réessayez",
  id189_1: "Votre session est terminée. Reconnectez-vous",
  e13229: "Cette clé privée n'est pas valide",
  lockedaccount: "Votre compte est bloqué à la suite de signalements ou d'une décision du jury",
});
