/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

/**
 * Builds the Italian text of a page that describes the network and collects a name and an email
 * address. The network's name is filled in when texts is called, while the site and the email
 * address come later, through functions.
 */
export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - il social network decentralizzato sulla blockchain`,
  // Combines the name held from the outer call, used twice, with the site passed now, which ends
  // the sentence without a full stop.
  presentation_words: (site) =>
    `${name} è un luogo per pubblicare e incontrarsi che non appartiene a nessuno: post, video e monete stanno su una blockchain, e chiunque può averne una copia. Nessuno può chiudere o spegnere ${name}. Unisciti a noi su ${site}`,
  presentation_film: "Film sulla rete",
  presentation_join: "Ricevi le novità per email",
  presentation_name: "Il tuo nome",
  presentation_send: "Iscriviti",
  presentation_failed: "Non siamo riusciti a inviare. Riprova",
  presentation_joined: (email) => `Grazie. Scriveremo a ${email}`,
});
