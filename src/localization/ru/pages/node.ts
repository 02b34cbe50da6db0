/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  IHave: "У меня есть",
  downloadNode: "Скачать ноду",
  months: "Месяцы",
  year: "Год",
  stakingCalculator: "Калькулятор стейкинга: узнайте, сколько вы заработаете, если положите Zeltcoin (ZELT) в ноду.",
  easyNode_e2000: markup`Говорите свободно и <b>зарабатывайте</b> монеты`,
  easyNode_e2001: `Zeltcoin (ZELT) — монета ${name}. Ее не продают из одного центра: сеть сама дает ее тем, благодаря кому работает, и тем, кто пишет то, что нравится другим.`,
  easyNode_e2002: markup`Нода — это программа, которая хранит копию ${name} и передает ее дальше. Тот, у кого она работает, <b>зарабатывает</b> новые монеты. Чем больше монет лежит в вашей ноде, тем больше вы <b>зарабатываете</b>. Нужен компьютер, который не выключают, и не меньше 50 ГБ свободного места на SSD.`,
});
