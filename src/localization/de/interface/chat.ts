/** Calls and the chat. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for calls and chat; name is fixed into the chat title when texts is
 * called.
 */
export const texts = (name: string): Catalogue => ({
  e13351: `${name}-Chat`,
  e13352: "Sie können den Chat noch nicht benutzen",
  gotoparvixchat: "Zu Parvix Chat",
  endedCall: "Anruf beendet",
  incomingCall: "Eingehender Anruf",
  incomingVideoCall: "Eingehender Videoanruf",
  incomingAudioCall: "Eingehender Anruf",
  chat: "Chat",
});
