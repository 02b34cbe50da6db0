/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

/**
 * Returns a new catalogue of fixed French strings about authors on each call. The application's
 * name goes into stpdev alone: "X" gives "Développeur de X".
 */
export const texts = (name: string): Catalogue => ({
  sub: "Suivre",
  shares: "Publications",
  followers: "Abonnés",
  stpreal: "Vérifié",
  stpdev: `Développeur de ${name}`,
  stpmoderator: "Modérateur",
  stpshark: "Réputation élevée",
  settings: "Gérer",
  blocked: "Bloqué",
  block: "Bloquer",
  startchat: "Chat",
  e13131: "Vous avez bloqué cet utilisateur",
  unblock: "Débloquer",
  e13021: "Voir plus",
});
