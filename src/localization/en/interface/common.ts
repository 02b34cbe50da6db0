/** Words that many screens use, but not the first. */
export const texts = () => ({
  // Buttons that everybody uses
  ok: "OK",
  dsa: "Do not Show Anymore",
  dontShowAgain: "Don't show again",
  dcode: "Code",
  dcopyToClipboard: "Copy to ClipBoard",
  dwarning: "Warning",
  dyesclose: "Yes, close",
  remove: "Remove",
  continue: "continue",
  showmore: "Show more",
  showall: "Show all",
  successcopied: "Text was successfully copied",
  urlsuccesscopied: "Link was successfully copied",

  // Waiting
  pleasewait: "Please wait",

  // Times
  fewseconds: "Few seconds ago",
  oneminute: "One minute ago",
  minutes: (count: number) => `${count} minutes ago`,
  tenminutes: "Ten minutes ago",
  halfanhour: "Half an hour ago",
  anhour: "An hour ago",
  today: "Today at",

  // What has happened to an account or to a request
  pleaseTryAgain: "Something went wrong. Please try again",
  id189_1: "You have been signed out. Please sign in again",
  e13229: "This private key isn't valid",
  lockedaccount: "Your account is blocked because of people's reports or a jury decision",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
