/** What somebody has done and what it has brought: the list of activities, statistics, reputation and limits. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for a person's activity, statistics, reputation and limits. The
 * plural helper is bound to Spanish once, when the module loads, and the entries that depend on a
 * number share it. Calling texts with the name of the network gives the catalogue: most entries
 * are finished strings, and those that need a number are functions called later.
 */
const counted = counting("es");

/**
 * The name is written into the strings during this call, so another name needs another call.
 * Phrases such as the one for sentmoney stop before their object, and whoever shows them has to
 * put the person after them.
 */
export const texts = (name: string): Catalogue => ({
  // One's activity
  ractivities: "Mi actividad",
  rall: "Todo",
  rinteractions: "Interacciones",
  rblocking: "Bloqueos",
  rblockinglist: "Usuarios bloqueados",
  rcomment: "Comentarios",
  rsubscriber: "Seguimientos",
  a_unabledvideo: "El video no está disponible en este momento",
  rvideo: "Videos",
  contentscore: "Has valorado la publicación",
  commentscorelike: "Te ha gustado el comentario",
  commentscoredislike: "No te ha gustado el comentario",
  commented: "Has comentado la publicación",
  ranswer: "Has respondido al comentario",
  sentmoney: "Has enviado monedas a",
  a_unsubscribe: "Has dejado de seguir a",
  a_subscribe: "Has empezado a seguir a",
  a_collection: "Has creado una colección",
  // Without a count, or with 0, the phrase stays open, like a_unblock, so that a person can follow
  // it. With 3 it speaks of several users through counted, with 1 of one. The template adds no
  // number itself and leaves that to counted.
  a_block: (count) =>
    count ? `Has bloqueado a ${counted(count, { one: "usuario", other: "usuarios" })}` : "Has bloqueado a",
  a_unblock: "Has desbloqueado a",
  a_boost: "Has impulsado la publicación ",
  a_empty: "No hay estadísticas de los últimos 3 meses",

  // Statistics and reputation
  referralsCount: "Personas que se han unido con tu enlace",
  // The limit is the number of comments that a user has to exceed, not the number of users found.
  // It therefore chooses between "vez" for 1 and "veces" for 5, while "Usuarios" stays plural.
  commentatorsCount: (limit) =>
    `Usuarios que te han comentado más de ${counted(limit, { one: "vez", other: "veces" })}`,
  from: "Desde",
  to: "hasta",
  apply: "Aplicar",
  sreps: "Reputación y límites",
  sdisconnected: "Sin conexión con un nodo",
  suseractivation: "Activación",
  sprofile: "Perfil",
  spc: "Publicaciones",
  spv: "Publicaciones con video",
  spa: "Publicaciones con audio",
  ssc: "Estrellas",
  ccc: "Comentarios",
  crc: "Valoraciones de comentarios",
  artc: "Artículos",
  stp: "Principiante",
  stpg: "Destacado",
  stpreal: "Verificado",
  stpdev: `Desarrollador de ${name}`,
  stpmoderator: "Moderador",
  trialreputationtip:
    "Para ser un usuario destacado necesitas una reputación válida: al menos 100 personas distintas con reputación alta tienen que valorar bien lo que publicas (después de 3 meses bastan 30). Además, tu reputación total tiene que llegar como mínimo a 100.",
  trialreputationtipaction: "Más sobre la reputación",
  srep: "Reputación",
  ccpl: "Denuncias",
  ratings123: `Solo los usuarios con reputación alta y al menos 10 publicaciones en el feed pueden dar 1, 2 o 3 estrellas, escribir comentarios y valorarlos negativamente. Así protegemos a los autores, porque ${name} NO pide datos personales para registrarse.`,
  ratingss3: `Solo los usuarios con reputación alta pueden dar 1, 2 o 3 estrellas. Así protegemos a los autores, porque ${name} NO pide datos personales para registrarse.`,
  limits: "Límites",
  hodoiearnmore: "¿Cómo puedo ganar más?",
  e13192: "Nivel",
  e13193: "Bonificación",
  e13194: "Reputación y recompensas",
  e13195: "Límites",
});
