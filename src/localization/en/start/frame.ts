/** The page around every screen: its start, its menus and footer, its windows, pages that are not there. */
export const texts = (name: string) => ({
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
  connecting: "Connecting",

  // Menus and footer
  signinmenu: "Sign in",
  signupmenu: "Sign up",
  aboutmenu: "learn more",
  aboutus: "About us",
  footerLanguage: "Language",
  tothetop: "To the top",
  getApplication: `Get the ${name} application`,

  // Windows and menus, for those who hear them
  wndHide: "Minimize",
  wndShow: "Open again",
  wndExpand: "Open in full",
  wndPlace: "Move to the other corner",
  menu: "Menu",

  // Pages that are not there
  page404Title: "This page isn't here",
  page404Text: "The link may be old, or a letter got lost on the way.",
  page404Home: "Go to the home page",
  skipToContent: "Skip to the content",

  // Screens that are still to come
  notBuiltTitle: "This isn't built yet",
  notBuiltText: (path: string) => `The page “${path}” comes with one of the next versions.`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
