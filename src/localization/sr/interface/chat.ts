/** Calls and the chat. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  e13351: `Ћаскање ${name}`,
  e13352: "Још не можете да користите ћаскање",
  gotoparvixchat: "Иди на Parvix Chat",
  endedCall: "Позив је завршен",
  incomingCall: "Долазни позив",
  incomingVideoCall: "Долазни видео-позив",
  incomingAudioCall: "Долазни позив",
  chat: "Ћаскање",
});
