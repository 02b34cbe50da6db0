/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  shareAuthor: "Condividi questo autore",
  authorSince: (date) => `Qui da ${date}`,
  authorFollowers: () => "follower",
  authorFollows: (count) => (count === 1 ? "seguito" : "seguiti"),
  authorReputation: "reputazione",
  authorSections: (name) => `I post di ${name}`,
  moreAboutAuthor: (name) => `Di più su ${name}`,
  sendCoinsTo: (name) => `Invia monete a ${name}`,
  chatWith: (name) => `Chatta con ${name}`,
  changeCover: "Cambia la copertina",
  copyName: "Copia il nome",
  copyAddress: "Copia l'indirizzo",
  addressLabel: "Indirizzo",
  openExplorer: "Mostra nell'esploratore dei blocchi",
  searchClose: "Chiudi la ricerca",
  authorFailed: "Non siamo riusciti a caricare questa pagina. Controlla la connessione e riprova",
  monthlyPrice: (amount) => `${amount} ZELT al mese`,
  authorContents: "Contenuti",
  postOf: ({ number, all }) => `${number} di ${all}`,
});
