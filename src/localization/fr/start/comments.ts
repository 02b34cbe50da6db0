/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Commenter",
  complain: "Signaler",
  hide: "Masquer",
  post: "Publier",
});
