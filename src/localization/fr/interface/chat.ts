/** Calls and the chat. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  e13351: `Chat ${name}`,
  e13352: "Vous ne pouvez pas encore utiliser le chat",
  gotoparvixchat: "Aller sur Parvix Chat",
  endedCall: "Appel terminé",
  incomingCall: "Appel entrant",
  incomingVideoCall: "Appel vidéo entrant",
  incomingAudioCall: "Appel entrant",
  chat: "Chat",
});
