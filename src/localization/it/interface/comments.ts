/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("it");

export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `Commento di ${author}`,
  commentOfAuthor: "Autore",
  commentGood: (count) => (count > 0 ? `Mi piace, ${count}` : "Mi piace"),
  commentBad: (count) => (count > 0 ? `Non mi piace, ${count}` : "Non mi piace"),
  commentGift: (amount) => `+${amount} ZELT`,
  commentPicture: ({ index, count }) => `Immagine ${index} di ${count}`,
  actionWaitConf: "L'operazione è in attesa di conferma dalla blockchain",
  commentFailed: "Questo commento non è stato inviato",
  commentGivenBack: "La rete ha rifiutato il tuo commento. Ne ritrovi il testo sotto il post",

  // The whole conversation
  commentsOrderLabel: "Ordine dei commenti",
  commentsNew: (count) => counted(count, { one: "nuovo", other: "nuovi" }),
  commentsShowAll: (count) => `Mostra tutti i commenti (${count})`,
  commentsFold: "Mostra solo l'ultimo commento",
  commentsNotLoaded: "I commenti non sono arrivati",
  commentsNone: "Non ci sono ancora commenti",
  commentsOf: "Commenti",

  // Writing
  commentSendReply: "Invia la risposta",
  commentYours: "Il tuo commento",
  commentAnswerTo: (author) => `La tua risposta a ${author}`,
  commentChange: "Modifica il tuo commento",
  commentDrop: "Vuoi scartare le modifiche?",
  commentClose: "Chiudi la risposta",
  commentCloseEdit: "Interrompi la modifica",
  commentCoins: "Aggiungi monete per l'autore",
  commentUnsentAnswer: (author) => `La tua risposta a ${author} non è ancora stata inviata`,
  commentUnsentChange: "Hai iniziato a modificare un commento",
  charactersLeft: (count) => counted(count, { one: "carattere disponibile", other: "caratteri disponibili" }),
  charactersOver: (count) => counted(count, { one: "carattere di troppo", other: "caratteri di troppo" }),

  // Below posts
  signToComment: "Accedi per commentare",
  e13029: "Il messaggio è vuoto",
  e13030: "Questo commento è troppo lungo. Accorcialo un po'",
  e13031: "Condividi questo commento",
  e13032: "Vuoi davvero eliminare questo commento?",
  e13033: "Il commento è stato eliminato",
  e13034: "Sì",
  e13035: "No, annulla",
  e13036: "Mostra i commenti precedenti",
  e13037: "Risposte",
  answersCount: (count) => counted(count, { one: "risposta", other: "risposte" }),
  e13038: "Commenta ora",
  e13039: "Commenta ora",
  e13040: "Non puoi ancora scrivere commenti",
  commentBannerTitle: "Commenta questo post",
  commentBannerDescription: `Commentando sblocchi altre funzioni di ${name} e trovi amici 😀`,
  commentBannerTitle2: (author) => `Segui ${author} per vedere altri suoi post`,
  commentBannerDescription2: (author) => `Seguendo ${author} vedrai più contenuti come questo nel tuo feed.`,
  commentBannedWarning: (author) => `${author} ti ha bloccato. Non potrai commentare.`,
  reply: "Rispondi",
  editcomment: "Modifica",
  e13122: "Ultimi commenti",
  showhiddenComment: "Mostra",
  lockedaccountacomment:
    "L'account di chi ha scritto questo commento è bloccato per le segnalazioni ricevute o per decisione della giuria",
  blockedbymeHiddenCommentLabel: "Questo commento è nascosto perché hai bloccato chi l'ha scritto",
  hiddenCommentsLabel: "Questo commento è nascosto perché chi l'ha scritto ha una valutazione bassa",

  // Hidden ones
  hiddenCommentLabel:
    "Questo commento è nascosto perché ha una valutazione bassa o perché chi l'ha scritto ti ha bloccato",
  hiddenCommentLabelLink:
    "Il commento è nascosto perché contiene un link a un sito esterno e chi l'ha scritto non ha ancora valutazioni sufficienti.",
});
