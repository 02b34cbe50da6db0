/** Calls and the chat. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  e13351: `Chat di ${name}`,
  e13352: "Non puoi ancora usare la chat",
  gotoparvixchat: "Vai a Parvix Chat",
  endedCall: "Chiamata terminata",
  incomingCall: "Chiamata in arrivo",
  incomingVideoCall: "Videochiamata in arrivo",
  incomingAudioCall: "Chiamata in arrivo",
  chat: "Chat",
});
