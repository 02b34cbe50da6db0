/** Lists of people, search, and recommended authors and posts. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // People
  users: "Persone",
  userstx: "persone",
  user: "persona",
  postscount: "Post",
  about: "Chi è",
  posts: "Post",
  showmoreusers: "Mostra altre persone",
  followersCount: (count) => `${count} follower`,
  horizontalSearchUsers: "Account",
  information: "Informazioni",
  showblockedusers: "Mostra gli utenti bloccati",
  e13290: "Vuoi seguire questo autore?",
  subscribers3: "Follower",
  e13263: "Segui e ricevi una notifica per ogni nuovo post",
  e13264: "Segui senza notifiche",
  lunsubscribe: "Vuoi smettere di seguire questo autore?",
  lprivatepublic: "Chi può vedere che segui questo autore?",
  lprivate: "Solo io",
  lpublic: "Tutti",

  // Search
  searchRecent: "Recenti",
  searchbytext: "Cerca nel testo",
  searchbytags: "Cerca nei tag",
  e13156: "Per restringere i risultati",
  e13157: "Non abbiamo trovato nulla per",
  e13158: "Prova con altre parole.",
  e13159: "Scrivi che cosa cerchi",
  e13146: "Non ci sono altri post",
  gotopage: "Vai alla pagina",

  // Recommendations
  topAuthors: "Autori consigliati",
  recommendedPosts: "Post consigliati",
  norecommendedvideos: "Non ci sono ancora video consigliati",
  recommendations_menu_caption: "Perché vedo questo?",
  recommendations_caption_tags: "Temi che ti interessano",
  recommendations_caption_users: "Persone a cui reagisci",
  recommendations_caption_disclamer: `Le statistiche restano solo sul tuo dispositivo. Non vanno ai server di ${name} né a nessun altro`,
  recommendations_tags_table_caption: "Tag, probabilità, punti, data dell'ultima interazione",
  recommendations_tags_completed_caption: "Temi di questo post",
  recommendations_tags_anotherShares: "Altri post su questi temi",
});
