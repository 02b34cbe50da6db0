/** The captcha. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  e13109: "Saisissez les mots de l'image pour recevoir des Zeltcoin et continuer",
  e13109lg: "Saisissez les mots de l'image pour continuer",
  e13109h: "Touchez les hexagones pour reconstituer l'image, puis saisissez le texte qu'elle montre",
  captchaTitle: "Êtes-vous humain ?",
  captchaTile: (tile) => `Tourner le morceau ${tile}`,
  e13110: "Saisissez les mots",
  e13118: "Les mots ne correspondent pas",
});
