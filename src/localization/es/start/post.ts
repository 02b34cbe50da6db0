/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("es");

export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "Publicación",
  share: "Compartir",
  info: "Información",
  pinned: "Fijada",
  unsubscribe: "Dejar de seguir",
  e13130: "Editado",
  e13133: "Compartir",
  donate: "Donar",
  postRemoved: "Esta publicación se ha eliminado",
  postNotFound: "No encontramos esta publicación",
  postNotLoaded: "No hemos podido cargar esta publicación",
  translatePost: "Traducir",
  showOriginal: "Mostrar el original",
  unabletotranslate: "No hemos podido traducir esto. Inténtalo más tarde",
  lockedaccounta: "La cuenta de este autor está bloqueada por las denuncias recibidas o por decisión del jurado",
  countviews: (count) => counted(count, { one: "vista", other: "vistas" }),
  boosted: "Impulsada",
  postInRelay2: "Esta publicación se enviará pronto a la blockchain",
  postWaitDelayed: (time) => `La publicación se publicará: ${time}`,
  poll: "Crear una encuesta",
  reposted: "republicación",
  repost: "Republicar",
  postBy: (author) => `Publicación de ${author}`,
  playVideo: "Reproducir el video",
  pictureOf: ({ index, count }) => `Imagen ${index} de ${count}`,
  starsCount: (count) => counted(count, { one: "estrella", other: "estrellas" }),
  ratingsCount: (count) => counted(count, { one: "valoración", other: "valoraciones" }),
  commentsCount: (count) => counted(count, { one: "comentario", other: "comentarios" }),
  averageRating: (stars) => `Valoración: ${stars} de 5`,
  ownRating: (stars) => `Tu valoración: ${stars} de 5`,
  notRated: "Sin valoraciones",

  // Questions with answers to choose from
  pollQuestion: "Pregunta",
  pollOptions: "Opciones de la encuesta",

  // Hidden posts
  showhiddenPost: "Mostrar la publicación",
  sharevisibilitylabel_sub_post: markup`El autor solo muestra esta <b>publicación</b> a sus seguidores`,
  sharevisibilitylabel_reg_post: markup`El autor solo muestra esta <b>publicación</b> a quienes han iniciado sesión en ${name}`,
  sharevisibilitylabel_sub_article: markup`El autor solo muestra este <b>artículo</b> a sus seguidores`,
  sharevisibilitylabel_reg_article: markup`El autor solo muestra este <b>artículo</b> a quienes han iniciado sesión en ${name}`,
  sharevisibilitylabel_sub_video: markup`El autor solo muestra este <b>video</b> a sus seguidores`,
  sharevisibilitylabel_reg_video: markup`El autor solo muestra este <b>video</b> a quienes han iniciado sesión en ${name}`,
  sharevisibilitylabel_paid_post: markup`El autor solo muestra esta <b>publicación</b> a sus suscriptores privilegiados`,
  sharevisibilitylabel_paid_article: markup`El autor solo muestra este <b>artículo</b> a sus suscriptores privilegiados`,
  sharevisibilitylabel_paid_video: markup`El autor solo muestra este <b>video</b> a sus suscriptores privilegiados`,
  getpaidsubscription: "Obtener suscripción privilegiada",
  sharevisibilitylabel_paid_error: "No hemos podido comprobar tu suscripción privilegiada. Inténtalo más tarde.",
});
