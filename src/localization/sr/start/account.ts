/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Sign-in
  signin: "Пријави се",

  // Sign-up and its key
  rtip1: "Запишите својих дванаест речи",
  rcontinue: "Настави",
  refresh: "Освежи",
  skip: "Прескочи",
  registration: "Регистрација",

  // First steps
  welcome: "Добро дошли",

  // An account's own pages
  rprofile: "Профил",
  rwallet: "Новчаник",
  mypage: "Моја страница",
  raccounts: "Налози",
  rsettings: "Подешавања",
  profile: "Профил",
  signout: "Одјави се",
  ractivities: "Моје активности",
  notifications: "Обавештења",
  reputation: "Репутација",
});
