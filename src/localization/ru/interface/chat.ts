/** Calls and the chat. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for calls and the chat; the application name goes into e13351 alone,
 * when texts(name) runs.
 */
export const texts = (name: string): Catalogue => ({
  e13351: `Чат ${name}`,
  e13352: "Вы пока не можете пользоваться чатом",
  gotoparvixchat: "Перейти в Parvix Chat",
  endedCall: "Звонок завершен",
  incomingCall: "Входящий звонок",
  incomingVideoCall: "Входящий видеозвонок",
  incomingAudioCall: "Входящий аудиозвонок",
  chat: "Чат",
});
