/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  moreFrom: (author) => `Más de ${author}`,

  // Ratings of posts
  e13149: "Valoraciones de los usuarios",
  e13150: "Valoración de la publicación",
  e13151: "Nadie ha valorado aún esta publicación",
  e13152: "Valoraciones de los usuarios",
  starssendcomments: "Deja un comentario al autor",
  starssendcommentn: "Cuenta al autor qué no te ha gustado",
  starssendcommentp: "Cuenta al autor qué te ha gustado",
  totalLikes: "Me gusta en total",

  // Saved posts and videos
  savePost: "Guardar publicación",
  postsaved: "Publicación guardada",
  deleteSavedPost: "Eliminar la publicación guardada",
  doYouDownloadVideo: "¿Quieres descargarlo también, para reproducirlo sin conexión?",
  gotosaved2: "Ir a las publicaciones guardadas",
  downloaded: "Descargas",
  downloadedEmpty: "Aquí estará lo que descargues",
  downloadVideo: "Descargar",
  downloadingVideo: "Descargando",
  deleteSavedVideo: "Eliminar la descarga",
  downloadShare: "Guardar la publicación",
  deleteSavedShare: "Eliminar la publicación guardada",
  saveshare: "Guardar el video en este dispositivo",
  gotosaved: "Ir a las descargas",
  successdownloaded: "Guardado en este dispositivo",
  selectQuality: "Elige la calidad",
  noRoomToSave: "No queda espacio para esta publicación en tu dispositivo. Elimina otras que hayas guardado",
  filesUnreachable:
    "Ahora mismo no podemos acceder a los archivos de este dispositivo. Lo que has guardado puede seguir ahí. Reinicia la aplicación e inténtalo de nuevo",
  downloadAfterStream: "Podrás descargar el video cuando termine el directo",
  downloadedVideos: "Videos descargados",
  deleteAllDownloadedVideos: "Eliminar todo",
  deleteVideoDialog: "¿Quieres eliminar este video?",
  deleteAllVideoDialog: "¿Quieres eliminar todos los videos descargados?",
  videosDeleted: "Los videos se han eliminado",
  noDownloadedVideos: "No hay videos descargados",
  savevideo: "Descargar video",
  opennew: "Abrir publicación",
  pinning: "Fijando",
  e13129: "Imágenes adjuntas",
  e13132: "valoró",
  postInRelay: "Esta publicación se está preparando para enviarla a la blockchain",
  postby: "Publicación de",

  // A post's menu
  editpost: "Editar publicación",
  removepost: "Eliminar publicación",
  removePostDialog: "¿Quieres eliminar esta publicación?",
  opennewwindow: "Abrir en una ventana nueva",
  pin: "Fijar publicación",
  pinPostDialog: "¿Quieres fijar esta publicación en tu página?",
  unpin: "Dejar de fijar",
  unpinPostDialog: "¿Quieres dejar de fijar esta publicación?",
  reportpost: "Denunciar publicación",
});
