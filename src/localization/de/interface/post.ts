/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  moreFrom: (author) => `Mehr von ${author}`,

  // Ratings of posts
  e13149: "Bewertungen von Menschen",
  e13150: "Bewertung des Beitrags",
  e13151: "Diesen Beitrag hat noch niemand bewertet",
  e13152: "Bewertungen von Menschen",
  starssendcomments: "Schreiben Sie dem Autor einen Kommentar",
  starssendcommentn: "Sagen Sie dem Autor, was Ihnen nicht gefallen hat",
  starssendcommentp: "Sagen Sie dem Autor, was Ihnen gefallen hat",
  totalLikes: "Likes insgesamt",

  // Saved posts and videos
  savePost: "Beitrag speichern",
  postsaved: "Beitrag gespeichert",
  deleteSavedPost: "Gespeicherten Beitrag löschen",
  doYouDownloadVideo: "Möchten Sie es auch herunterladen, damit es ohne Verbindung läuft?",
  gotosaved2: "Zu den gespeicherten Beiträgen",
  downloaded: "Heruntergeladen",
  downloadedEmpty: "Hier steht, was Sie herunterladen",
  downloadVideo: "Herunterladen",
  downloadingVideo: "Wird heruntergeladen",
  deleteSavedVideo: "Download löschen",
  downloadShare: "Beitrag speichern",
  deleteSavedShare: "Gespeicherten Beitrag löschen",
  saveshare: "Video auf diesem Gerät speichern",
  gotosaved: "Zu den Downloads",
  successdownloaded: "Auf diesem Gerät gespeichert",
  selectQuality: "Qualität wählen",
  noRoomToSave: "Auf Ihrem Gerät ist kein Platz mehr für diesen Beitrag. Löschen Sie andere, die Sie gespeichert haben",
  filesUnreachable:
    "Wir kommen gerade nicht an die Dateien auf diesem Gerät. Was Sie gespeichert haben, kann noch da sein. Starten Sie die App neu und versuchen Sie es noch einmal",
  downloadAfterStream: "Sie können das Video herunterladen, sobald der Livestream vorbei ist",
  downloadedVideos: "Heruntergeladene Videos",
  deleteAllDownloadedVideos: "Alle löschen",
  deleteVideoDialog: "Dieses Video löschen?",
  deleteAllVideoDialog: "Alle heruntergeladenen Videos löschen?",
  videosDeleted: "Die Videos sind gelöscht",
  noDownloadedVideos: "Keine heruntergeladenen Videos",
  savevideo: "Video herunterladen",
  opennew: "Beitrag öffnen",
  pinning: "Anheften",
  e13129: "Angehängte Bilder",
  e13132: "bewertet",
  postInRelay: "Dieser Beitrag wird noch verarbeitet und dann in der Blockchain veröffentlicht",
  postby: "Beitrag von",

  // A post's menu
  editpost: "Beitrag bearbeiten",
  removepost: "Beitrag löschen",
  removePostDialog: "Diesen Beitrag löschen?",
  opennewwindow: "In neuem Fenster öffnen",
  pin: "Beitrag anheften",
  pinPostDialog: "Diesen Beitrag oben an Ihre Seite anheften?",
  unpin: "Beitrag nicht mehr anheften",
  unpinPostDialog: "Diesen Beitrag nicht mehr anheften?",
  reportpost: "Beitrag melden",
});
