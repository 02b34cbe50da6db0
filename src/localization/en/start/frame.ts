/** The page around every screen: its start, its menus and footer, its windows. */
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
  footerLanguage: "Language",
  skipToContent: "Skip to the content",
  tothetop: "To the top",
  getApplication: `Get the ${name} application`,

  // Windows and menus, for those who hear them
  wndHide: "Minimize",
  wndShow: "Open again",
  wndExpand: "Open in full",
  wndPlace: "Move to the other corner",
  menu: "Menu",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
