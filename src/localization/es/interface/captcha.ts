/** The captcha. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for the captcha, both for typing words from a picture and for turning
 * hexagonal tiles until the picture is right.
 */
export const texts = (): Catalogue => ({
  e13109: "Escribe las palabras de la imagen para recibir Zeltcoin y continuar",
  e13109lg: "Escribe las palabras de la imagen para continuar",
  e13109h: "Pulsa los hexágonos hasta formar la imagen y escribe el texto que aparece",
  captchaTitle: "¿Eres una persona?",
  // Names one tile by the value given, so that each can be told apart: 4 gives "Girar la pieza 4".
  captchaTile: (tile) => `Girar la pieza ${tile}`,
  e13110: "Escribe las palabras",
  e13118: "Las palabras no coinciden",
});
