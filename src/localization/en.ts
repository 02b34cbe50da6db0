/** The English texts, source of all keys. `name` is the product's display name. Grouped by who speaks. */
export const en = (name: string) => ({
  // Buttons that everybody uses
  close: "Close",
  daccept: "Accept and continue",
  dcancel: "Cancel",
  ucancel: "Cancel",
  okay: "Okay",
  dyes: "Yes",
  dno: "No",
  donotshowagain: "Do not show again",
  clearField: "Clear",

  // Windows and menus, for those who hear them
  wndHide: "Minimize",
  wndShow: "Open again",
  wndExpand: "Open in full",
  wndPlace: "Move to the other corner",
  menu: "Menu",
  loading: "Loading",

  // Questions with answers to choose from
  pollQuestion: "Question",
  pollOptions: "Poll options",

  // Start
  splashNetConnecting: "Connecting to network…",
  splashNetFinding: "Looking for a proxy…",
  splashNetConnected: "Connected",
  splashNetFailed: "Could not connect",
  splashTorStarting: "Starting Tor…",
  splashTorConnected: "Tor is connected",
  splashTorFailed: "Tor connection failed",
  localNodeProxy: "Local Node Proxy",
  torusing_directProxy: "Built-in proxy",

  // Times
  timeAt: ({ day, time }: { day: string; time: string }) => `${day}, ${time}`,

  // Something went wrong
  errorreload: "Something went wrong. Please reload the page and try again",
  e13230: "We can’t reach the network right now. Please check your connection and try again",
  /** Shown after an automatic sign-out */
  id189_1: "You have been signed out. Please sign in again",

  // Pages that are not there
  page404Title: "This page isn’t here",
  page404Text: "The link may be old, or a letter got lost on the way.",
  page404Home: "Go to the home page",

  // Screens that are still to come
  notBuiltTitle: "This isn’t built yet",
  notBuiltText: (path: string) => `The page “${path}” comes with one of the next versions.`,

  // Leaving for another site
  anotherSiteHeader: "Another site",
  anotherSiteCaption: "This link leads to a site that isn’t ours:",
  anotherSiteDisc: `The makers of ${name} don’t answer for what you find there. Please don’t give personal data to sites that you don’t know.`,
  askdefaultapplink: (app: string) => `Should I open this link in the ${app} mini-app?`,
  nomoreaskdefaultapplink: (app: { scope: string; name: string }) =>
    `Always open ${app.scope} links in the ${app.name} mini app`,
  redirectminiappsuccess: (app: string) => `Link opened in ${app} mini-app`,

  // The phone
  saveimage: "Save image",
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `The ${name} is playing a video`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `The ${name} is uploading video`,

  // The footer
  footerLanguage: "Language",

  // The invitation to the desktop application
  loc_caption: "Hello",
  popupApplicationTitle: "Better on your computer",
  popupApplicationText: "The application keeps videos for later, goes through Tor, and talks to the network by itself.",
  popupApplicationDownload: (application: string) => `Download ${application}`,
});
