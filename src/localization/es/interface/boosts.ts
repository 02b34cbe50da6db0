/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for boosting a post and for the list of past boosts. The plural
 * helper is bound to Spanish once and serves the summary line. The catalogue mixes plain strings,
 * one piece of markup that names a language, and a summary that copes with missing values.
 */
const counted = counting("es");

export const texts = (): Catalogue => ({
  boost: "Impulsar",
  enterTheAmount: "Escribe el importe",
  probability: "Probabilidad",
  // The bold parts need markup instead of a plain string. Only the language varies: the 30 posts
  // and the one day are fixed in the sentence, so they have to be changed here if the calculation
  // changes.
  probabilitytext: (language) =>
    markup`Probabilidad de que una publicación aparezca entre las primeras <b>30</b> publicaciones del feed en el idioma <b>${language}</b> durante aproximadamente <b>1</b> día`,
  probabilitytexterror: "No se puede calcular la probabilidad",
  reachtexterror: "No se puede calcular el alcance",
  boostlabel: "Cómo anunciarte en Corvella",
  boosts_title: "Impulsos",
  boosts_both: "Ambos",
  boosts_sent: "Enviados",
  boosts_received: "Recibidos",
  boosts_sent_badge: "Enviado",
  boosts_received_badge: "Recibido",
  boosts_date: "Fecha",
  boosts_direction: "Tipo",
  boosts_amount: "Importe",
  boosts_amount_loaded: "Suma de los impulsos mostrados",
  boosts_participants: "Usuarios",
  boosts_booster: "Impulsor",
  boosts_contentauthor: "Autor",
  boosts_content: "Contenido",
  boosts_transaction: "Transacción",
  boosts_height: "Bloque",
  boosts_loaded: "Mostrados",
  boosts_empty: "No hay impulsos",
  boosts_error: "El historial de impulsos no está disponible",
  boosts_loadmore: "Cargar más",
  boosts_me: "Tú",
  boosts_show: "Mostrar",
  boosts_txcopied: "Transacción copiada",
  // The outer default allows a call without an argument, the inner ones a missing count or amount;
  // in those cases the line speaks of 0 boosts and "0 ZELT". Defaults replace undefined but not
  // null. The amount is inserted as it comes, so it has to be formatted beforehand.
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) =>
    `${counted(count, { one: "impulso", other: "impulsos" })} · ${amount} ZELT`,
  boostReaders: "Lectores",
  boostSpent: "Estas monedas se gastan en cualquier caso: nadie las recibe y no vuelven.",
  boostHow: "Cómo se calcula la probabilidad",
  boostHowText:
    "Tu impulso y lo que la publicación ya tiene, por tres, dividido entre los impulsos de las demás publicaciones de este idioma. Otros también impulsan, así que puede cambiar.",
});
