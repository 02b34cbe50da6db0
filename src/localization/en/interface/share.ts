/** Sharing and embedding, and inviting people. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";

const counted = counting("en");

export const texts = (name: string) => ({
  // Sharing
  copyLink: "Copy link",
  includeRefLink: "Include my referral link",
  shareVia: "Share via",
  embedding: "Embed",
  copyEmbeddingCode: "Copy the code",
  showCode: "Show the code",
  embeddingSettings: "How it looks",
  blackTheme: "Black Theme",
  includeComments: "Include comments",
  showOnlyLast: "Only the last comment",
  inclueComments: "Comments",
  showAll: "All comments",
  dontShow: "No comments",
  removeDescription: "Remove description",
  preview: "Preview",
  autoplayVideo: "Play videos automatically",
  learnMoreBoost: "Learn more about boosts",
  onlyVideo: "Only video",
  send: "Send",
  e13175: "Matching tags",
  e13176: "Kind of address",
  sendMessenger: "Send in the chat",
  shareviagroupemail: "Email",
  shareviagroupmessenger: "Messengers",
  shareviagroupsocial: "Social networks",
  shareviagroupblog: "Blogs",
  shareLink: "Share the link",
  shareOnCorvella: "Share on Corvella",
  sendToChat: "Send message to chat",
  createPost: "Create and publish the post",
  e13147: "Share",
  sharePost: "Share post",
  shareArticle: "Share article",
  continueon: "Continue on",
  bestwishes: "Best,",
  goOn: `Continue on ${name}`,
  goOnAt: `Continue on ${name}:`,

  // Invitations
  e13166: (people: number) =>
    markup`You have brought <b>${counted(people, { one: "person", other: "people" })}</b> to a free network`,
  e13168: "You get coins for everybody who joins through your link",
  e13169: "Direct link",
  e13170: `Invite people to join ${name}`,
  e13171: "Join me on the free network:",
  e13172: `Sign up on ${name}, and we both get some coins`,
  e13173: "Send by email",
  e13350: `Join ${name} and earn Zeltcoin`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
