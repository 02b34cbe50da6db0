/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "Войти",

  // Sign-up and its key
  rtip1: "Запишите свои двенадцать слов",
  rcontinue: "Продолжить",
  refresh: "Обновить",
  skip: "Пропустить",
  registration: "Регистрация",

  // First steps
  welcome: "Добро пожаловать",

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
