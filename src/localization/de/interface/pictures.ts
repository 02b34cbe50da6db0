/** Choosing, taking and uploading pictures. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  saveimage: "Bild speichern",
  picturesDrop: "Bilder hierher ziehen oder auswählen",
  pictureDrop: "Ein Bild hierher ziehen oder auswählen",
  picturesAdd: "Bilder hinzufügen",
  pictureReplace: "Ein anderes Bild auswählen",
  pictureNumber: (place) => `Bild ${place}`,
  pictureRemove: (place) => `Bild ${place} entfernen`,
  pictureEdit: (place) => `Bild ${place} bearbeiten`,
  pictureAgain: (place) => `Bild ${place} noch einmal hochladen`,
  pictureProgress: (place) => `Hochladen von Bild ${place}`,
  pictureUnreadable: (name) => `Das Bild ${name} lässt sich nicht lesen`,
  picturesFailed: (count) =>
    count === 1 ? "Ein Bild wurde nicht hochgeladen" : `${count} Bilder wurden nicht hochgeladen`,
  picturesUploaded: "Alle Bilder sind hochgeladen",
});
