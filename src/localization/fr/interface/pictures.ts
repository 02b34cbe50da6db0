/** Choosing, taking and uploading pictures. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (): Catalogue => ({
  saveimage: "Enregistrer l'image",
  e13177: "Ajouter une photo",
  photohassizegreater: (megabytes) =>
    `Votre photo dépasse ${megabytes} Mo. Choisissez une photo de moins de ${megabytes} Mo.`,
  invalidformat: "Ce format ne convient pas. Seules les images png et jpeg sont acceptées",
  imagegallery: "Galerie d'images",
  useselected: "Utiliser la sélection",
  addAccessToLibrary: "Autoriser l'accès à la galerie",
  cameranotavailable: "L'appareil photo n'est pas disponible",
  photolibrarylimited: "Vous avez donné accès à une partie de vos photos.",
  photolibrarymanage: "Choisir plus de photos",
  photolibrarylimitedempty: "Vous n'avez pas encore choisi de photos",
  photolibraryempty: "Votre galerie ne contient pas de photos",
  cameraOpen: "Appareil photo",
  cameraFiles: "Choisir des fichiers",
  cameraTake: "Prendre une photo",
  cameraTurn: "Retourner l'appareil photo",
  cameraAgain: "Prendre une autre photo",
  cameraUse: "Utiliser cette photo",
  image: "Image",
  file: "Fichier",
  e13121: "Aucune image trouvée",
  previousPicture: "Image précédente",
  nextPicture: "Image suivante",
  ofPictures: (count) => `sur ${count}`,
  pictureMissing: "Cette image ne peut pas être chargée",

  // The field where people put pictures
  picturesDrop: "Déposez des images ici ou choisissez-en",
  pictureDrop: "Déposez une image ici ou choisissez-en une",
  picturesAdd: "Ajouter des images",
  pictureReplace: "Choisir une autre image",
  pictureNumber: (place) => `Image ${place}`,
  pictureRemove: (place) => `Retirer l'image ${place}`,
  pictureEdit: (place) => `Modifier l'image ${place}`,
  pictureAgain: (place) => `Téléverser à nouveau l'image ${place}`,
  pictureProgress: (place) => `Téléversement de l'image ${place}`,
  pictureUnreadable: (name) => `Nous ne pouvons pas lire l'image ${name}`,
  picturesFailed: (count) =>
    counted(count, { one: "image n'a pas été téléversée", other: "images n'ont pas été téléversées" }),
  picturesUploaded: "Toutes les images sont téléversées",

  // The editor, with the names of its filters
  pictureEditor: "Retouche d'image",
  pictureDone: "Terminé",
  pictureCrop: "Recadrer",
  pictureCropDone: "Recadrer ainsi",
  pictureCropBox: "La partie à garder. Les flèches la déplacent, avec Maj elles changent sa taille",
  pictureNotSaved: "Nous n'avons pas pu enregistrer vos modifications. Réessayez",
  filter_normal: "Normal",
  filter_vintage: "Rétro",
  filter_oldBoot: "Vieux cuir",
  filter_clarity: "Clarté",
  filter_sunrise: "Aurore",
  filter_crossProcess: "Traitement croisé",
  filter_orangePeel: "Écorce d'orange",
  filter_love: "Amour",
  filter_jarques: "Jarques",
  filter_pinhole: "Sténopé",
});
