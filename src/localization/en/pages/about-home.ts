/** The home page for visitors, and the menu of the about pages. */
import { markup } from "../../../base/safe-html";

export const texts = (name: string) => ({
  // The home story
  MainBoard: "Say what you think",
  MainBoard1: `${name} is a social network that belongs to nobody, and so to everybody.`,
  MainBoard2: "No company owns it.",
  MainBoard3: "Your chats are encrypted. What you post is public.",
  MainBoard4: "Your posts are stored on a blockchain, where no one can change them behind your back.",
  MainBoard5: "You sign in with a key",
  MainBoard55: "that only you have.",
  MainBoard6: "Download for",
  MainBoard7: "Android",
  MainBoard8: "Download for",
  works: "How it works",
  works1: `Many computers around the world keep a copy of ${name}. If one goes away, the others go on.`,
  works2: "Whatever you write, you sign with your own key. So everybody can be sure that it comes from you.",
  works3: "What people like rises to the top. No secret formula decides what you see.",
  works4: "What makes it different",
  works5: "No phone number, no email address, no real name",
  works6: "No advertising that follows you around",
  works7: "Rules that are the same for everybody",
  aboutServices: "What you can do here",
  aboutServices1: "Write and read",
  aboutServices2: "Short thoughts or long articles, with pictures, links and polls.",
  aboutServices3: "You choose whose posts you see.",
  aboutServices4: "Talk in private",
  aboutServices5: "Messages in the chat are encrypted on your device.",
  aboutServices6: "Only you and the receiver can read them.",
  aboutServices7: "Stay safe",
  aboutServices8: "There is no central list of users that could be stolen.",
  aboutServices9: "Your key never leaves your device.",
  aboutServices10: "Earn with the network",
  aboutServices11: "Earn with what you write",
  aboutServices12: "Good posts are worth something.",
  aboutServices13:
    "When people like your posts and comments, the network gives you coins. They are yours, and you can spend, keep or exchange them.",
  aboutServices14: "Upload videos",
  aboutServices15: markup`Videos are stored on servers run by many people. <b>You can go live as well,</b> and import what you have elsewhere.`,
  aboutServices18: "Open source",
  aboutServices19: markup`Everybody can read how ${name} is built. <b>Nothing is hidden,</b> and everybody can help to make it better.`,
  aboutNewBlock: "Ways to earn",
  aboutNewBlock1: "Popular posts and comments",
  aboutNewBlock2: "The network gives new coins to those whose posts and comments people rate well.",
  aboutNewBlock3: "A bonus for video authors",
  aboutNewBlock4: "Authors whose videos are watched a lot get a bonus on top.",
  aboutNewBlock5: "Advertising without a middleman",
  aboutNewBlock6: `Advertisers find you on ${name} and pay you directly. Nobody takes a share.`,
  aboutShorts: `Shorts by ${name} Users`,
  aboutOpen: `Discover ${name}`,
  aboutOpen1: "Take a look around. You don't need an account to read.",
  aboutOpen2: "Official Website",
  aboutOpen3: "Contact us",
  aboutOpen4: "Do you have a question or an idea? We read every message.",
  aboutOpen5: "Source Code",
  aboutOpen5_1: "Email us at:",

  // The menu of the about pages
  contentCreators: "For content creators",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
