/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Commenta",
  complain: "Segnala",
  hide: "Nascondi",
  post: "Pubblica",
});
