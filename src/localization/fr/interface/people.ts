/** Lists of people, search, and recommended authors and posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (name: string): Catalogue => ({
  // People
  users: "Personnes",
  userstx: "personnes",
  user: "personne",
  postscount: "Publications",
  about: "À propos",
  posts: "Publications",
  showmoreusers: "Voir plus de personnes",
  followersCount: (count) => counted(count, { one: "abonné", other: "abonnés" }),
  horizontalSearchUsers: "Comptes",
  information: "Informations",
  showblockedusers: "Voir les utilisateurs bloqués",
  e13290: "Voulez-vous suivre cet auteur ?",
  subscribers3: "Abonnés",
  e13263: "Suivre et être averti de chaque publication",
  e13264: "Suivre sans notifications",
  lunsubscribe: "Voulez-vous ne plus suivre cet auteur ?",
  lprivatepublic: "Qui peut voir que vous suivez cet auteur ?",
  lprivate: "Moi uniquement",
  lpublic: "Tout le monde",

  // Search
  searchRecent: "Récentes",
  searchbytext: "Rechercher par texte",
  searchbytags: "Rechercher par tags",
  e13156: "Pour préciser la recherche",
  e13157: "Aucun résultat pour",
  e13158: "Essayez d'autres mots.",
  e13159: "Saisissez ce que vous cherchez",
  e13146: "Il n'y a plus d'autres publications",
  gotopage: "Aller à la page",

  // Recommendations
  topAuthors: "Auteurs recommandés",
  recommendedPosts: "Publications recommandées",
  norecommendedvideos: "Il n'y a pas encore de vidéos recommandées",
  recommendations_menu_caption: "Pourquoi je vois ça ?",
  recommendations_caption_tags: "Thèmes qui vous intéressent",
  recommendations_caption_users: "Personnes à qui vous réagissez",
  recommendations_caption_disclamer: `Ces statistiques restent sur votre appareil. Elles ne sont envoyées ni aux serveurs de ${name} ni à qui que ce soit`,
  recommendations_tags_table_caption: "Tag, probabilité, points, date de la dernière interaction",
  recommendations_tags_completed_caption: "Thèmes de cette publication",
  recommendations_tags_anotherShares: "Autres publications sur ces thèmes",
});
