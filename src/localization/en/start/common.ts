/** Words that every screen uses: buttons, times, what is being waited for. */
export const texts = () => ({
  // Buttons that everybody uses
  close: "Close",
  daccept: "Accept and continue",
  dcancel: "Cancel",
  ucancel: "Cancel",
  okay: "Okay",
  dyes: "Yes",
  dno: "No",
  yes: "Yes",
  no: "No",
  donotshowagain: "Do not show again",
  clearField: "Clear",
  save: "Save",
  delete: "Delete",
  add: "Add",
  back: "Back",
  next: "Next",
  more: "More",
  copy: "Copy",
  cancel: "Cancel",
  all: "All",

  // Waiting
  loading: "Loading",
  idle: "Please wait a moment",

  // Times
  timeAt: ({ day, time }: { day: string; time: string }) => `${day}, ${time}`,
  labelled: ({ label, value }: { label: string; value: string | number }) => `${label}: ${value}`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
