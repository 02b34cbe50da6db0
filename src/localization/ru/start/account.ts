/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  id0: "Вход в аккаунт",
  id1: "Если вы уже зарегистрированы, войдите",
  stay: "Запомнить меня",
  signin: "Войти",
  signinHint: "Двенадцать слов или приватный ключ",
  showSecret: "Показать введенное",
  keyFromFile: "Взять из изображения или файла",
  secretLocked:
    "Ваш ключ хранится на этом устройстве, но сейчас его не удается прочитать. Закройте страницу и откройте ее снова или введите ключ здесь",
  secretNotKept:
    "Это устройство не может сохранить ваш ключ. Держите его под рукой: в следующий раз он снова понадобится для входа",
  orcreate: "Еще нет аккаунта?",
  createnew: "Создать новый аккаунт",
  e13024: "Ваш приватный ключ",
  e13025: "Создать новый аккаунт",
  e13026: `Регистрация в ${name}`,
  e13027: "Запомнить меня",
  e13028: "Этот приватный ключ не подходит",
  unknownWord: (word) => `Слова «${word}» нет среди тех, что открывают аккаунты`,

  // Sign-up and its key
  rtip1: "Обязательно запишите свой приватный ключ!",
  copyprivkey: "Скопировать приватный ключ",
  rcontinue: "Продолжить",
  filedamaged: "В этом файле нет приватного ключа",
  successfullycopied: "Ключ скопирован",
  refresh: "Обновить",
  skip: "Пропустить",
  registration: "Регистрация",
  signoutKey:
    "Без приватного ключа никто не сможет снова открыть этот аккаунт, даже мы. Пожалуйста, сначала запишите его",

  // First steps
  welcome: "Добро пожаловать",
  stateactionDefault: "Для этого зарегистрируйтесь или войдите в аккаунт.",

  // An account's own pages
  rprofile: "Профиль",
  rwallet: "Кошелек",
  mypage: "Моя страница",
  raccounts: "Аккаунты",
  rsettings: "Настройки",
  profile: "Профиль",
  signout: "Выйти",
  ractivities: "Моя активность",
  notifications: "Уведомления",
  reputation: "Репутация",
});
