/** Sending coins to many people at once, and one sum in many pieces. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");
const ADDRESS = { one: "adresse", other: "adresses" };

export const texts = (): Catalogue => ({
  manyTitle: "Envoi groupé",
  manyReceivers: "Destinataires",
  manyReceiversExample: "adresse montant\nadresse montant",
  manyMessage: "Message",
  manyMessageExample: "exemple : a:donate",
  manyEmpty: "La liste est vide",
  manyCount: (count) => counted(count, ADDRESS),
  manySkipped: (lines) => `Ces lignes ne contiennent pas une adresse et un montant, elles sont ignorées : ${lines}`,
  manyQuestion: ({ total, count }) => `Voulez-vous vraiment envoyer ${total} à ${counted(count, ADDRESS)} ?`,
  manyQuestionGroups: ({ groups, total, count }) =>
    markup`IMPORTANT ! Il y aura <b>${String(groups)}</b> ${groups === 1 ? "transaction" : "transactions"}. Voulez-vous vraiment envoyer ${total} à ${counted(count, ADDRESS)} ?`,
  manyFee: (fee) => `Les frais de ${fee} sont déduits des montants.`,
  manyUnpaid: (count) =>
    `${counted(count, { one: "adresse n'a rien reçu et reste", other: "adresses n'ont rien reçu et restent" })} dans la liste.`,
  manyDone: "Ce qui a été envoyé",
  manyWaits: "En attente, l'envoi se fera tout seul",
  manyUnclear: "Peut-être arrivé. Ne payez pas une deuxième fois",
  splitTitle: "Envoi en plusieurs parts",
  splitKey: "Clé privée",
  splitKeyHint: "Vide : les pièces viennent de votre compte",
  splitKeyWrong: "Ce n'est pas une clé privée",
  splitOutputs: "Nombre de parts",
  splitMessage: "Votre message",
  splitOwn: "Voulez-vous envoyer les pièces depuis le compte actuel ?",
  splitOwnNo: "Non, annuler",
  splitNoReceiver: "Saisissez l'adresse du destinataire",
  splitNoAmount: "Saisissez un montant",
  splitTooSmall: "Le montant est trop petit pour autant de parts",
  splitPieces: "Parts",
  splitStay:
    "Laissez cette fenêtre ouverte jusque-là : la clé n'est pas enregistrée. Si vous la fermez, le paiement reprendra dès que la clé sera de nouveau utilisée ici",
  splitSignIn:
    "Un paiement précédent de cette clé vers cette adresse est encore en cours. Connectez-vous avec la clé pour le poursuivre",
  splitEarlier: "Un paiement précédent",
  splitEarlierOnly: "Ce que vous venez de saisir n'a pas été envoyé",
  splitDone: "C'est fait !",
});
