/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "Erreur",
  errorreload: "Un problème est survenu. Rechargez la page et réessayez",
  tryagain: "Réessayer",
  postWaitConf: "La publication attend la confirmation de la blockchain",

  // Errors of the network, by their numbers
  e13230: "Le réseau est injoignable pour le moment. Vérifiez votre connexion et réessayez",
  e13231: "La connexion a été perdue. Vérifiez votre accès à Internet",
  e13232: "Le nœud est injoignable. Réessayez dans un instant",
  e2000: "Nous n'avons pas reçu de réponse. Vérifiez votre connexion et réessayez",
  error408: "Erreur : problème de connexion",
});
