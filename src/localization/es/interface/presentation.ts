/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - la red social descentralizada en la blockchain`,
  presentation_words: (site) =>
    `${name} es un lugar para publicar y conocer gente que no pertenece a nadie: publicaciones, videos y monedas viven en una blockchain, y cualquiera puede guardar una copia. Nadie puede cerrar ni apagar ${name}. Únete en ${site}`,
  presentation_film: "Película sobre la red",
  presentation_join: "Recibir noticias por correo",
  presentation_name: "Tu nombre",
  presentation_send: "Apuntarme",
  presentation_failed: "No hemos podido enviarlo. Inténtalo de nuevo",
  presentation_joined: (email) => `Gracias. Escribiremos a ${email}`,
});
