/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "buy-zelt",
      name: "Comment acheter des ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "Où puis-je acheter des ZELT ?",
          a: markup`<p>À d'autres personnes sur ${name}, contre de l'argent, ou dans votre portefeuille avec une autre cryptomonnaie : appuyez-y sur « ${e("buy")} ».</p>`,
        },
        {
          id: "buy-zelt23",
          q: "Comment trouver un vendeur ?",
          a: markup`<p>Regardez les offres du marché et qui les a écrites. Choisissez quelqu'un qui a une bonne réputation et qui est ici depuis longtemps.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "De quoi parler d'abord ?",
          a: markup`<p>Du prix, de la façon de payer et de qui commence. Écrivez au vendeur dans le chat, et gardez-y ce que vous avez convenu.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "De quoi le vendeur a-t-il besoin ?",
          a: markup`<p>Seulement de votre adresse. Elle se trouve dans votre portefeuille, sous « ${e("wrecieve")} ». Ne donnez jamais vos douze mots à personne : ils ouvrent votre compte.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "Quand les pièces arrivent-elles ?",
          a: markup`<p>En général quelques minutes après leur envoi. Votre portefeuille les affiche tout seul.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "Et si quelque chose se passe mal ?",
          a: markup`<p>Personne ne peut faire revenir un paiement, pas même ${name}. Commencez donc par un petit montant, et achetez-en plus quand il est arrivé.</p>`,
        },
      ],
    },
  ],
});

export default questions;
