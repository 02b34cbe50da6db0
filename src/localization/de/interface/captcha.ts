/** The captcha. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for the picture puzzle and for typing its words, with a function
 * only for the label of a tile.
 */
export const texts = (): Catalogue => ({
  e13109: "Bitte geben Sie die Wörter aus dem Bild ein. Dann bekommen Sie Zeltcoin, und es geht weiter",
  e13109lg: "Bitte geben Sie die Wörter aus dem Bild ein. Dann geht es weiter",
  e13109h: "Klicken Sie auf die Sechsecke, um das Bild zusammenzusetzen, und geben Sie dann den Text aus dem Bild ein",
  captchaTitle: "Sind Sie ein Mensch?",
  // Puts the tile number in unchanged, so 1 reads "Teil 1 drehen" and counting from zero would
  // show.
  captchaTile: (tile) => `Teil ${tile} drehen`,
  e13110: "Wörter eingeben",
  e13118: "Die Wörter stimmen nicht",
});
