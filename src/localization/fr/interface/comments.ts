/** The conversation under a post: writing, rating and finding one's way in it. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";
import { de } from "../elision";

const counted = counting("fr");

export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `Commentaire ${de(author)}`,
  commentOfAuthor: "Auteur",
  commentGood: (count) => (count > 0 ? `Bon commentaire, ${count}` : "Bon commentaire"),
  commentBad: (count) => (count > 0 ? `Mauvais commentaire, ${count}` : "Mauvais commentaire"),
  commentGift: (amount) => `+${amount} ZELT`,
  commentPicture: ({ index, count }) => `Image ${index} sur ${count}`,
  actionWaitConf: "L'action attend la confirmation de la blockchain",
  commentFailed: "Ce commentaire n'a pas été envoyé",
  commentGivenBack: "Le réseau a refusé votre commentaire. Vous retrouvez votre texte sous la publication",

  // The whole conversation
  commentsOrderLabel: "Ordre",
  commentsNew: (count) => counted(count, { one: "nouveau", other: "nouveaux" }),
  commentsShowAll: (count) => `Voir tous les commentaires (${count})`,
  commentsFold: "Voir seulement le dernier commentaire",
  commentsNotLoaded: "Les commentaires ne se sont pas chargés",
  commentsNone: "Personne n'a encore commenté",
  commentsOf: "Commentaires",

  // Writing
  commentSendReply: "Envoyer la réponse",
  commentYours: "Votre commentaire",
  commentAnswerTo: (author) => `Votre réponse à ${author}`,
  commentChange: "Modifiez votre commentaire",
  commentDrop: "Abandonner vos modifications ?",
  commentClose: "Fermer la réponse",
  commentCloseEdit: "Arrêter la modification",
  commentCoins: "Ajouter des pièces pour l'auteur",
  commentUnsentAnswer: (author) => `Votre réponse à ${author} n'est pas encore envoyée`,
  commentUnsentChange: "Vous avez commencé à modifier un commentaire",
  charactersLeft: (count) => counted(count, { one: "caractère restant", other: "caractères restants" }),
  charactersOver: (count) => counted(count, { one: "caractère de trop", other: "caractères de trop" }),

  // Below posts
  signToComment: "Connectez-vous pour commenter",
  e13029: "Le message est vide",
  e13030: "Ce commentaire est trop long. Raccourcissez-le un peu",
  e13031: "Partager ce commentaire",
  e13032: "Voulez-vous vraiment supprimer ce commentaire ?",
  e13033: "Le commentaire a été supprimé",
  e13034: "Oui",
  e13035: "Non, annuler",
  e13036: "Voir les commentaires précédents",
  e13037: "Réponses",
  answersCount: (count) => counted(count, { one: "réponse", other: "réponses" }),
  e13038: "Écrivez un commentaire",
  e13039: "Commentez",
  e13040: "Vous ne pouvez pas encore commenter",
  commentBannerTitle: "Commentez cette publication",
  commentBannerDescription: `Commenter ouvre de nouvelles possibilités sur ${name} et vous aide à trouver des amis 😀`,
  commentBannerTitle2: (author) => `Suivez ${author} pour voir plus de ses publications`,
  commentBannerDescription2: (author) => `Suivre ${author} affichera plus de contenus de ce type dans votre fil.`,
  commentBannedWarning: (author) => `${author} vous a bloqué. Vous ne pouvez pas commenter ici.`,
  reply: "Répondre",
  editcomment: "Modifier",
  e13122: "Derniers commentaires",
  showhiddenComment: "Voir",
  lockedaccountacomment:
    "Le compte de l'auteur de ce commentaire est bloqué à la suite de signalements ou d'une décision du jury",
  blockedbymeHiddenCommentLabel: "Ce commentaire est masqué parce que vous avez bloqué son auteur",
  hiddenCommentsLabel: "Ce commentaire est masqué parce que son auteur est mal noté",

  // Hidden ones
  hiddenCommentLabel: "Ce commentaire est masqué parce qu'il est mal noté ou que son auteur vous a bloqué",
  hiddenCommentLabelLink:
    "Ce commentaire est masqué : il contient un lien vers un autre site, et la réputation de son auteur est encore trop faible.",
});
