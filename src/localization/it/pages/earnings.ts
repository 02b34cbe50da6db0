/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

/**
 * Holds the Italian text of a page that explains how authors earn: advertisers pay for boosts, and
 * a share goes to authors whose posts people read, rate and discuss. It takes no parameters, so
 * the network's name is written out in the sentences and must be edited there. The wording makes
 * concrete promises, namely weekly payment into the wallet and a reckoning that compares the
 * week's ratings and comments from people of good reputation with those of all authors, so it has
 * to stay in step with how payments really work. Keys such as monet_monet_withdrawal_title must
 * keep their doubled word, since lookups use the exact spelling.
 */
export const texts = (): Catalogue => ({
  monet_title: "Guadagna con quello che scrivi su Corvella",
  monet_subtitle: "Gli inserzionisti pagano per i boost. Gli autori si dividono quello che pagano.",
  monet_howworks_title: "Come funziona",
  monet_howworks_text_1:
    "Gli inserzionisti comprano Zeltcoin e lo usano per dare un boost ai loro post su Corvella. Una parte va agli autori dei post che le persone leggono, valutano e discutono. Inserzionisti e gestori di nodi trovano di più sul nostro sito.",
  monet_participation_title: "Chi può partecipare",
  monet_participation_text_1: "Chiunque riceva valutazioni e commenti sinceri sui propri post.",
  monet_participation_text_2:
    "Apri il tuo profilo su Corvella, scegli la monetizzazione e attivala. Se hai domande, scrivi all'assistenza.",
  monet_participation_text_3: "I post che violano le regole non fanno guadagnare nulla.",
  monet_monet_withdrawal_title: "Come ricevi i guadagni",
  monet_monet_withdrawal_text_1:
    "Arrivano ogni settimana nel tuo portafoglio. Puoi tenerli, spenderli in boost o scambiarli. Se manca qualcosa, scrivi all'assistenza.",
  monet_calculation_title: "Come si calcolano i pagamenti",
  monet_calculation_text1:
    "Contiamo le valutazioni e i commenti che i tuoi post hanno ricevuto durante la settimana da persone con una buona reputazione, e li confrontiamo con quelli di tutti gli autori.",
  monet_increaseearnings_title: "Come guadagnare di più",
  monet_increaseearnings_text1: "Scrivi con regolarità, e di quello che conosci.",
  monet_increaseearnings_text2: "Rispondi a chi commenta i tuoi post.",
  monet_increaseearnings_text3: "Condividi i tuoi post di Corvella su altri siti con il tuo link d'invito.",
  monet_footer_1: "Scrivi su Corvella e guadagna Zeltcoin",
  monet_signup: "Registrati su Corvella",
  monet_footer_2: "Hai una domanda? Scrivi all'assistenza.",
});
