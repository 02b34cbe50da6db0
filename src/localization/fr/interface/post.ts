/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";
import { de } from "../elision";

export const texts = (): Catalogue => ({
  moreFrom: (author) => `Autres publications ${de(author)}`,

  // Ratings of posts
  e13149: "Notes des lecteurs",
  e13150: "Note de la publication",
  e13151: "Personne n'a encore noté cette publication",
  e13152: "Notes des lecteurs",
  starssendcomments: "Laissez un commentaire à l'auteur",
  starssendcommentn: "Dites à l'auteur ce qui ne vous a pas plu",
  starssendcommentp: "Dites à l'auteur ce qui vous a plu",
  totalLikes: "Total des mentions J'aime",

  // Saved posts and videos
  savePost: "Enregistrer la publication",
  postsaved: "Publication enregistrée",
  deleteSavedPost: "Supprimer la publication enregistrée",
  doYouDownloadVideo: "Voulez-vous aussi télécharger le contenu, pour en profiter sans connexion ?",
  gotosaved2: "Voir les publications enregistrées",
  downloaded: "Téléchargements",
  downloadedEmpty: "Vos téléchargements apparaîtront ici",
  downloadVideo: "Télécharger",
  downloadingVideo: "Téléchargement",
  deleteSavedVideo: "Supprimer le téléchargement",
  downloadShare: "Enregistrer la publication",
  deleteSavedShare: "Supprimer la publication enregistrée",
  saveshare: "Enregistrer la vidéo sur cet appareil",
  gotosaved: "Voir les téléchargements",
  successdownloaded: "Enregistré sur cet appareil",
  selectQuality: "Choisissez la qualité",
  noRoomToSave:
    "Il n'y a plus de place pour cette publication sur votre appareil. Supprimez-en d'autres que vous avez enregistrées",
  filesUnreachable:
    "Les fichiers de cet appareil sont inaccessibles pour le moment. Ce que vous avez enregistré est peut-être toujours là. Redémarrez l'application et réessayez",
  downloadAfterStream: "Vous pourrez télécharger la vidéo une fois le direct terminé",
  downloadedVideos: "Vidéos téléchargées",
  deleteAllDownloadedVideos: "Tout supprimer",
  deleteVideoDialog: "Voulez-vous supprimer cette vidéo ?",
  deleteAllVideoDialog: "Voulez-vous supprimer toutes les vidéos téléchargées ?",
  videosDeleted: "Les vidéos sont supprimées",
  noDownloadedVideos: "Aucune vidéo téléchargée",
  savevideo: "Télécharger la vidéo",
  opennew: "Ouvrir la publication",
  pinning: "Épinglage en cours",
  e13129: "Images jointes",
  e13132: "a noté",
  postInRelay: "Cette publication est en préparation avant son envoi à la blockchain",
  postby: "Publié par",

  // A post's menu
  editpost: "Modifier la publication",
  removepost: "Supprimer la publication",
  removePostDialog: "Voulez-vous supprimer cette publication ?",
  opennewwindow: "Ouvrir dans une nouvelle fenêtre",
  pin: "Épingler la publication",
  pinPostDialog: "Voulez-vous épingler cette publication sur votre page ?",
  unpin: "Désépingler",
  unpinPostDialog: "Voulez-vous désépingler cette publication ?",
  reportpost: "Signaler la publication",
});
