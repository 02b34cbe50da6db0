/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Kommentar",
  complain: "Melden",
  hide: "Ausblenden",
  post: "Veröffentlichen",
  hiddenCommentLabel:
    "Dieser Kommentar ist ausgeblendet, weil er schlecht bewertet ist oder weil sein Autor Sie blockiert hat",
  hiddenCommentLabelLink:
    "Dieser Kommentar ist ausgeblendet: Er enthält einen Link zu einer anderen Website, und dafür reicht die Reputation seines Autors nicht aus.",
});
