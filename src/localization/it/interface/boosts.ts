/** Boosting a post, and the history of boosts. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  boost: "Boost",
  enterTheAmount: "Inserisci l'importo",
  probability: "Probabilità",
  probabilitytext: (language) =>
    markup`Probabilità che un post compaia tra i primi <b>30</b> post del feed in lingua <b>${language}</b> per circa <b>1</b> giorno`,
  probabilitytexterror: "Non riusciamo a calcolare la probabilità",
  reachtexterror: "Non riusciamo a calcolare quante persone raggiungi",
  boostlabel: "Come fare pubblicità su Corvella",
  boosts_title: "Boost",
  boosts_both: "Entrambi",
  boosts_sent: "Inviati",
  boosts_received: "Ricevuti",
  boosts_sent_badge: "Inviato",
  boosts_received_badge: "Ricevuto",
  boosts_date: "Data",
  boosts_direction: "Tipo",
  boosts_amount: "Importo",
  boosts_amount_loaded: "Somma dei boost mostrati",
  boosts_participants: "Persone",
  boosts_booster: "Booster",
  boosts_contentauthor: "Autore",
  boosts_content: "Contenuto",
  boosts_transaction: "Transazione",
  boosts_height: "Blocco",
  boosts_loaded: "Mostrati",
  boosts_empty: "Nessun boost trovato",
  boosts_error: "La cronologia dei boost non è disponibile",
  boosts_loadmore: "Carica altri",
  boosts_me: "Tu",
  boosts_show: "Mostra",
  boosts_txcopied: "Transazione copiata",
  boosts_summary_stat: ({ count = 0, amount = "0" } = {}) => `${count} boost · ${amount} ZELT`,
  boostReaders: "Lettori",
  boostSpent: "Queste monete si spendono in ogni caso: nessuno le riceve e non tornano indietro.",
  boostHow: "Come si calcola la probabilità",
  boostHowText:
    "Il tuo boost e quello che il post ha già, per tre, diviso per i boost di tutti gli altri post in questa lingua. Anche altri fanno boost, quindi può cambiare.",
});
