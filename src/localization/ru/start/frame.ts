/** The page around every screen: its start, its menus and footer, its windows, pages that are not there. */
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
  aboutmenu: "узнать больше",
  aboutus: "О нас",
  footerLanguage: "Язык",
  tothetop: "Наверх",
  getApplication: `Скачать приложение ${name}`,

  // Windows and menus, for those who hear them
  wndHide: "Свернуть",
  wndShow: "Открыть снова",
  wndExpand: "Развернуть",
  wndPlace: "Переместить в другой угол",
  menu: "Меню",

  // Pages that are not there
  page404Title: "Такой страницы здесь нет",
  page404Text: "Возможно, ссылка устарела или по дороге потерялась буква.",
  page404Home: "На главную страницу",
  skipToContent: "Перейти к содержанию",

  // Screens that are still to come
  notBuiltTitle: "Этого пока нет",
  notBuiltText: (path) => `Страница «${path}» появится в одной из следующих версий.`,
});
