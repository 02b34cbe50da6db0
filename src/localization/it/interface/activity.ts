/** What somebody has done and what it has brought: the list of activities, statistics, reputation and limits. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Italian words for a person's activity, statistics, reputation and limits. Most
 * entries are fixed strings; a_block and commentatorsCount are functions that pass a number to the
 * shared Italian counter, made once when the module loads. The catalogue itself is built on each
 * call of texts, which fills the application's name into a few sentences.
 */
const counted = counting("it");

/**
 * Several activity entries are openings of a sentence, such as "Hai valutato il post di" or "Hai
 * inviato monete a": the person has to follow, so their last word cannot be moved or dropped. The
 * thresholds in the reputation texts, such as 100 people, 30 after three months or 10 posts, are
 * typed words and follow no setting.
 */
export const texts = (name: string): Catalogue => ({
  // One's activity
  ractivities: "La mia attività",
  rall: "Tutto",
  rinteractions: "Interazioni",
  rblocking: "Blocchi",
  rblockinglist: "Elenco degli utenti bloccati",
  rcomment: "Commenti",
  rsubscriber: "Seguiti",
  a_unabledvideo: "Il video al momento non è disponibile",
  rvideo: "Video",
  contentscore: "Hai valutato il post di",
  commentscorelike: "Hai messo mi piace al commento di",
  commentscoredislike: "Hai messo non mi piace al commento di",
  commented: "Hai commentato il post di",
  ranswer: "Hai risposto al commento di",
  sentmoney: "Hai inviato monete a",
  a_unsubscribe: "Non segui più",
  a_subscribe: "Hai iniziato a seguire",
  a_collection: "Hai creato la raccolta",
  // Serves two sentences. With a count of 3 the result of counted follows "Hai bloccato"; with 0
  // or no count the text stops after the verb, like a_unblock, so that a name can come next. Zero
  // therefore never reads as a number of blocked users.
  a_block: (count) => (count ? `Hai bloccato ${counted(count, { one: "utente", other: "utenti" })}` : "Hai bloccato"),
  a_unblock: "Hai sbloccato",
  a_boost: "Hai dato un boost al post di ",
  a_empty: "Nessuna statistica per gli ultimi 3 mesi",

  // Statistics and reputation
  referralsCount: "Persone arrivate dal tuo link",
  // The value is the threshold and not the number of commentators, so it chooses between "volta"
  // and "volte" while "Utenti" stays plural. A limit of 1 calls for the singular, "volta", even
  // though "più di" means at least two comments.
  commentatorsCount: (limit) =>
    `Utenti che ti hanno commentato più di ${counted(limit, { one: "volta", other: "volte" })}`,
  from: "Dal",
  to: "al",
  apply: "Applica",
  sreps: "Reputazione e limiti",
  sdisconnected: "Nessuna connessione a un nodo",
  suseractivation: "Attivazione",
  sprofile: "Profilo",
  spc: "Post",
  spv: "Post con video",
  spa: "Post con audio",
  ssc: "Stelle",
  ccc: "Commenti",
  crc: "Valutazioni dei commenti",
  artc: "Articoli",
  stp: "Principiante",
  stpg: "Top",
  stpreal: "Verificato",
  stpdev: `Sviluppatore di ${name}`,
  stpmoderator: "Moderatore",
  trialreputationtip:
    "Per diventare un utente top devi avere una reputazione valida. Servono valutazioni positive da almeno 100 persone diverse con reputazione top (dopo 3 mesi ne bastano 30). Serve inoltre una reputazione totale di almeno 100.",
  trialreputationtipaction: "Di più sulla reputazione",
  srep: "Reputazione",
  ccpl: "Segnalazioni",
  ratings123: `Solo gli utenti con una reputazione alta e almeno 10 post nel feed possono dare 1, 2 o 3 stelle, scrivere commenti e dare valutazioni negative a quelli degli altri. Così proteggiamo gli autori, perché per registrarsi ${name} NON chiede dati personali.`,
  ratingss3: `Solo gli utenti con una reputazione alta possono dare 1, 2 o 3 stelle. Così proteggiamo gli autori, perché per registrarsi ${name} NON chiede dati personali.`,
  limits: "Limiti",
  hodoiearnmore: "Come guadagno di più?",
  e13192: "Livello",
  e13193: "Bonus",
  e13194: "Reputazione e ricompense",
  e13195: "Limiti",
});
