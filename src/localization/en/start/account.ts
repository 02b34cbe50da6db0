/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import { markup } from "../../../base/safe-html";

export const texts = (name: string) => ({
  // Sign-in
  id0: "Login to an existing account",
  id1: "If you are already registered, please sign in",
  loadqrcode: "Upload QR Code",
  stay: "Stay Signed In",
  signin: "Sign In",
  signinHint: "Twelve words, or a private key",
  showSecret: "Show what you have typed",
  keyFromFile: "Take it from a picture or a file",
  secretLocked:
    "Your key is on this device, but it can't be read right now. Close this page and open it again, or type the key here",
  secretNotKept: "This device can't keep your key. Have it at hand: next time you will have to sign in with it again",
  orcreate: "Or create a new account",
  createnew: "Create a new account",
  staysafe: "This isn't safe on a shared device. Do you want to go on?",
  or: "or",
  e13024: "Your Private Login Key",
  e13025: "Create a new account",
  e13026: `Registration ${name}`,
  e13027: "Stay signed in",
  e13028: "This private key is not valid",

  // Sign-up and its key
  id71: "Create a New Account",
  id72: "Already a Member? Sign In",
  rtip1: "Write down your private key",
  rtip2: (onPhone: boolean) =>
    `Below is your Private Key passphrase. Write it down, save your QR code on your ${onPhone ? "device" : "PC"} and be sure not to lose it. We do not store your personal data. Private Key cannot be recovered if lost!`,
  generatepkey: "Generate my private key",
  rtip3: "Keep your private key in a safe place. We can't restore it for you",
  saveqrcode: "Save QR code",
  copyprivkey: "Copy private key",
  rcontinue: "Continue",
  congratulations: markup`Congratulations! You are in <span class="tslabel">${name}</span>`,
  creatingpreloader: "Creating your account",
  removepaste: "Pasting is switched off here, so that you can be sure you wrote the key down",
  filedamaged: "File doesn't contain a valid private key",
  keysnotmatch: "The keys don't match",
  confirmkey: "Confirm your private key",
  successfullycopied: "Key was successfully copied",
  confirmkeyLabel: markup`Please Confirm Your Private Key. Type Key in form or <b>upload QR code</b>`,
  repeatetocreate: "Generate another key",
  confirmcreate: "Create account",
  refresh: "Refresh",
  skip: "Skip",
  registration: "Registration",
  joinnow: "Join now",
  signoutKey:
    "Without your private key nobody can open this account again, not even we. Please write it down before you leave",
  e13135: "This user has no private key",

  // First steps
  useractivation: "Activating your account",
  wesentmoney: "We are sending you a few coins to register your account",
  wesentmoneym: "The coins are on their way",
  wesentmoneydelay: "This takes longer than usual. You can keep the page open or come back later",
  funetworkproblems: "There is a problem with the connection",
  welcome: "Welcome",
  welcometotessarine: `Welcome to ${name}`,
  continuewithvendrix: "Continue with Vendrix",
  chooseThemes: "Choose interesting themes",
  bloggers: "Authors",
  chooseBloggers: "Follow Popular Bloggers",
  showmorebloggers: "Show more bloggers",
  welcomecaption1: `Write, read and talk on ${name}`,
  welcomecaption2: "Read Content Banned by Big Tech",
  welcomecaption3: "Chat privately with friends - no SIM card",
  stateactionDefault: "To perform the action you must register or log in to your account.",

  // An account's own pages
  rstate: "Reputation",
  rprofile: "Profile",
  rsettings: "Settings",
  rwallet: "Wallet",
  rstatistic: "Statistics",
  raccounts: "Accounts",
  rsystem: "System",
  rconnection: "Connection",
  tsrnAddress: `${name} Address`,
  profile: "Profile",
  signout: "Sign out",
  notifications: "Notifications",
  reputation: "Reputation",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
