/** The page around every screen: its start, its menus and footer, its windows, pages that are not there. */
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
  aboutmenu: "mehr erfahren",
  aboutus: "Über uns",
  footerLanguage: "Sprache",
  tothetop: "Nach oben",
  getApplication: `${name}-App herunterladen`,

  // Windows and menus, for those who hear them
  wndHide: "Minimieren",
  wndShow: "Wieder öffnen",
  wndExpand: "Ganz öffnen",
  wndPlace: "In die andere Ecke",
  menu: "Menü",

  // Pages that are not there
  page404Title: "Diese Seite gibt es hier nicht",
  page404Text: "Vielleicht ist der Link alt, oder unterwegs ging ein Buchstabe verloren.",
  page404Home: "Zur Startseite",
  skipToContent: "Zum Inhalt springen",

  // Screens that are still to come
  notBuiltTitle: "Das ist noch nicht fertig",
  notBuiltText: (path) => `Die Seite „${path}“ kommt mit einer der nächsten Versionen.`,
});
