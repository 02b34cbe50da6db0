/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for an author's page. Fixed labels are strings, while entries about a
 * certain author, date or amount are functions that insert what they are given, without formatting
 * it.
 */
export const texts = (): Catalogue => ({
  shareAuthor: "Compartir este autor",
  authorSince: (date) => `Aquí desde ${date}`,
  // Returns only the noun, so the number has to be shown beside it: 1 gives "seguidor", 0 and 2
  // give "seguidores".
  authorFollowers: (count) => (count === 1 ? "seguidor" : "seguidores"),
  authorFollows: (count) => (count === 1 ? "seguido" : "seguidos"),
  authorReputation: "reputación",
  authorSections: (name) => `Publicaciones de ${name}`,
  moreAboutAuthor: (name) => `Más sobre ${name}`,
  sendCoinsTo: (name) => `Enviar monedas a ${name}`,
  chatWith: (name) => `Chatear con ${name}`,
  changeCover: "Cambiar la portada",
  copyName: "Copiar el nombre",
  copyAddress: "Copiar la dirección",
  addressLabel: "Dirección",
  openExplorer: "Ver en el explorador de bloques",
  searchClose: "Cerrar la búsqueda",
  authorFailed: "No hemos podido cargar esta página. Comprueba tu conexión e inténtalo de nuevo",
  monthlyPrice: (amount) => `${amount} ZELT al mes`,
  authorContents: "Contenido",
  // With number 3 and all 12 this reads "3 de 12", so number has to count from one.
  postOf: ({ number, all }) => `${number} de ${all}`,
});
