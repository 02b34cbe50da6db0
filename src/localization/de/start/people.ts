/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  sub: "Folgen",
  shares: "Beiträge",
  followers: "Follower",
  stpreal: "Verifiziert",
  stpdev: `${name}-Entwickler`,
  stpmoderator: "Moderator",
  stpshark: "Hohe Reputation",
  settings: "Verwalten",
  blocked: "Blockiert",
  block: "Blockieren",
  startchat: "Chat",
  e13131: "Sie haben diesen Benutzer blockiert",
  unblock: "Entblocken",
  e13021: "Mehr anzeigen",
});
