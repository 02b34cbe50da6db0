/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Comentar",
  complain: "Denunciar",
  hide: "Ocultar",
  post: "Publicar",
  hiddenCommentLabel: "Este comentario está oculto porque tiene una valoración baja o porque su autor te ha bloqueado",
  hiddenCommentLabelLink:
    "Este comentario está oculto porque contiene un enlace externo y su autor aún no tiene suficiente reputación.",
});
