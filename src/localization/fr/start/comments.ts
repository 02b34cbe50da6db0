/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Commenter",
  complain: "Signaler",
  hide: "Masquer",
  post: "Publier",
  hiddenCommentLabel: "Ce commentaire est masqué parce qu'il est mal noté ou que son auteur vous a bloqué",
  hiddenCommentLabelLink:
    "Ce commentaire est masqué : il contient un lien vers un autre site, et la réputation de son auteur est encore trop faible.",
});
