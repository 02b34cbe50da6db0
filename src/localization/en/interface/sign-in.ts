/** Signing in with words or a key, and what becomes of them on this device. */
export const texts = (name: string) => ({
  id0: "Login to an existing account",
  id1: "If you are already registered, please sign in",
  stay: "Stay Signed In",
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
  unknownWord: (word: string) => `“${word}” isn't one of the words that open accounts`,
  copyprivkey: "Copy the words",
  filedamaged: "File doesn't contain a valid private key",
  successfullycopied: "Key was successfully copied",
  signoutKey: "Without your twelve words nobody can open this account again, not even us. Please write them down first",

  // What acts ask of visitors
  stateactionDefault: "To perform the action you must register or log in to your account.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
