/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Erreur",
  errorreload: "Un problème est survenu. Rechargez la page et réessayez",
  tryagain: "Réessayer",
  pleaseTryAgain: "Un problème est survenu. Réessayez",
  id189_1: "Votre session est terminée. Reconnectez-vous",
  postWaitConf: "La publication attend la confirmation de la blockchain",

  // Errors of the network, by their numbers
  e13229: "Cette clé privée n'est pas valide",
  e13230: "Le réseau est injoignable pour le moment. Vérifiez votre connexion et réessayez",
  e13231: "La connexion a été perdue. Vérifiez votre accès à Internet",
  e13232: "Le nœud est injoignable. Réessayez dans un instant",
  e2000: "Nous n'avons pas reçu de réponse. Vérifiez votre connexion et réessayez",
  lockedaccount: "Votre compte est bloqué à la suite de signalements ou d'une décision du jury",
  error408: "Erreur : problème de connexion",
});
