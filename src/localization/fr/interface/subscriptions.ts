/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  managePaidSubscription: "Abonnements privilégiés",
  paidsubscription_condition_caption: "Réglage des abonnements privilégiés",
  paidsubscription_condition_text:
    "Fixez le prix d'un abonnement privilégié à votre page : vous pourrez alors réserver des publications à ceux qui vous soutiennent. Pour les voir, une personne doit vous avoir envoyé au moins ce montant pendant la période.",
  paidsubscription_condition_hyvalue: "Pour six mois",
  paidsubscription_condition_yvalue: "Par an",
  paidsubscription_condition_value: "Prix de l'abonnement privilégié par mois",
  paidsubscription_removecondition: "Arrêter les abonnements privilégiés",
  paidsubscription_removecondition_question:
    "Voulez-vous vraiment arrêter vos abonnements privilégiés ? Tous ceux qui vous suivent pourront alors voir ce que vous y avez publié.",
  paidsubscription_addcondition: "Fixer le prix de l'abonnement privilégié",
  paidsubscription_updatecondition: "Changer le prix de l'abonnement privilégié",
  paidsubscription_updatecondition_question:
    "Voulez-vous vraiment changer le prix de votre abonnement privilégié ? Le nouveau prix vaudra aussi pour vos publications passées.",
  paidsubscription_updatecondition_success:
    "Le prix de votre abonnement privilégié est changé. Il s'appliquera à tous d'ici un jour.",
  getpaidsubscription2: "Prendre un abonnement privilégié",
  getpaidsubscription3: "Renouveler votre abonnement privilégié",
  getpaidsubscription_text: "Vous verrez tout ce que l'auteur publie pour ses abonnés privilégiés.",
  getpaidsubscription_acceptQuestion: "Confirmez-vous les actions suivantes : ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`Envoyer à <b>${author}</b> <b>${amount} ZELT</b> pour un abonnement privilégié`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`Suivre <b>${author}</b>`,
  getpaidsubscription_option_1m: "Acheter un abonnement de 1 mois",
  getpaidsubscription_option_6m: "Acheter un abonnement de 6 mois",
  getpaidsubscription_option_1y: "Acheter un abonnement de 1 an",
  getpaidsubscription_option_1m_p: "Payer le complément pour 1 mois",
  getpaidsubscription_option_6m_p: "Payer le complément pour 6 mois",
  getpaidsubscription_option_1y_p: "Payer le complément pour 1 an",
  getpaidsubscription_select_option: "Choisissez la durée de l'abonnement privilégié",
  getpaidsubscription_option_p: (date) =>
    `L'abonnement se terminera le ${date}, mais vous pourrez le renouveler plus tard pour moins cher.`,
  getPaidSubscription: "Abonnement privilégié",
  getpaidsubscription_paidsuccess_text: "Votre abonnement privilégié est déjà payé.",
  getpaidsubscription_paidsuccess_until: (date) => markup`Abonnement payé jusqu'au <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "Vous avez déjà payé l'accès réservé aux abonnés privilégiés, il ne reste qu'à suivre l'auteur",
  getpaidsubscription_paidsuccess_removecodition_text:
    "L'auteur a arrêté les abonnements privilégiés : tous ceux qui le suivent peuvent maintenant voir ce qui leur était réservé.",
  getpaidsubscription_until: (date) => `jusqu'au ${date}`,
  getpaidsubscription_given: "Déjà donné",
  getpaidsubscription_toPay: "À payer",
  getpaidsubscription_pay: (amount) => `Payer ${amount} ZELT`,
  getpaidsubscription_changed: "Le montant qui manque a changé entre-temps. Rien n'a été payé à l'instant.",
  getpaidsubscription_ends: "Il se termine tout seul : rien ne vous sera prélevé plus tard.",
  getpaidsubscription_noprice: "Cet auteur ne propose pas d'abonnement privilégié.",
});
