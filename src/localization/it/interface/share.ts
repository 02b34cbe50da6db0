/** Sharing and embedding, and inviting people. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Provides the Italian words for sharing a post or link, setting up an embedded copy, and inviting
 * people. The counting helper is made once at load and serves the invitation text e13166, which
 * puts the counted people in bold through markup. The remaining entries are plain strings, some of
 * them completed with the network's name.
 */
const counted = counting("it");

/**
 * Only entries that contain the name parameter follow it; shareOnCorvella is fixed text.
 * Near-identical keys are separate entries: includeComments reads "Includi i commenti" but
 * inclueComments reads "Commenti", and goOnAt differs from goOn by a final colon, for use before
 * something that follows.
 */
export const texts = (name: string): Catalogue => ({
  // Sharing
  copyLink: "Copia il link",
  includeRefLink: "Includi il mio link d'invito",
  shareVia: "Condividi in un altro servizio",
  embedding: "Incorpora",
  copyEmbeddingCode: "Copia il codice",
  showCode: "Mostra il codice",
  embeddingSettings: "Come appare",
  blackTheme: "Tema nero",
  includeComments: "Includi i commenti",
  showOnlyLast: "Solo l'ultimo commento",
  inclueComments: "Commenti",
  showAll: "Tutti i commenti",
  dontShow: "Nessun commento",
  removeDescription: "Togli la descrizione",
  preview: "Anteprima",
  autoplayVideo: "Fai partire subito i video",
  learnMoreBoost: "Scopri di più sui boost",
  onlyVideo: "Solo il video",
  send: "Invia",
  e13175: "Tag corrispondenti",
  e13176: "Tipo di indirizzo",
  sendMessenger: "Invia in chat",
  shareviagroupemail: "Email",
  shareviagroupmessenger: "App di messaggi",
  shareviagroupsocial: "Social network",
  shareviagroupblog: "Blog",
  shareLink: "Condividi il link",
  shareOnCorvella: "Condividi su Corvella",
  sendToChat: "Invia un messaggio in chat",
  createPost: "Crea e pubblica il post",
  e13147: "Condividi",
  sharePost: "Condividi il post",
  shareArticle: "Condividi l'articolo",
  continueon: "Continua su",
  bestwishes: "A presto,",
  goOn: `Continua su ${name}`,
  goOnAt: `Continua su ${name}:`,

  // Invitations
  e13166: (people) =>
    markup`Hai portato <b>${counted(people, { one: "persona", other: "persone" })}</b> in una rete libera`,
  e13168: "Ricevi monete per ogni persona che si registra dal tuo link",
  e13169: "Link diretto",
  e13170: `Invita altre persone su ${name}`,
  e13171: "Vieni con me nella rete libera:",
  e13172: `Registrati su ${name}, e riceviamo tutti e due qualche moneta`,
  e13173: "Invia per email",
  e13350: `Vieni su ${name} e guadagna Zeltcoin`,
});
