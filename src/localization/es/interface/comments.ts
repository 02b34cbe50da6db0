/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for the conversation under a post, from a single comment to the whole
 * list, the writing field and the reasons for hiding a comment. The plural helper is bound to
 * Spanish once and shared by the entries that count things. Others avoid plurals by placing the
 * number after a colon or in brackets. Functions receive an author, a count or an amount when a
 * comment is shown, while the network's name is fixed when the catalogue is built.
 */
const counted = counting("es");

/**
 * Here name is the network; people come in later as author, in the functions below.
 */
export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `Comentario de ${author}`,
  commentOfAuthor: "Autor",
  // A count of 0 leaves the number out, so an unrated comment reads "Buen comentario" and one with
  // 5 ratings "Buen comentario, 5".
  commentGood: (count) => (count > 0 ? `Buen comentario, ${count}` : "Buen comentario"),
  // Takes the number of bad ratings as a positive count. A negative one would fall into the branch
  // without a number.
  commentBad: (count) => (count > 0 ? `Mal comentario, ${count}` : "Mal comentario"),
  // The plus sign is fixed, so the amount has to come without a sign: 5 gives "+5 ZELT".
  commentGift: (amount) => `+${amount} ZELT`,
  // The index is shown unchanged and has to start at one: index 1 and count 4 give "Imagen 1 de
  // 4".
  commentPicture: ({ index, count }) => `Imagen ${index} de ${count}`,
  actionWaitConf: "La operación espera la confirmación de la blockchain",
  commentFailed: "Este comentario no se ha enviado",
  commentGivenBack: "La red ha rechazado tu comentario. Encontrarás el texto de nuevo debajo de la publicación",

  // The whole conversation
  commentsOrderLabel: "Orden de los comentarios",
  // The adjective agrees with the count, "nuevo" for 1 and "nuevos" for 3; the noun is left out.
  commentsNew: (count) => counted(count, { one: "nuevo", other: "nuevos" }),
  commentsShowAll: (count) => `Mostrar todos los comentarios (${count})`,
  commentsFold: "Mostrar solo el último comentario",
  commentsNotLoaded: "No hemos podido cargar los comentarios",
  commentsNone: "Nadie ha comentado todavía",
  commentsOf: "Comentarios",

  // Writing
  commentSendReply: "Enviar respuesta",
  commentYours: "Tu comentario",
  commentAnswerTo: (author) => `Tu respuesta a ${author}`,
  commentChange: "Cambia tu comentario",
  commentDrop: "¿Descartar lo que has cambiado?",
  commentClose: "Cerrar la respuesta",
  commentCloseEdit: "Dejar de editar",
  commentCoins: "Añadir monedas para el autor",
  commentUnsentAnswer: (author) => `Tu respuesta a ${author} aún no se ha enviado`,
  commentUnsentChange: "Has empezado a cambiar un comentario",
  // Expects what remains up to the limit. Both noun and adjective change with the number, so each
  // form holds the whole phrase.
  charactersLeft: (count) => counted(count, { one: "carácter disponible", other: "caracteres disponibles" }),
  // Takes the excess as a positive number: 12 characters too many give "Caracteres de más: 12".
  // The number after the colon lets one wording serve for 1 as well.
  charactersOver: (count) => `Caracteres de más: ${count}`,

  // Below posts
  signToComment: "Inicia sesión para comentar",
  e13029: "El mensaje está vacío",
  e13030: "Este comentario es demasiado largo. Acórtalo un poco",
  e13031: "Comparte este comentario",
  e13032: "¿Seguro que quieres eliminar este comentario?",
  e13033: "El comentario se ha eliminado",
  e13034: "Sí",
  e13035: "No, cancelar",
  e13036: "Mostrar comentarios anteriores",
  e13037: "Respuestas",
  answersCount: (count) => counted(count, { one: "respuesta", other: "respuestas" }),
  e13038: "Escribe un comentario",
  e13039: "Escribe un comentario",
  e13040: "No tienes permiso para comentar",
  commentBannerTitle: "Comenta esta publicación",
  commentBannerDescription: `Comentar te abre más funciones de ${name} y te ayuda a hacer amigos 😀`,
  commentBannerTitle2: (author) => `Sigue a ${author} para ver más publicaciones suyas`,
  commentBannerDescription2: (author) => `Seguir a ${author} mostrará más contenido como este en tu feed.`,
  commentBannedWarning: (author) => `${author} te ha bloqueado. No podrás comentar aquí.`,
  reply: "Responder",
  editcomment: "Editar",
  e13122: "Últimos comentarios",
  showhiddenComment: "Mostrar",
  lockedaccountacomment:
    "La cuenta del autor de este comentario está bloqueada por las denuncias recibidas o por decisión del jurado",
  blockedbymeHiddenCommentLabel: "Este comentario está oculto porque has bloqueado a su autor",
  hiddenCommentsLabel: "Este comentario está oculto porque su autor tiene una valoración baja",

  // Hidden ones
  hiddenCommentLabel: "Este comentario está oculto porque tiene una valoración baja o porque su autor te ha bloqueado",
  hiddenCommentLabelLink:
    "Este comentario está oculto porque contiene un enlace externo y su autor aún no tiene suficiente reputación.",
});
