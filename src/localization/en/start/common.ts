/** Words that every screen uses: buttons, times, what is being waited for. */
export const texts = () => ({
  // Buttons that everybody uses
  close: "Close",
  daccept: "Accept and continue",
  dcancel: "Cancel",
  ucancel: "Cancel",
  okay: "Okay",
  ok: "OK",
  dyes: "Yes",
  dno: "No",
  yes: "Yes",
  no: "No",
  dsa: "Do not Show Anymore",
  donotshowagain: "Do not show again",
  dontShowAgain: "Don't show again",
  dcode: "Code",
  dcopyToClipboard: "Copy to ClipBoard",
  dwarning: "Warning",
  dyesclose: "Yes, close",
  clearField: "Clear",
  save: "Save",
  delete: "Delete",
  remove: "Remove",
  add: "Add",
  back: "Back",
  next: "Next",
  continue: "continue",
  more: "More",
  showmore: "Show more",
  showall: "Show all",
  copy: "Copy",
  cancel: "Cancel",
  all: "All",
  successcopied: "Text was successfully copied",
  urlsuccesscopied: "Link was successfully copied",

  // Waiting
  loading: "Loading",
  pleasewait: "Please wait",
  idle: "Please wait a moment",

  // Times
  fewseconds: "Few seconds ago",
  oneminute: "One minute ago",
  minutes: (count: number) => `${count} minutes ago`,
  tenminutes: "Ten minutes ago",
  halfanhour: "Half an hour ago",
  anhour: "An hour ago",
  today: "Today at",
  timeAt: ({ day, time }: { day: string; time: string }) => `${day}, ${time}`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
