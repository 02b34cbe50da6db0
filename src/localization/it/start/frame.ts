/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "Connessione alla rete…",
  splashNetFinding: "Ricerca di un proxy…",
  splashNetConnected: "Connesso",
  splashNetFailed: "Connessione non riuscita",
  splashTorStarting: "Avvio di Tor…",
  splashTorConnected: "Tor è connesso",
  splashTorFailed: "Connessione a Tor non riuscita",
  localNodeProxy: "Proxy del nodo locale",
  torusing_directProxy: "Proxy integrato",
  connecting: "Connessione in corso",

  // Menus and footer
  signinmenu: "Accedi",
  signupmenu: "Registrati",
  footerLanguage: "Lingua",
  skipToContent: "Vai al contenuto",
  tothetop: "Torna su",
  getApplication: `Scarica l'app ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Riduci",
  wndShow: "Riapri",
  wndExpand: "Apri per intero",
  wndPlace: "Sposta nell'altro angolo",
  menu: "Menu",
});
