/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "Повезивање с мрежом…",
  splashNetFinding: "Тражење проксија…",
  splashNetConnected: "Повезано",
  splashNetFailed: "Повезивање није успело",
  splashTorStarting: "Покретање мреже Tor…",
  splashTorConnected: "Tor је повезан",
  splashTorFailed: "Tor није успео да се повеже",
  localNodeProxy: "Прокси локалног чвора",
  torusing_directProxy: "Уграђени прокси",
  connecting: "Повезивање",

  // Menus and footer
  signinmenu: "Пријави се",
  signupmenu: "Нови налог",
  footerLanguage: "Језик",
  skipToContent: "Пређи на садржај",
  tothetop: "На врх",
  getApplication: `Преузми апликацију ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Умањи",
  wndShow: "Отвори поново",
  wndExpand: "Отвори у целости",
  wndPlace: "Премести у други угао",
  menu: "Мени",
});
