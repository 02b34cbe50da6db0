/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Holds the German texts for boosting a post and for the list of past boosts. Most are plain
 * strings; only the sentence on probability and the summary line take values. The helper made here
 * from "de" chooses between the forms for one and for many; it is made once, when the module
 * loads, and is used by the summary.
 */
const counted = counting("de");

/**
 * Nothing is calculated here; `boostHowText` only tells readers the formula. With a boost of 10 on
 * a post that has 5, against 90 on all others in that language, it describes (10 + 5) × 3 / 90 =
 * 0.5. If the calculation changes, this sentence has to follow.
 */
export const texts = (): Catalogue => ({
  boost: "Boosten",
  enterTheAmount: "Betrag eingeben",
  probability: "Wahrscheinlichkeit",
  // Made with `markup`, unlike its neighbours, because it has bold parts. The 1 day and the 30
  // posts are typed in; only the language is a value.
  probabilitytext: (language) =>
    markup`Wahrscheinlichkeit, dass ein Beitrag etwa <b>1</b> Tag lang unter den ersten <b>30</b> Beiträgen im Feed der Sprache <b>${language}</b> erscheint`,
  probabilitytexterror: "Die Wahrscheinlichkeit lässt sich nicht berechnen",
  reachtexterror: "Die Reichweite lässt sich nicht berechnen",
  boostlabel: "So werben Sie auf Corvella",
  boosts_title: "Boosts",
  boosts_both: "Beide",
  boosts_sent: "Gesendet",
  boosts_received: "Erhalten",
  boosts_sent_badge: "Gesendet",
  boosts_received_badge: "Erhalten",
  boosts_date: "Datum",
  boosts_direction: "Art",
  boosts_amount: "Betrag",
  boosts_amount_loaded: "Summe der angezeigten Boosts",
  boosts_participants: "Menschen",
  boosts_booster: "Booster",
  boosts_contentauthor: "Autor",
  boosts_content: "Inhalt",
  boosts_transaction: "Transaktion",
  boosts_height: "Block",
  boosts_loaded: "Angezeigt",
  boosts_empty: "Keine Boosts gefunden",
  boosts_error: "Die bisherigen Boosts sind gerade nicht verfügbar",
  boosts_loadmore: "Mehr laden",
  boosts_me: "ich",
  boosts_show: "Anzeigen",
  boosts_txcopied: "Transaktion kopiert",
  // Can be called with nothing at all: the outer default stands in for a missing object, the inner
  // ones for missing fields, which gives a count of 0 and "0 ZELT". The defaults work for
  // undefined but not for null. `amount` is a text, so it must be formatted beforehand. German
  // needs just two forms: `{ count: 1, amount: "2" }` takes "Boost" and ends in "· 2 ZELT", while
  // 0 or 5 take "Boosts".
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) =>
    `${counted(count, { one: "Boost", other: "Boosts" })} · ${amount} ZELT`,
  boostReaders: "Leser",
  boostSpent: "Diese Münzen sind in jedem Fall ausgegeben: Niemand erhält sie, und sie kommen nicht zurück.",
  boostHow: "Wie die Chance berechnet wird",
  boostHowText:
    "Ihr Boost und was der Beitrag schon hat, mal drei, geteilt durch die Boosts aller anderen Beiträge dieser Sprache. Andere boosten auch, deshalb kann sich das ändern.",
});
