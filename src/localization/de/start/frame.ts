/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "Verbindung zum Netzwerk …",
  splashNetFinding: "Suche nach einem Proxy …",
  splashNetConnected: "Verbunden",
  splashNetFailed: "Keine Verbindung",
  splashTorStarting: "Tor startet …",
  splashTorConnected: "Tor ist verbunden",
  splashTorFailed: "Keine Verbindung über Tor",
  localNodeProxy: "Proxy der lokalen Node",
  torusing_directProxy: "Eingebauter Proxy",
  connecting: "Wird verbunden",

  // Menus and footer
  signinmenu: "Anmelden",
  signupmenu: "Registrieren",
  footerLanguage: "Sprache",
  skipToContent: "Zum Inhalt springen",
  tothetop: "Nach oben",
  getApplication: `${name}-App herunterladen`,

  // Windows and menus, for those who hear them
  wndHide: "Minimieren",
  wndShow: "Wieder öffnen",
  wndExpand: "Ganz öffnen",
  wndPlace: "In die andere Ecke",
  menu: "Menü",
});
