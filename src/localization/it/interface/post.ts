/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

/**
 * Returns the Italian wording for rating a post, keeping posts and videos on the device, and the
 * actions in a post's menu. Some keys share the same words, such as savePost and downloadShare,
 * yet each is a separate entry and can be reworded alone. Two entries are fragments that need text
 * beside them: e13132 ("ha valutato") lacks its subject and postby ("Post di") lacks its author.
 * noRoomToSave tells people to delete other saved posts, while filesUnreachable says that saved
 * things may still be there, so the two must not be swapped.
 */
export const texts = (): Catalogue => ({
  // The author is inserted as given and the result is a plain string. No count is involved, so the
  // plural "Altri post" is fixed, unlike moreOfAuthor among the feed texts, which chooses between
  // singular and plural.
  moreFrom: (author) => `Altri post di ${author}`,

  // Ratings of posts
  e13149: "Valutazioni delle persone",
  e13150: "Valutazione del post",
  e13151: "Nessuno ha ancora valutato questo post",
  e13152: "Valutazioni delle persone",
  starssendcomments: "Lascia un commento per l'autore",
  starssendcommentn: "Di' all'autore che cosa non ti è piaciuto",
  starssendcommentp: "Di' all'autore che cosa ti è piaciuto",
  totalLikes: "Mi piace in totale",

  // Saved posts and videos
  savePost: "Salva il post",
  postsaved: "Post salvato",
  deleteSavedPost: "Elimina il post salvato",
  doYouDownloadVideo: "Vuoi anche scaricarlo, per riprodurlo senza connessione?",
  gotosaved2: "Vai ai post salvati",
  downloaded: "Scaricati",
  downloadedEmpty: "Quello che scarichi sarà qui",
  downloadVideo: "Scarica",
  downloadingVideo: "Download in corso",
  deleteSavedVideo: "Elimina il download",
  downloadShare: "Salva il post",
  deleteSavedShare: "Elimina il post salvato",
  saveshare: "Salva il video su questo dispositivo",
  gotosaved: "Vai agli elementi scaricati",
  successdownloaded: "Salvato su questo dispositivo",
  selectQuality: "Scegli la qualità",
  noRoomToSave: "Sul tuo dispositivo non c'è più spazio per questo post. Eliminane altri che hai salvato",
  filesUnreachable:
    "Ora non riusciamo ad accedere ai file di questo dispositivo. Quello che hai salvato potrebbe esserci ancora. Riavvia l'applicazione e riprova",
  downloadAfterStream: "Potrai scaricare il video quando la diretta sarà finita",
  downloadedVideos: "Video scaricati",
  deleteAllDownloadedVideos: "Elimina tutti",
  deleteVideoDialog: "Vuoi eliminare questo video?",
  deleteAllVideoDialog: "Vuoi eliminare tutti i video scaricati?",
  videosDeleted: "I video sono stati eliminati",
  noDownloadedVideos: "Nessun video scaricato",
  savevideo: "Scarica il video",
  opennew: "Apri il post",
  pinning: "In corso",
  e13129: "Immagini allegate",
  e13132: "ha valutato",
  postInRelay: "Prepariamo questo post per la pubblicazione sulla blockchain",
  postby: "Post di",

  // A post's menu
  editpost: "Modifica il post",
  removepost: "Elimina il post",
  removePostDialog: "Vuoi eliminare questo post?",
  opennewwindow: "Apri in una nuova finestra",
  pin: "Fissa il post in alto",
  pinPostDialog: "Vuoi fissare questo post in alto sulla tua pagina?",
  unpin: "Non fissare più il post",
  unpinPostDialog: "Vuoi smettere di tenere questo post in alto?",
  reportpost: "Segnala il post",
});
