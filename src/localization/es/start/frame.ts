/** The page around every screen: its start, its menus and footer, its windows, pages that are not there. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "Conectando con la red…",
  splashNetFinding: "Buscando un proxy…",
  splashNetConnected: "Conectado",
  splashNetFailed: "No se ha podido conectar",
  splashTorStarting: "Iniciando Tor…",
  splashTorConnected: "Tor está conectado",
  splashTorFailed: "No se ha podido conectar con Tor",
  localNodeProxy: "Proxy del nodo local",
  torusing_directProxy: "Proxy integrado",
  connecting: "Conectando",

  // Menus and footer
  signinmenu: "Entrar",
  signupmenu: "Registrarse",
  aboutmenu: "más información",
  aboutus: "Sobre nosotros",
  footerLanguage: "Idioma",
  tothetop: "Arriba",
  getApplication: `Consigue la aplicación de ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Minimizar",
  wndShow: "Volver a abrir",
  wndExpand: "Abrir en grande",
  wndPlace: "Mover a la otra esquina",
  menu: "Menú",

  // Pages that are not there
  page404Title: "Esta página no está aquí",
  page404Text: "Puede que el enlace sea antiguo o que se haya perdido una letra por el camino.",
  page404Home: "Ir al inicio",
  skipToContent: "Ir al contenido",

  // Screens that are still to come
  notBuiltTitle: "Esto aún no está listo",
  notBuiltText: (path) => `La página «${path}» llegará en una de las próximas versiones.`,
});
