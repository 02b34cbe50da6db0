/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "Pour le moment, 1 et 2 étoiles sont réservées aux contenus interdits :",
  lowstar_reason_1: "Érotisme ou pornographie",
  lowstar_reason_2: "Exploitation d'enfants",
  lowstar_reason_3: "Menace directe de violence",
  lowstar_reason_4: "Drogues illégales",
  lowstar_reason_5: "Contenu protégé par le droit d'auteur",
  lowstar_reason_6: "Spam",
  lowstar2: "Ne donnez pas 1 ou 2 étoiles pour d'autres raisons.",
  lowstar3: "Si une publication ne vous plaît pas, passez à la suivante ou bloquez son auteur.",
  lowstaragree: "Je confirme que cette publication contient un de ces types de contenu interdit",
  e13148: "Voulez-vous signaler cette publication ?",
  lcomlaindialog: "Voulez-vous signaler cette publication ?",
  complain_success: "Votre signalement a été envoyé",

  // The jury
  juryQuestionPost: `Confirmez-vous que cette publication n'a pas sa place sur ${name} pour la raison suivante`,
  juryQuestionComment: `Confirmez-vous que ce commentaire n'a pas sa place sur ${name} pour la raison suivante`,
  juryQuestionUser: `Confirmez-vous que cet utilisateur enfreint les règles de ${name} pour la raison suivante`,
  juryvote_success: "Votre vote a été envoyé",
  juryconfirm: "Confirmez-vous votre décision ?",
  juryCaptionPost: `Cette publication enfreint-elle les règles de ${name} ?`,
  juryCaptionComment: `Ce commentaire enfreint-il les règles de ${name} ?`,
  juryCaptionUser: `Ce profil enfreint-il les règles de ${name} ?`,
  juryCaptionCollection: `Cette collection (titre, description, couverture) enfreint-elle les règles de ${name} ?`,
  juryCaptionReason: "Raison",
  juryYes: "Oui",
  juryNo: "Non",
  juryEmpty: "Il n'y a rien à juger pour le moment",
  sysmodcrv: "La modération des contenus sur Corvella",
});
