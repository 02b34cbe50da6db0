/** Choosing, taking and uploading pictures. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for picking, uploading and editing pictures. Messages about one
 * picture take its place in the row, while those about a set take a count. The functions put these
 * values in as they come, so places must be counted from one. The filter entries are display
 * names, each under its own key.
 */
export const texts = (): Catalogue => ({
  saveimage: "Bild speichern",
  e13177: "Foto hochladen",
  // The limit appears twice in the message and comes from a single argument, so both mentions
  // agree: 10 gives "größer als 10 MB" and "weniger als 10 MB".
  photohassizegreater: (megabytes) =>
    `Ihr Foto ist größer als ${megabytes} MB. Bitte laden Sie ein Foto mit weniger als ${megabytes} MB hoch.`,
  invalidformat: "Dieses Bildformat geht nicht. Erlaubt sind nur PNG und JPEG",
  imagegallery: "Bildergalerie",
  useselected: "Auswahl verwenden",
  addAccessToLibrary: "Zugriff auf die Galerie erlauben",
  cameranotavailable: "Die Kamera ist nicht verfügbar",
  photolibrarylimited: "Sie haben nur den Zugriff auf einige Ihrer Fotos erlaubt.",
  photolibrarymanage: "Mehr Fotos auswählen",
  photolibrarylimitedempty: "Sie haben noch keine Fotos ausgewählt",
  photolibraryempty: "In Ihrer Galerie sind keine Fotos",
  image: "Bild",
  file: "Datei",
  e13121: "Keine Bilder gefunden",
  previousPicture: "Voriges Bild",
  nextPicture: "Nächstes Bild",
  // Only the second half of a phrase; the current number has to stand before it.
  ofPictures: (count) => `von ${count}`,
  pictureMissing: "Dieses Bild lässt sich nicht laden",

  // The field where people put pictures
  picturesDrop: "Bilder hierher ziehen oder auswählen",
  pictureDrop: "Ein Bild hierher ziehen oder auswählen",
  picturesAdd: "Bilder hinzufügen",
  pictureReplace: "Ein anderes Bild auswählen",
  // This label and the four after it use the same numbering, so a picture keeps one number across
  // its buttons and its progress.
  pictureNumber: (place) => `Bild ${place}`,
  pictureRemove: (place) => `Bild ${place} entfernen`,
  pictureEdit: (place) => `Bild ${place} bearbeiten`,
  pictureAgain: (place) => `Bild ${place} noch einmal hochladen`,
  pictureProgress: (place) => `Hochladen von Bild ${place}`,
  // Names the file instead of a place, unlike the labels above.
  pictureUnreadable: (name) => `Das Bild ${name} lässt sich nicht lesen`,
  // One picture needs its own sentence, as "ein Bild wurde" becomes "Bilder wurden": 1 gives no
  // digit, 3 gives "3 Bilder wurden nicht hochgeladen". Zero would take the plural too, so call it
  // only after a failure.
  picturesFailed: (count) =>
    count === 1 ? "Ein Bild wurde nicht hochgeladen" : `${count} Bilder wurden nicht hochgeladen`,
  picturesUploaded: "Alle Bilder sind hochgeladen",

  // The editor, with the names of its filters
  pictureEditor: "Bild bearbeiten",
  pictureDone: "Fertig",
  pictureCrop: "Zuschneiden",
  pictureCropDone: "So zuschneiden",
  pictureCropBox: "Der Teil, der bleibt. Pfeiltasten verschieben ihn, mit der Umschalttaste ändern sie seine Größe",
  pictureNotSaved: "Ihre Änderungen ließen sich nicht speichern. Bitte versuchen Sie es erneut",
  filter_normal: "Normal",
  filter_vintage: "Vintage",
  filter_oldBoot: "Alter Stiefel",
  filter_clarity: "Klarheit",
  filter_sunrise: "Sonnenaufgang",
  filter_crossProcess: "Crossentwicklung",
  filter_orangePeel: "Orangenschale",
  filter_love: "Liebe",
  filter_jarques: "Jarques",
  filter_pinhole: "Lochkamera",
});
