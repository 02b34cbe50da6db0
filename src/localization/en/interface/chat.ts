/** Calls and the chat. */
export const texts = (name: string) => ({
  e13351: `${name} chat`,
  e13352: "You can't use the chat yet",
  gotoparvixchat: "Go to Parvix Chat",
  endedCall: "Call ended",
  incomingCall: "Incoming call",
  incomingVideoCall: "Incoming video call",
  incomingAudioCall: "Incoming call",
  chat: "Chat",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
