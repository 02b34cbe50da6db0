/** Calls and the chat. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for calls and the chat; the name of the network enters only the
 * chat's title.
 */
export const texts = (name: string): Catalogue => ({
  e13351: `Chat de ${name}`,
  e13352: "Todavía no puedes usar el chat",
  gotoparvixchat: "Ir a Parvix Chat",
  endedCall: "Llamada finalizada",
  incomingCall: "Llamada entrante",
  incomingVideoCall: "Videollamada entrante",
  incomingAudioCall: "Llamada entrante",
  chat: "Chat",
});
