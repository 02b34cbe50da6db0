/** Calls and the chat. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  e13351: `${name} 聊天`,
  e13352: "您还不能使用聊天",
  gotoparvixchat: "前往 Parvix Chat",
  endedCall: "通话已结束",
  incomingCall: "来电",
  incomingVideoCall: "视频来电",
  incomingAudioCall: "语音来电",
  chat: "聊天",
});
