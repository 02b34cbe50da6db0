/** Signing in, signing up, the first steps, and the menu of one's own pages. */
export const texts = () => ({
  // Sign-in
  signin: "Sign In",

  // Sign-up and its key
  rtip1: "Write down your twelve words",
  rcontinue: "Continue",
  refresh: "Refresh",
  skip: "Skip",
  registration: "Registration",

  // First steps
  welcome: "Welcome",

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
