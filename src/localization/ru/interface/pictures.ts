/** Choosing, taking and uploading pictures. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  saveimage: "Сохранить изображение",
});
