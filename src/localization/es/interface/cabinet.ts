/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for the list of one's own videos: sorting, the state of each video,
 * failed requests and removal. The questions about removal differ by case, because a video with a
 * post leaves that post behind, and a video whose server has left the network can only be taken
 * off the list. The functions insert names, dates and sizes that are ready to read.
 */
export const texts = (): Catalogue => ({
  cabinet_upload: "Subir",
  cabinet_search: "Busca en tus videos",
  cabinet_id_desc: "Los más nuevos",
  cabinet_id_asc: "Los más antiguos",
  cabinet_score_desc: "Los mejor valorados",
  cabinet_score_asc: "Los peor valorados",
  cabinet_comment_desc: "Con más comentarios",
  cabinet_comment_asc: "Con menos comentarios",
  // The size needs its unit already, as in "Quedan 2 GB". When there is no limit, cabinet_noLimit
  // stands in its place.
  cabinet_left: (size) => `Quedan ${size}`,
  cabinet_noLimit: "Sin límite",
  // Meant for a video without a post: the sentence makes the date depend on its not being
  // published.
  cabinet_kept: (date) => `Se queda aquí hasta el ${date} si no lo publicas`,
  cabinet_processed: "El servidor lo está preparando. Después podrás publicarlo",
  cabinet_silent: "Su servidor no responde",
  cabinet_gone: "Su servidor ya no tiene este video. La publicación sigue ahí",
  cabinet_goneLabel: "Eliminado",
  cabinet_changing: "Cambiando",
  cabinet_changingNote: "Tu nuevo texto aparecerá en un minuto, más o menos",
  cabinet_posting: "Publicando",
  cabinet_removing: "Eliminando",
  // The servers are put into the sentence as one piece of text. An array would be joined by commas
  // without spaces, so a readable list has to be made first.
  cabinet_serversSilent: (servers) =>
    `Sin respuesta de ${servers}. Sus videos están en la lista, pero puede faltar parte de sus datos`,
  cabinet_listMissing:
    "Tu servidor de video no ha enviado la lista de tus videos. Aquí están los que recuerda este dispositivo",
  cabinet_postsUnknown: "No hemos podido saber cuáles de estos videos ya has publicado",
  cabinet_postedMissing: "No hemos podido cargar todos tus videos publicados",
  cabinet_quotaMissing: "No hemos podido cargar tu límite",
  cabinet_notFound: "Ninguno de tus videos tiene estas palabras",
  // The quotation marks are part of the phrase, so an empty name would leave «». The words under
  // cabinet_unnamed can fill that place.
  cabinet_more: (name) => `Más opciones para «${name}»`,
  cabinet_removeTitle: (name) => `¿Eliminar «${name}»?`,
  cabinet_removeQuestion: "El video desaparece de su servidor para siempre.",
  cabinet_removePostedQuestion:
    "El video desaparece de su servidor para siempre. Tu publicación se queda, con sus comentarios, pero ya no muestra ningún video.",
  cabinet_leftQuestion:
    "El servidor de este video ha dejado la red, así que allí nadie puede eliminarlo. ¿Quitarlo de esta lista?",
  cabinet_takeOff: "Quitarlo de la lista",
  cabinet_leftPosted:
    "El servidor del video ha dejado la red, así que nadie puede eliminarlo allí. La publicación sí se puede eliminar.",
  cabinet_keep: "Conservarlo",
  cabinet_unnamed: "Sin nombre",
});
