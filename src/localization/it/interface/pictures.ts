/** Choosing, taking and uploading pictures. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("it");

export const texts = (): Catalogue => ({
  saveimage: "Salva l'immagine",
  e13177: "Carica una foto",
  photohassizegreater: (megabytes) =>
    `La tua foto supera i ${megabytes} MB. Carica una foto di dimensioni inferiori a ${megabytes} MB.`,
  invalidformat: "Formato dell'immagine non valido. Sono ammessi solo png e jpeg",
  imagegallery: "Galleria di immagini",
  useselected: "Usa quelle scelte",
  addAccessToLibrary: "Consenti l'accesso alla galleria",
  cameranotavailable: "Fotocamera non disponibile",
  photolibrarylimited: "Hai consentito un accesso limitato alle tue foto.",
  photolibrarymanage: "Scegli altre foto",
  photolibrarylimitedempty: "Non hai ancora scelto nessuna foto",
  photolibraryempty: "Nella tua galleria non ci sono foto",
  cameraOpen: "Fotocamera",
  cameraFiles: "Scegli i file",
  cameraTake: "Scatta una foto",
  cameraTurn: "Gira la fotocamera",
  cameraAgain: "Scatta un'altra foto",
  cameraUse: "Usa questa foto",
  image: "Immagine",
  file: "File",
  e13121: "Nessuna immagine trovata",
  previousPicture: "Immagine precedente",
  nextPicture: "Immagine successiva",
  ofPictures: (count) => `di ${count}`,
  pictureMissing: "Questa immagine non si può caricare",

  // The field where people put pictures
  picturesDrop: "Trascina qui le immagini o scegline alcune",
  pictureDrop: "Trascina qui un'immagine o scegline una",
  picturesAdd: "Aggiungi immagini",
  pictureReplace: "Scegli un'altra immagine",
  pictureNumber: (place) => `Immagine ${place}`,
  pictureRemove: (place) => `Togli l'immagine ${place}`,
  pictureEdit: (place) => `Modifica l'immagine ${place}`,
  pictureAgain: (place) => `Carica di nuovo l'immagine ${place}`,
  pictureProgress: (place) => `Caricamento dell'immagine ${place}`,
  pictureUnreadable: (name) => `Non riusciamo a leggere l'immagine ${name}`,
  picturesFailed: (count) =>
    counted(count, { one: "immagine non è stata caricata", other: "immagini non sono state caricate" }),
  picturesUploaded: "Tutte le immagini sono state caricate",

  // The editor, with the names of its filters
  pictureEditor: "Modifica dell'immagine",
  pictureDone: "Fatto",
  pictureCrop: "Ritaglia",
  pictureCropDone: "Ritaglia così",
  pictureCropBox: "La parte che resta. Le frecce la spostano, con Maiusc ne cambiano la grandezza",
  pictureNotSaved: "Non siamo riusciti a salvare le modifiche. Riprova",
  filter_normal: "Normale",
  filter_vintage: "Vintage",
  filter_oldBoot: "Vecchio stivale",
  filter_clarity: "Nitidezza",
  filter_sunrise: "Alba",
  filter_crossProcess: "Colori incrociati",
  filter_orangePeel: "Buccia d'arancia",
  filter_love: "Amore",
  filter_jarques: "Jarques",
  filter_pinhole: "Foro stenopeico",
});
