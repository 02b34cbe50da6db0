/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for complaints and for the jury's decisions. The sentence under
 * lowstar1 ends in a colon and lowstaragree speaks of "estos tipos", so both need the list of
 * reasons shown with them. The jury has a separate sentence for each kind of thing judged, since
 * article and noun change with it. Its questions end by announcing a reason, which has to follow
 * them. The answers juryYes and juryNo say "las" for "las normas", so they fit the captions that
 * ask about breaking the rules, not the questions that begin with "¿Confirmas".
 */
export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "Por ahora, 1 y 2 estrellas son solo para contenido prohibido:",
  lowstar_reason_1: "Erotismo o pornografía",
  lowstar_reason_2: "Explotación infantil",
  lowstar_reason_3: "Amenaza directa de violencia",
  lowstar_reason_4: "Drogas ilegales",
  lowstar_reason_5: "Infracción de derechos de autor",
  lowstar_reason_6: "Spam",
  lowstar2: "No des 1 o 2 estrellas por otros motivos.",
  lowstar3: "Si una publicación simplemente no te gusta, pasa de largo o bloquea a su autor.",
  lowstaragree: "Confirmo que esta publicación contiene contenido prohibido de uno de estos tipos",
  e13148: "¿Quieres denunciar esta publicación?",
  lcomlaindialog: "¿Quieres denunciar esta publicación?",
  complain_success: "Tu denuncia se ha enviado",

  // The jury
  juryQuestionPost: `¿Confirmas que esta publicación no debe estar en ${name} por el siguiente motivo?`,
  juryQuestionComment: `¿Confirmas que este comentario no debe estar en ${name} por el siguiente motivo?`,
  juryQuestionUser: `¿Confirmas que este usuario incumple las normas de ${name} por el siguiente motivo?`,
  juryvote_success: "Tu voto se ha enviado",
  juryconfirm: "¿Confirmas tu decisión?",
  juryCaptionPost: `¿Incumple la publicación las normas de contenido de ${name}?`,
  juryCaptionComment: `¿Incumple el comentario las normas de contenido de ${name}?`,
  juryCaptionUser: `¿Incumple el perfil del usuario las normas de contenido de ${name}?`,
  juryCaptionCollection: `¿Incumple la colección (título, descripción, portada) las normas de contenido de ${name}?`,
  juryCaptionReason: "Motivo",
  juryYes: "Sí, las incumple",
  juryNo: "No, no las incumple",
  juryEmpty: "Ahora mismo no hay nada que juzgar",
  sysmodcrv: "Sistema de moderación de contenido de Corvella",
});
