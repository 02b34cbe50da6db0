/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

/**
 * Returns the Italian labels for following, blocking and describing authors. The network's name is
 * used only in stpdev, so a changed name needs a new call to texts.
 */
export const texts = (name: string): Catalogue => ({
  sub: "Segui",
  shares: "Post",
  followers: "Follower",
  stpreal: "Verificato",
  stpdev: `Sviluppatore di ${name}`,
  stpmoderator: "Moderatore",
  stpshark: "Reputazione alta",
  settings: "Gestisci",
  blocked: "Bloccati",
  block: "Blocca",
  startchat: "Chat",
  e13131: "Hai bloccato questo utente",
  unblock: "Sblocca",
  e13021: "Mostra di più",
});
