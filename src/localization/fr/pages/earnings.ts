/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  monet_title: "Gagnez de l'argent avec ce que vous écrivez sur Corvella",
  monet_subtitle: "Les annonceurs paient des boosts. Les auteurs se partagent cet argent.",
  monet_howworks_title: "Comment ça marche",
  monet_howworks_text_1:
    "Les annonceurs achètent des Zeltcoin et boostent leurs publications sur Corvella. Une partie revient aux auteurs dont les publications sont lues, notées et discutées. Les annonceurs et ceux qui font tourner un nœud en apprennent plus sur notre site.",
  monet_participation_title: "Qui peut participer",
  monet_participation_text_1:
    "Tous ceux dont les propres publications reçoivent des notes et des commentaires sincères.",
  monet_participation_text_2:
    "Ouvrez votre profil sur Corvella, choisissez la monétisation et activez-la. Pour toute question, écrivez à l'assistance.",
  monet_participation_text_3: "Les publications qui enfreignent les règles ne rapportent rien.",
  monet_monet_withdrawal_title: "Comment recevoir vos revenus",
  monet_monet_withdrawal_text_1:
    "Ils arrivent chaque semaine dans votre portefeuille. Vous pouvez les garder, les dépenser en boosts ou les échanger. S'il manque quelque chose, écrivez à l'assistance.",
  monet_calculation_title: "Comment les paiements sont calculés",
  monet_calculation_text1:
    "Nous comptons les notes et les commentaires que vos publications ont reçus dans la semaine de personnes à la bonne réputation, et nous les comparons à ceux de tous les auteurs.",
  monet_increaseearnings_title: "Comment gagner plus",
  monet_increaseearnings_text1: "Écrivez régulièrement, sur ce que vous connaissez.",
  monet_increaseearnings_text2: "Répondez à ceux qui commentent vos publications.",
  monet_increaseearnings_text3:
    "Partagez vos publications de Corvella sur d'autres sites avec votre lien de parrainage.",
  monet_footer_1: "Écrivez sur Corvella et gagnez des Zeltcoin",
  monet_signup: "Rejoindre Corvella",
  monet_footer_2: "Une question ? Écrivez à l'assistance.",
});
