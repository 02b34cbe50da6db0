/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "Charger le code QR",
  staysafe: "Sur un appareil partagé, ce n'est pas sûr. Voulez-vous continuer ?",
  or: "ou",

  // Sign-up and its key
  id71: "Créer un compte",
  id72: "Déjà un compte ? Se connecter",
  rtip2: (onPhone) =>
    `Voici votre clé privée. Notez-la, enregistrez le code QR sur votre ${onPhone ? "appareil" : "ordinateur"} et ne les perdez pas. Nous ne stockons pas vos données personnelles. Une clé privée perdue ne peut pas être récupérée !`,
  generatepkey: "Créer ma clé privée",
  rtip3: "Gardez votre clé privée en lieu sûr. Nous ne pouvons pas vous la rendre",
  saveqrcode: "Enregistrer le code QR",
  congratulations: markup`Félicitations ! Vous voilà sur <span class="tslabel">${name}</span>`,
  creatingpreloader: "Création de votre compte",
  removepaste: "Vous ne pouvez pas coller ici : il s'agit de vérifier que la clé est bien notée",
  keysnotmatch: "Les clés ne correspondent pas",
  confirmkey: "Confirmez votre clé privée",
  confirmkeyLabel: markup`Confirmez votre clé privée. Saisissez-la ou <b>chargez le code QR</b>`,
  repeatetocreate: "Créer une autre clé",
  confirmcreate: "Créer le compte",
  joinnow: "S'inscrire",
  e13135: "Cet utilisateur n'a pas de clé privée",

  // First steps
  useractivation: "Activation de votre compte",
  wesentmoney: "Nous vous envoyons quelques pièces pour inscrire votre compte",
  wesentmoneym: "Les pièces sont en route",
  wesentmoneydelay: "C'est plus long que d'habitude. Vous pouvez laisser cette page ouverte ou revenir plus tard",
  funetworkproblems: "La connexion rencontre un problème",
  welcometotessarine: `Bienvenue sur ${name}`,
  continuewithvendrix: "Continuer avec Vendrix",
  chooseThemes: "Choisissez des thèmes qui vous intéressent",
  bloggers: "Auteurs",
  chooseBloggers: "Suivez des auteurs populaires",
  showmorebloggers: "Voir plus d'auteurs",
  welcomecaption1: `Écrivez, lisez et discutez sur ${name}`,
  welcomecaption2: "Lisez ce que d'autres passent sous silence",
  welcomecaption3: "Discussions privées sans numéro de téléphone",

  // An account's own pages
  rstate: "Réputation",
  rstatistic: "Statistiques",
  rsystem: "Système",
  rconnection: "Connexion",
  tsrnAddress: `Adresse ${name}`,
});
