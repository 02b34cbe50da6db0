/** Calls and the chat. */
import type { Catalogue } from "../../texts";

/**
 * Words the chat and its incoming or ended calls; `name` goes into the chat's title alone.
 */
export const texts = (name: string): Catalogue => ({
  e13351: `${name} 채팅`,
  e13352: "아직 채팅을 사용할 수 없습니다",
  gotoparvixchat: "Parvix Chat으로 이동",
  endedCall: "통화 종료",
  incomingCall: "수신 통화",
  incomingVideoCall: "수신 영상 통화",
  incomingAudioCall: "수신 음성 통화",
  chat: "채팅",
});
