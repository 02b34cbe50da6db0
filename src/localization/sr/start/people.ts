/** Authors: following them, blocking them, and who follows whom. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  sub: "Прати",
  shares: "Објаве",
  followers: "Пратиоци",
  stpreal: "Потврђен",
  stpdev: `Програмер мреже ${name}`,
  stpmoderator: "Модератор",
  stpshark: "Висока репутација",
  settings: "Управљај",
  blocked: "Блокирано",
  block: "Блокирај",
  startchat: "Ћаскање",
  e13131: "Блокирали сте овог корисника",
  unblock: "Деблокирај",
  e13021: "Прикажи више",
});
