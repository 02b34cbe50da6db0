/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "Connexion au réseau…",
  splashNetFinding: "Recherche d'un proxy…",
  splashNetConnected: "Connexion établie",
  splashNetFailed: "La connexion a échoué",
  splashTorStarting: "Démarrage de Tor…",
  splashTorConnected: "Tor est connecté",
  splashTorFailed: "La connexion à Tor a échoué",
  localNodeProxy: "Proxy du nœud local",
  torusing_directProxy: "Proxy intégré",
  connecting: "Connexion",

  // Menus and footer
  signinmenu: "Se connecter",
  signupmenu: "S'inscrire",
  footerLanguage: "Langue",
  skipToContent: "Aller au contenu",
  tothetop: "Haut de page",
  getApplication: `Installer l'application ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Réduire",
  wndShow: "Rouvrir",
  wndExpand: "Ouvrir en grand",
  wndPlace: "Déplacer dans l'autre coin",
  menu: "Menu",
});
