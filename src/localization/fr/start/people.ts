/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  sub: "Suivre",
  shares: "Publications",
  followers: "Abonnés",
  settings: "Gérer",
  blocked: "Bloqué",
  block: "Bloquer",
  startchat: "Chat",
  e13131: "Vous avez bloqué cet utilisateur",
  unblock: "Débloquer",
  e13021: "Voir plus",
});
