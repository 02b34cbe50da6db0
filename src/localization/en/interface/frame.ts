/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
export const texts = (name: string) => ({
  // Leaving for another site
  anotherSiteHeader: "Another site",
  anotherSiteCaption: "This link leads to a site that isn't ours:",
  anotherSiteDisc: `The makers of ${name} aren't responsible for what you find there. Please don't give personal data to sites that you don't know.`,
  openOriginal: "Open the original",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `The ${name} is playing a video`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `The ${name} is uploading video`,

  // Phrases in the middle of others
  etc: "and more",
  e13120: "Applications",
  e13196: "This may take a while",
  с: "This may take",
  openin: "Open in",
  e404: "404",
  e404e: "Page not Found. Return to Main Page",

  // Pages that are not there, or not yet
  page404Title: "This page isn't here",
  page404Text: "The link may be old, or a letter got lost on the way.",
  page404Home: "Go to the home page",

  // The server has another release than the page that is open
  newerRelease: "There is a newer version. Load it to go on",
  newerReleaseLoad: "Load it",

  // Ways to the makers' own pages
  aboutmenu: "learn more",
  aboutus: "About us",
  howItWorks: "How it works",
  insteadOf: "Instead of",
  alternativeTo: "Alternative to...",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
