/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  boost: "Бустуј",
  enterTheAmount: "Унесите износ",
  probability: "Вероватноћа",
  probabilitytext: (language) =>
    markup`Вероватноћа да ће се објава око <b>1</b> дан појављивати међу првих <b>30</b> објава у фиду на језику: <b>${language}</b>`,
  probabilitytexterror: "Вероватноћа приказивања не може да се израчуна",
  reachtexterror: "Домет не може да се израчуна",
  boostlabel: "Како се оглашавати на мрежи Corvella",
  boosts_title: "Бустови",
  boosts_both: "Сви",
  boosts_sent: "Послати",
  boosts_received: "Примљени",
  boosts_sent_badge: "Послат",
  boosts_received_badge: "Примљен",
  boosts_date: "Датум",
  boosts_direction: "Тип",
  boosts_amount: "Износ",
  boosts_amount_loaded: "Збир приказаних бустова",
  boosts_participants: "Учесници",
  boosts_booster: "Бустер",
  boosts_contentauthor: "Аутор",
  boosts_content: "Садржај",
  boosts_transaction: "Трансакција",
  boosts_height: "Блок",
  boosts_loaded: "Приказано",
  boosts_empty: "Нема бустова",
  boosts_error: "Историја бустова није доступна",
  boosts_loadmore: "Учитај још",
  boosts_me: "Ви",
  boosts_show: "Прикажи",
  boosts_txcopied: "Трансакција је копирана",
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) => `Бустова: ${count} · ${amount} ZELT`,
  boostReaders: "Читаоци",
  boostSpent: "Ови новчићи се троше у сваком случају: нико их не прима и не враћају се.",
  boostHow: "Како се рачуна вероватноћа",
  boostHowText:
    "Ваш износ и оно што објава већ има, пута три, подељено са износима свих осталих објава на овом језику. И други промовишу, па се то може променити.",
});
