/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  sub: "Segui",
  shares: "Post",
  followers: "Follower",
  settings: "Gestisci",
  blocked: "Bloccati",
  block: "Blocca",
  startchat: "Chat",
  e13131: "Hai bloccato questo utente",
  unblock: "Sblocca",
  e13021: "Mostra di più",
});
