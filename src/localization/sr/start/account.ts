/** Signing in, signing up, the first steps, and the menu of one's own pages. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  id0: "Пријавите се на свој налог",
  id1: "Ако сте већ регистровани, само се пријавите",
  stay: "Запамти ме",
  signin: "Пријави се",
  signinHint: "Дванаест речи или приватни кључ",
  showSecret: "Прикажи унето",
  keyFromFile: "Учитај из слике или фајла",
  secretLocked:
    "Ваш кључ је на овом уређају, али тренутно не може да се прочита. Затворите ову страницу и отворите је поново или унесите кључ овде",
  secretNotKept:
    "Овај уређај не може да чува ваш кључ. Држите га при руци: следећи пут ћете поново морати да га унесете",
  orcreate: "Или направите нови налог",
  createnew: "Направи нови налог",
  e13024: "Ваш приватни кључ",
  e13025: "Направи нови налог",
  e13026: `Регистрација на мрежи ${name}`,
  e13027: "Запамти ме",
  e13028: "Овај приватни кључ није исправан",
  unknownWord: (word) => `Реч „${word}“ није међу речима које отварају налоге`,

  // Sign-up and its key
  rtip1: "Запишите својих дванаест речи",
  copyprivkey: "Копирај речи",
  rcontinue: "Настави",
  filedamaged: "У фајлу нема исправног приватног кључа",
  successfullycopied: "Кључ је копиран",
  refresh: "Освежи",
  skip: "Прескочи",
  registration: "Регистрација",
  signoutKey: "Без ваших дванаест речи нико више не може да отвори овај налог, па ни ми. Прво их запишите",

  // First steps
  welcome: "Добро дошли",
  stateactionDefault: "За ову радњу треба да се региструјете или пријавите на свој налог.",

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
