/** Sharing and embedding, and inviting people. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (name: string): Catalogue => ({
  // Sharing
  copyLink: "Copier le lien",
  includeRefLink: "Ajouter mon lien de parrainage",
  shareVia: "Partager dans un autre service",
  embedding: "Intégrer",
  copyEmbeddingCode: "Copier le code",
  showCode: "Afficher le code",
  embeddingSettings: "Affichage",
  blackTheme: "Fond noir",
  includeComments: "Avec les commentaires",
  showOnlyLast: "Seulement le dernier commentaire",
  inclueComments: "Commentaires",
  showAll: "Tous les commentaires",
  dontShow: "Aucun commentaire",
  removeDescription: "Retirer la description",
  preview: "Aperçu",
  autoplayVideo: "Lire les vidéos automatiquement",
  learnMoreBoost: "En savoir plus sur les boosts",
  onlyVideo: "Seulement la vidéo",
  send: "Envoyer",
  e13175: "Tags correspondants",
  e13176: "Type d'adresse",
  sendMessenger: "Envoyer dans le chat",
  shareviagroupemail: "E-mail",
  shareviagroupmessenger: "Messageries",
  shareviagroupsocial: "Réseaux sociaux",
  shareviagroupblog: "Blogs",
  shareLink: "Partager le lien",
  shareOnCorvella: "Partager sur Corvella",
  sendToChat: "Envoyer le message dans le chat",
  createPost: "Créer et publier la publication",
  e13147: "Partager",
  sharePost: "Partager la publication",
  shareArticle: "Partager l'article",
  continueon: "Continuer sur",
  bestwishes: "Cordialement,",
  goOn: `Continuer sur ${name}`,
  goOnAt: `Continuer sur ${name} :`,

  // Invitations
  e13166: (people) =>
    markup`Vous avez fait venir <b>${counted(people, { one: "personne", other: "personnes" })}</b> sur un réseau libre`,
  e13168: "Vous recevez des pièces pour chaque personne qui s'inscrit grâce à votre lien",
  e13169: "Lien direct",
  e13170: `Invitez des gens sur ${name}`,
  e13171: "Rejoignez-moi sur le réseau libre :",
  e13172: `Inscrivez-vous sur ${name}, et nous recevrons tous les deux des pièces`,
  e13173: "Envoyer par e-mail",
  e13350: `Rejoignez ${name} et gagnez des Zeltcoin`,
});
