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
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
