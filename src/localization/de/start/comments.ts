/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Kommentar",
  complain: "Melden",
  hide: "Ausblenden",
  post: "Veröffentlichen",
});
