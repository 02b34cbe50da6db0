/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  IHave: "Имам",
  downloadNode: "Преузми чвор",
  months: "Месеци",
  year: "Година",
  stakingCalculator: "Калкулатор стејкинга: израчунајте колико зарађујете кад уложите Zeltcoin (ZELT) у чвор.",
  easyNode_e2000: markup`Говорите слободно и <b>зарађујте</b> новчиће`,
  easyNode_e2001: `Zeltcoin (ZELT) је новчић мреже ${name}. Не продаје се ни на једном централном месту: сама мрежа га даје онима који је одржавају и онима који пишу оно што се другима свиђа.`,
  easyNode_e2002: markup`Чвор је програм који чува копију мреже ${name} и шаље је даље. Ко има чвор, за то <b>зарађује</b> нове новчиће. Што је више новчића у вашем чвору, то више <b>зарађујете</b>. Потребан вам је рачунар који је стално укључен и најмање 50 GB слободног места на SSD диску.`,
});
