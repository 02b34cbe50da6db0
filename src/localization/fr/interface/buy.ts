/** Buying coins, and paying for them in another currency. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (): Catalogue => ({
  // Buying coins
  buyforcrypto: "Acheter avec une autre cryptomonnaie",
  buywithcreditcard: "Acheter par carte",
  buylogo: "Acheter des Zeltcoin (ZELT)",
  buypeertopeer: "Acheter à d'autres personnes",
  buy: "Acheter",
  stakelogo: "Staking de WZELT",
  stakewrap: "Convertir des ZELT en WZELT",
  zelt_stake_info:
    "Un WZELT est un ZELT sous la forme d'un jeton Ethereum. Il vous faut un portefeuille de navigateur, par exemple Metamask.",
  stakewzelt: "Staking de WZELT",
  zelt_application_info: "Achetez des ZELT dans une mini-application de paiement",
  buyswipelux: "Acheter dans une mini-application",
  buycard: "Acheter par carte",
  buyusers: "Acheter à d'autres personnes",
  buyviacrypto: "Acheter avec une autre cryptomonnaie",
  buyzeltexchnage: "Acheter sur une plateforme d'échange",
  buyzeltexchnage_info: "Payez avec une autre cryptomonnaie ou par carte",
  buyzeltexchnagep2p: "Acheter à d'autres personnes",
  howToBuy: "Comment acheter des ZELT",
  zelt_commerce_tag_share_error:
    "Le tag « zelt_commerce » doit être seul, et sa publication ne peut contenir ni vidéo ni image",
  zelt_commerce_info:
    "Personne ne contrôle les échanges de ZELT entre particuliers : ils se font à vos risques et périls.",
  e13181: "Nous n'avons pas pu créer l'offre. Réessayez",
  e13197: "Obtenir des pièces",

  // Paying in another currency
  notselected: "Aucun choix",
  donation: "Don",
  e13074: (minutes) =>
    `En attente du paiement. L'adresse est valable ${counted(minutes, { one: "minute", other: "minutes" })}`,
  e13075: "Le délai de ce paiement est écoulé",
  reactivate: "Réactiver",
  e13076: "Scannez ce code pour payer",
  e13204: "Adresse pour vos ZELT",
  e13205: "Options",
  e13206: "Vous recevez",
  e13207: "Vous envoyez",
  e13208: "Disponible",
  e13209: "Acheter avec une autre cryptomonnaie",
  e13210: "Nouveau paiement",
  e13211: "Remplissez ces champs",
  amount: "Montant",
  label: "Libellé",
  message: "Message",
  copylink: "Copier le lien",
  e13212: "Créer un code QR",
  e13213: "Adresse du destinataire",
  process: "Suivant",
  source: "Depuis",
  yourmessage: "Votre message",
  e13214: "Montant en ZELT",
  currency: "Devise",
  e13215: "Choisissez une devise",
  e13216: "Devise actuelle",
  e13217: "Le délai de ce paiement est écoulé.",
  e13218: "En attente de la confirmation du réseau",
  e13219: "Envoi de vos ZELT",
  e13220: "Vos ZELT sont arrivés",
  e13221: "Voulez-vous effacer ce que nous savons de ce paiement ? Le paiement lui-même ne peut pas être arrêté.",
  e13198: "Temps d'attente prévu",
  dealList: "Liste des achats",
  dealOpen: "Détails",
  dealUpdate: "Actualiser",
  dealError: (number) => `Un problème est survenu. Rechargez la page et réessayez (erreur : ${number})`,
});
