/** The page around every screen: its start, its menus and footer, its windows. */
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
  footerLanguage: "Idioma",
  skipToContent: "Ir al contenido",
  tothetop: "Arriba",
  getApplication: `Consigue la aplicación de ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Minimizar",
  wndShow: "Volver a abrir",
  wndExpand: "Abrir en grande",
  wndPlace: "Mover a la otra esquina",
  menu: "Menú",
});
