/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";

export const texts = (name: string) => ({
  // Sign-in
  loadqrcode: "Upload QR Code",
  staysafe: "This isn't safe on a shared device. Do you want to go on?",
  or: "or",

  // Sign-up and its key
  id71: "Create a New Account",
  id72: "Already a Member? Sign In",
  rtip2: (onPhone: boolean) =>
    `Below is your Private Key passphrase. Write it down, save your QR code on your ${onPhone ? "device" : "PC"} and be sure not to lose it. We do not store your personal data. Private Key cannot be recovered if lost!`,
  generatepkey: "Generate my private key",
  rtip3: "Keep your private key in a safe place. We can't restore it for you",
  saveqrcode: "Save QR code",
  congratulations: markup`Congratulations! You are in <span class="tslabel">${name}</span>`,
  creatingpreloader: "Creating your account",
  removepaste: "Pasting is switched off here, so that you can be sure you wrote the key down",
  keysnotmatch: "The keys don't match",
  confirmkey: "Confirm your private key",
  confirmkeyLabel: markup`Please Confirm Your Private Key. Type Key in form or <b>upload QR code</b>`,
  repeatetocreate: "Generate another key",
  confirmcreate: "Create account",
  joinnow: "Join now",
  e13135: "This user has no private key",

  // First steps
  useractivation: "Activating your account",
  wesentmoney: "We are sending you a few coins to register your account",
  wesentmoneym: "The coins are on their way",
  wesentmoneydelay: "This takes longer than usual. You can keep the page open or come back later",
  funetworkproblems: "There is a problem with the connection",
  welcometotessarine: `Welcome to ${name}`,
  continuewithvendrix: "Continue with Vendrix",
  chooseThemes: "Choose interesting themes",
  bloggers: "Authors",
  chooseBloggers: "Follow Popular Bloggers",
  showmorebloggers: "Show more bloggers",
  welcomecaption1: `Write, read and talk on ${name}`,
  welcomecaption2: "Read what others leave out",
  welcomecaption3: "Private chat without a phone number",

  // An account's own pages
  rstate: "Reputation",
  rstatistic: "Statistics",
  rsystem: "System",
  rconnection: "Connection",
  tsrnAddress: `${name} Address`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
