/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Commenta",
  complain: "Segnala",
  hide: "Nascondi",
  post: "Pubblica",
  hiddenCommentLabel:
    "Questo commento è nascosto perché ha una valutazione bassa o perché chi l'ha scritto ti ha bloccato",
  hiddenCommentLabelLink:
    "Il commento è nascosto perché contiene un link a un sito esterno e chi l'ha scritto non ha ancora valutazioni sufficienti.",
});
