/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for boosting a post and for the history of boosts. No application
 * name is needed; values reach the sentences through the two entries that are functions, one built
 * with markup and the other a plain string. The words for direction come in two sets: boosts_sent
 * is plural and speaks of many boosts, boosts_sent_badge is singular and describes one.
 */
const counted = counting("ru");

export const texts = (): Catalogue => ({
  boost: "Продвинуть",
  enterTheAmount: "Введите сумму",
  probability: "Вероятность",
  // The sentence carries bold tags, so it is built with markup instead of a plain template. The 30
  // places and the 1 day are fixed in the wording; just the language varies.
  probabilitytext: (language) =>
    markup`Вероятность, что публикация окажется среди первых <b>30</b> в ленте на языке <b>${language}</b> примерно на <b>1</b> день`,
  probabilitytexterror: "Не удалось рассчитать вероятность показа",
  reachtexterror: "Не удалось рассчитать охват",
  boostlabel: "Как разместить рекламу в Corvella",
  boosts_title: "Продвижения",
  boosts_both: "Все",
  boosts_sent: "Исходящие",
  boosts_received: "Входящие",
  boosts_sent_badge: "Исходящее",
  boosts_received_badge: "Входящее",
  boosts_date: "Дата",
  boosts_direction: "Тип",
  boosts_amount: "Сумма",
  boosts_amount_loaded: "Сумма показанных продвижений",
  boosts_participants: "Участники",
  boosts_booster: "Кто продвинул",
  boosts_contentauthor: "Автор",
  boosts_content: "Публикация",
  boosts_transaction: "Транзакция",
  boosts_height: "Высота",
  boosts_loaded: "Показано",
  boosts_empty: "Продвижения не найдены",
  boosts_error: "История продвижений недоступна",
  boosts_loadmore: "Загрузить еще",
  boosts_me: "Я",
  boosts_show: "Показать",
  boosts_txcopied: "Транзакция скопирована",
  // The two levels of defaults let a call without an argument work: it reads as 0 boosts and a sum
  // of 0, with 0 taking the many form. Defaults replace undefined but not null, so a null argument
  // would fail while it is being taken apart.
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) =>
    `${counted(count, { one: "продвижение", few: "продвижения", many: "продвижений", other: "продвижений" })} · ${amount} ZELT`,
  boostReaders: "Читатели",
  boostSpent: "Эти монеты тратятся в любом случае: их никто не получает, и вернуть их нельзя.",
  boostHow: "Как считается вероятность",
  boostHowText:
    "Ваша сумма вместе с тем, что у публикации уже есть, умножается на три и делится на суммы всех остальных публикаций на этом языке. Другие тоже продвигают свои публикации, поэтому она может измениться.",
});
