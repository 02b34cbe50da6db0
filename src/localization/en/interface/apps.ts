/** Mini-apps: the store, permissions, ratings and reviews. */
export const texts = (name: string) => ({
  // Mini-apps
  installedApps: "Installed apps",
  installedBadge: "Installed",
  miniapps: "Mini Applications",
  permissions_name_account: "Access to account information",
  permissions_descriptions_account:
    "This permission allows the application to access your account address and other public information associated with this address",
  permissions_name_sign: "Digital Signature of Data",
  permissions_descriptions_sign: "You authorize the data to be signed with your unique signature",
  permissions_name_payment: "Make a payment",
  permissions_descriptions_payment: "The application asks for permission to make a payment in ZELT",
  permissions_name_messaging: "Message display",
  permissions_descriptions_messaging: "Give the app permission to display an informational message",
  permissions_name_mobilecamera: "Possibility to upload a photo",
  permissions_descriptions_mobilecamera: "Allow the app to open the mobile gallery",
  permissions_name_zaddress: "Get one of the wallet addresses",
  permissions_descriptions_zaddress: "Shows the widget one of your wallet addresses",
  permissions_name_notifications: "Receive Notifications",
  permissions_descriptions_notifications: "Allow the app to send you important updates and alerts",
  permissions_ask: "asks for permission",
  permissions_allow: "Allow",
  permissions_allow_once: "Allow once",
  permissions_forbid: "Forbid",
  permissions: "Permissions",
  permissions_descriptions_chat: `Send ${name} chat messages, create groups and chats`,
  permissions_name_chat: `${name} chat`,
  permissions_name_geolocation: "Access to location",
  permissions_descriptions_geolocation: "The application asks for permission to access your location",
  permissions_name_externallink: "Opening External Links",
  permissions_descriptions_externallink:
    "The application requests permission to open external links in the browser or other applications",
  permissions_auth_fetch: "Requests signed by you",
  deleteapplication: "Remove",
  installpplication: "Install",
  complainapplication: "Report",
  searchbyapplications: "Search apps",
  deleteapplicationQuestion: "Are you sure you want to delete the application?",
  deleteapplicationQuestionDevelop:
    "Are you sure you want to delete the application? For applications that are in development mode, this function only simulates uninstallation and resets settings until the next launch.",
  application_settings: "App settings",
  application_close: `Return to the ${name}`,
  application_notexist: "Application not found or application server not responding",

  // Ratings and reviews
  ratingsAndReviews: "Ratings and reviews",
  allReviews: "All reviews",
  rateApp: "Rate the app",
  writeComment: "Write a review",
  yourRating: "Your rating",
  youAlreadyRated: "You have already rated this app",
  noReviewsYet: "No reviews yet. Be the first to leave a comment!",
  noRatingsYet: "No ratings yet",
  beFirstToRate: "Install the app and be the first to rate it!",
  commentMinLength: "Comment must be at least 10 characters",
  commentSent: "Comment sent! It will appear shortly after being processed on the blockchain.",
  ratingSent: "Rating sent! It will appear shortly after being processed on the blockchain.",
  commentSendError: "Error sending comment. Please try again.",
  tellAboutExperience: "Tell others how you like the app",
  yourComment: "Your review",
  submitReview: "Send review",
  howDoYouRate: "How do you like this app?",
  clickStarToRate: "Choose a star to rate",
  outOf5: "out of 5",
  pleaseSelectRating: "Please choose a number of stars",
  submitRating: "Send rating",
  mustInstallToComment: "You must install the app before writing a review",
  mustInstallToRate: "You must install the app before rating",
  reviewsAndRatingsMenu: "Ratings and reviews",
  rateAppPromptMessage: "Are you enjoying this app? Please take a moment to rate it!",
  rateAppButton: "Rate",

  // Links that a mini-app can open
  reportminiapp: "Report",
  askdefaultapplink: (app: string) => `Should I open this link in the ${app} mini-app?`,
  // Takes one object and not two strings, so the two values can't be swapped by mistake: both are
  // strings, and the compiler wouldn't notice. `scope` says which links the choice covers and
  // `name` which app opens them. For example, `{ scope: "map", name: "Maps" }` gives "Always open
  // map links in the Maps mini app". The choice is therefore worded for a whole group of links,
  // while `askdefaultapplink` asks about a single one. `app.name` is again the mini-app's name and
  // not the outer `name`.
  nomoreaskdefaultapplink: (app: { scope: string; name: string }) =>
    `Always open ${app.scope} links in the ${app.name} mini app`,
  // Worded as something already done, so it fits after the link has opened and not while the
  // question is still waiting. It takes the bare app name like `askdefaultapplink`, not the object
  // that `nomoreaskdefaultapplink` needs.
  redirectminiappsuccess: (app: string) => `Link opened in ${app} mini-app`,
});

declare module "../../texts" {
  // The inferred type carries the parameters of the three link texts along with the plain strings.
  // A change to what one of them takes, such as another field in the object of
  // `nomoreaskdefaultapplink`, therefore reaches whoever uses `English` without an edit here. A
  // removed or renamed key disappears from the interface in the same way, and typed code that
  // still asks for it no longer compiles.
  interface English extends ReturnType<typeof texts> {}
}
