/** Signing in, signing up, the first steps, and the menu of one's own pages. */
export const texts = (name: string) => ({
  // Sign-in
  id0: "Login to an existing account",
  id1: "If you are already registered, please sign in",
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
  e13024: "Your Private Login Key",
  e13025: "Create a new account",
  e13026: `Registration ${name}`,
  e13027: "Stay signed in",
  e13028: "This private key is not valid",
  unknownWord: (word: string) => `"${word}" isn't one of the words that open accounts`,

  // Sign-up and its key
  rtip1: "Write down your twelve words",
  copyprivkey: "Copy the words",
  rcontinue: "Continue",
  filedamaged: "File doesn't contain a valid private key",
  successfullycopied: "Key was successfully copied",
  refresh: "Refresh",
  skip: "Skip",
  registration: "Registration",
  signoutKey: "Without your twelve words nobody can open this account again, not even us. Please write them down first",

  // First steps
  welcome: "Welcome",
  stateactionDefault: "To perform the action you must register or log in to your account.",

  // An account's own pages
  rprofile: "Profile",
  rwallet: "Wallet",
  mypage: "My page",
  raccounts: "Accounts",
  rsettings: "Settings",
  profile: "Profile",
  signout: "Sign out",
  ractivities: "My activity",
  notifications: "Notifications",
  reputation: "Reputation",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
