/** The page around every screen: its start, its menus and footer, its windows, pages that are not there. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  splashNetConnecting: "Подключение к сети…",
  splashNetFinding: "Поиск прокси…",
  splashNetConnected: "Подключено",
  splashNetFailed: "Не удалось подключиться",
  splashTorStarting: "Запуск Tor…",
  splashTorConnected: "Tor подключен",
  splashTorFailed: "Не удалось подключиться к Tor",
  localNodeProxy: "Прокси локальной ноды",
  torusing_directProxy: "Встроенный прокси",
  page404Title: "Такой страницы здесь нет",
  page404Text: "Возможно, ссылка устарела или по дороге потерялась буква.",
  page404Home: "На главную страницу",
  notBuiltTitle: "Этого пока нет",
  notBuiltText: (path) => `Страница «${path}» появится в одной из следующих версий.`,
  footerLanguage: "Язык",
});
