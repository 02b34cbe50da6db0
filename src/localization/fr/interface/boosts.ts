/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (): Catalogue => ({
  boost: "Booster",
  enterTheAmount: "Saisissez le montant",
  probability: "Probabilité",
  probabilitytext: (language) =>
    markup`Probabilité que la publication apparaisse parmi les <b>30</b> premières du fil en <b>${language}</b> pendant environ <b>1</b> jour`,
  probabilitytexterror: "Impossible de calculer la probabilité",
  reachtexterror: "Impossible de calculer la portée",
  boostlabel: "Comment faire de la publicité sur Corvella",
  boosts_title: "Boosts",
  boosts_both: "Les deux",
  boosts_sent: "Envoyés",
  boosts_received: "Reçus",
  boosts_sent_badge: "Envoyé",
  boosts_received_badge: "Reçu",
  boosts_date: "Date",
  boosts_direction: "Type",
  boosts_amount: "Montant",
  boosts_amount_loaded: "Total des boosts affichés",
  boosts_participants: "Personnes",
  boosts_booster: "Booster",
  boosts_contentauthor: "Auteur",
  boosts_content: "Contenu",
  boosts_transaction: "Transaction",
  boosts_height: "Bloc",
  boosts_loaded: "Affichés",
  boosts_empty: "Aucun boost trouvé",
  boosts_error: "L'historique des boosts n'est pas disponible",
  boosts_loadmore: "Voir plus",
  boosts_me: "Vous",
  boosts_show: "Voir",
  boosts_txcopied: "Transaction copiée",
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) =>
    `${counted(count, { one: "boost", other: "boosts" })} · ${amount} ZELT`,
  boostReaders: "Lecteurs",
  boostSpent: "Ces pièces sont dépensées dans tous les cas : personne ne les reçoit et elles ne reviennent pas.",
  boostHow: "Comment la chance est calculée",
  boostHowText:
    "Votre boost et ce que la publication a déjà, fois trois, divisés par les boosts de toutes les autres publications de cette langue. D'autres boostent aussi : cela peut changer.",
});
