/** The page around every screen: its start, its menus and footer, its windows, pages that are not there. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  localNodeProxy: "Proxy des lokalen Knotens",
  torusing_directProxy: "Eingebauter Proxy",
  page404Title: "Diese Seite gibt es hier nicht",
  page404Text: "Vielleicht ist der Link alt, oder unterwegs ging ein Buchstabe verloren.",
  page404Home: "Zur Startseite",
  notBuiltTitle: "Das ist noch nicht fertig",
  notBuiltText: (path) => `Die Seite „${path}“ kommt mit einer der nächsten Versionen.`,
  footerLanguage: "Sprache",
});
