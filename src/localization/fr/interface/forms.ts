/** What fields of every form say at their own place. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  fieldMissing: "Remplissez ce champ",
  fieldMissingChoice: "Faites un choix",
  fieldMissingTick: "Cochez cette case pour continuer",
  fieldNumber: "Écrivez un nombre, par exemple 12,5",
  fieldWholeNumber: "Écrivez un nombre entier",
  fieldUnclear: ({ whole, parts }) =>
    `La virgule peut vouloir dire ${whole} ou ${parts}. Écrivez celui que vous voulez`,
  fieldMost: (most) => `Ramené à ${most}, le maximum possible`,
  fieldLeast: (least) => `Porté à ${least}, le minimum possible`,
  fieldTooLittle: (least) => `Au moins ${least}`,
  fieldRounded: (decimals) => `Arrondi à ${decimals} décimales`,
  fieldRoundedWhole: "Arrondi à un nombre entier",
  fieldLong: (most) => `${most} caractères au maximum`,
  fieldSign: (sign) => `Retirez « ${sign} »`,
  fieldNickname: "Seulement des lettres de a à z, des chiffres et _, sans espace",
  fieldEmail: "Une adresse e-mail ressemble à name@example.com",
  fieldLink: "Un lien ressemble à https://example.com",
  fieldPhone: "Écrivez un numéro de téléphone",
  fieldFile: (endings) => `Choisissez un fichier qui finit par ${endings}, de 30 Mo au maximum`,
  fieldShow: "Afficher la saisie",
  fieldTreeSearch: "Rechercher",
  fieldTreeGroup: (name) => `Contenu : ${name}`,
  fieldStrengthSimple: "Facile à deviner",
  fieldStrengthMedium: "Peut mieux faire",
  fieldStrengthStrong: "Solide",
  fieldStrengthSuper: "Très solide",
});
