/** The captcha. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  e13109: "Scrivi le parole dell'immagine per ricevere Zeltcoin e continuare",
  e13109lg: "Scrivi le parole dell'immagine per continuare",
  e13109h: "Tocca gli esagoni per ricomporre l'immagine, poi scrivi il testo che vedi",
  captchaTitle: "Sei una persona?",
  captchaTile: (tile) => `Gira il pezzo ${tile}`,
  e13110: "Scrivi le parole",
  e13118: "Le parole non corrispondono",
});
