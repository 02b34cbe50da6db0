/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - le réseau social décentralisé sur la blockchain`,
  presentation_words: (site) =>
    `${name} est un lieu de publication et de rencontre qui n'appartient à personne : publications, vidéos et pièces se trouvent sur une blockchain, et chacun peut en garder une copie. Personne ne peut fermer ni éteindre ${name}. Rejoignez-nous sur ${site}`,
  presentation_film: "Film sur le réseau",
  presentation_join: "Recevoir nos nouvelles par e-mail",
  presentation_name: "Votre nom",
  presentation_send: "S'inscrire",
  presentation_failed: "L'envoi n'a pas fonctionné. Veuillez réessayer",
  presentation_joined: (email) => `Merci. Nous écrirons à ${email}`,
});
