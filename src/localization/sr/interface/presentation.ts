/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - децентрализована друштвена мрежа на блокчејну`,
  presentation_words: (site) =>
    `${name} је место за објављивање и упознавање које не припада никоме: објаве, видео-снимци и новчићи чувају се на блокчејну, а свако може да има копију. Нико не може да затвори или искључи ${name}. Придружите нам се: ${site}`,
  presentation_film: "Филм о мрежи",
  presentation_join: "Пријавите се за новости",
  presentation_name: "Ваше име",
  presentation_send: "Желим новости",
  presentation_failed: "Слање није успело. Покушајте поново",
  presentation_joined: (email) => `Хвала. Писаћемо на ${email}`,
});
