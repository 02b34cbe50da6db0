/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Comentar",
  complain: "Denunciar",
  hide: "Ocultar",
  post: "Publicar",
});
