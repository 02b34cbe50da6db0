/** The page around every screen: its start, its menus and footer, its windows. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Start
  splashNetConnecting: "Подключение к сети…",
  splashNetFinding: "Поиск прокси…",
  splashNetConnected: "Подключено",
  splashNetFailed: "Не удалось подключиться",
  splashTorStarting: "Запуск Tor…",
  splashTorConnected: "Tor подключен",
  splashTorFailed: "Не удалось подключиться к Tor",
  localNodeProxy: "Прокси локальной ноды",
  torusing_directProxy: "Встроенный прокси",
  connecting: "Устанавливается соединение",

  // Menus and footer
  signinmenu: "Войти",
  signupmenu: "Регистрация",
  footerLanguage: "Язык",
  skipToContent: "Перейти к содержанию",
  tothetop: "Наверх",
  getApplication: `Скачать приложение ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Свернуть",
  wndShow: "Открыть снова",
  wndExpand: "Развернуть",
  wndPlace: "Переместить в другой угол",
  menu: "Меню",
});
