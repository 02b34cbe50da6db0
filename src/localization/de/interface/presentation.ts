/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - das dezentrale soziale Netzwerk auf der Blockchain`,
  presentation_words: (site) =>
    `${name} ist ein Ort zum Veröffentlichen und Kennenlernen, der niemandem gehört: Beiträge, Videos und Münzen liegen auf einer Blockchain, und alle dürfen eine Kopie davon haben. Niemand kann ${name} schließen oder abschalten. Kommen Sie zu uns: ${site}`,
  presentation_film: "Film über das Netzwerk",
  presentation_join: "Neuigkeiten per E-Mail bekommen",
  presentation_name: "Ihr Name",
  presentation_send: "Eintragen",
  presentation_failed: "Das ließ sich nicht senden. Bitte versuchen Sie es noch einmal",
  presentation_joined: (email) => `Vielen Dank. Wir schreiben an ${email}`,
});
