/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts that take a newcomer from creating a private key, through confirming
 * it, to choosing topics and authors. The greetings get the application name when texts(name)
 * runs, so another name needs a new call. Two entries, congratulations and confirmkeyLabel, are
 * built with markup because they contain tags; the other sentences are plain strings, one of them
 * made by a function.
 */
export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "Загрузить QR-код",
  staysafe: "Это небезопасно, вы желаете продолжить?",
  or: "или",

  // Sign-up and its key
  id71: "Создать новый аккаунт",
  id72: "Уже есть аккаунт? Войти",
  // The flag changes where the QR code is to be saved: true gives "на вашем устройстве" and false
  // gives "на компьютере". Both phrases share the "на" before them and are in the prepositional
  // case, so a new one has to fit there too.
  rtip2: (onPhone) =>
    `Далее будет сгенерирован ваш приватный ключ. Запишите его и сохраните QR-код на ${onPhone ? "вашем устройстве" : "компьютере"} и не потеряйте их. Мы не храним ваши персональные данные. Приватный ключ не может быть восстановлен!`,
  generatepkey: "Создать приватный ключ",
  rtip3: "Храните приватный ключ в надежном месте. Восстановить его мы не сможем",
  saveqrcode: "Сохранить QR-код",
  congratulations: markup`Поздравляем! Вы в <span class='tslabel'>${name}</span>`,
  creatingpreloader: "Создаем ваш аккаунт",
  removepaste: "Мы убрали возможность вставки в эту форму.",
  keysnotmatch: "Ключи не совпадают",
  confirmkey: "Подтвердите приватный ключ",
  confirmkeyLabel: markup`Подтвердите приватный ключ. Введите его в форму или <b>загрузите QR-код</b>`,
  repeatetocreate: "Создать другой ключ",
  confirmcreate: "Создать аккаунт",
  joinnow: "Присоединиться",
  e13135: "У этого пользователя нет приватного ключа",

  // First steps
  useractivation: "Активируем ваш аккаунт",
  wesentmoney: "Отправляем вам немного монет, чтобы зарегистрировать аккаунт",
  wesentmoneym: "Монеты уже в пути",
  wesentmoneydelay: "Это занимает больше времени, чем обычно. Можно не закрывать страницу или вернуться позже",
  funetworkproblems: "Есть проблемы с подключением",
  welcometotessarine: `Приветствуем вас в ${name}`,
  continuewithvendrix: "Перейти в Vendrix",
  chooseThemes: "Выберите темы, которые вам интересны",
  bloggers: "Авторы",
  chooseBloggers: "Подпишитесь на популярных авторов",
  showmorebloggers: "Показать еще авторов",
  welcomecaption1: `Пишите, читайте и общайтесь в ${name}`,
  welcomecaption2: "Читайте то, о чем другие молчат",
  welcomecaption3: "Личные сообщения без номера телефона",

  // An account's own pages
  rstate: "Репутация",
  rstatistic: "Статистика",
  rsystem: "Система",
  rconnection: "Подключение",
  tsrnAddress: `Адрес ${name}`,
});
