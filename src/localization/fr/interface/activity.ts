/** What somebody has done and what it has brought: the list of activities, statistics, reputation and limits. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (name: string): Catalogue => ({
  // One's activity
  ractivities: "Mon activité",
  rall: "Tout",
  rinteractions: "Interactions",
  rblocking: "Blocages",
  rblockinglist: "Utilisateurs bloqués",
  rcomment: "Commentaires",
  rsubscriber: "Abonnements",
  a_unabledvideo: "La vidéo n'est pas disponible pour le moment",
  rvideo: "Vidéos",
  contentscore: "Vous avez donné une note à",
  commentscorelike: "Vous avez aimé un commentaire écrit par",
  commentscoredislike: "Vous n'avez pas aimé un commentaire écrit par",
  commented: "Vous avez laissé un commentaire à",
  ranswer: "Vous avez répondu à",
  sentmoney: "Vous avez envoyé de l'argent à",
  a_unsubscribe: "Vous ne suivez plus",
  a_subscribe: "Vous suivez",
  a_collection: "Vous avez créé la collection",
  a_block: (count) =>
    count ? `Vous avez bloqué ${counted(count, { one: "utilisateur", other: "utilisateurs" })}` : "Vous avez bloqué",
  a_unblock: "Vous avez débloqué",
  a_boost: "Vous avez donné un boost à ",
  a_empty: "Aucune statistique pour les 3 derniers mois",

  // Statistics and reputation
  referralsCount: "Personnes inscrites grâce à votre lien",
  commentatorsCount: (limit) => `Utilisateurs qui vous ont commenté plus de ${limit} fois`,
  from: "Du",
  to: "au",
  apply: "Appliquer",
  sreps: "Réputation et limites",
  sdisconnected: "Pas de connexion à un nœud",
  suseractivation: "Activation",
  sprofile: "Profil",
  spc: "Publications",
  spv: "Publications vidéo",
  spa: "Publications audio",
  ssc: "Notes",
  ccc: "Commentaires",
  crc: "Notes de commentaires",
  artc: "Articles",
  stp: "Débutant",
  stpg: "Top",
  stpreal: "Vérifié",
  stpdev: `Développeur de ${name}`,
  stpmoderator: "Modérateur",
  trialreputationtip:
    "Pour atteindre le niveau Top, il faut une réputation confirmée : au moins 100 personnes différentes, elles-mêmes au niveau Top, doivent avoir bien noté vos contenus (30 suffisent après 3 mois). Il faut aussi une réputation totale d'au moins 100.",
  trialreputationtipaction: "En savoir plus sur la réputation",
  srep: "Réputation",
  ccpl: "Signalements",
  ratings123: `Seules les personnes qui ont une réputation élevée et au moins 10 publications peuvent donner 1, 2 ou 3 étoiles, écrire des commentaires et mal noter ceux des autres. Cela protège les auteurs, car ${name} ne demande AUCUNE information personnelle à l'inscription.`,
  ratingss3: `Seules les personnes qui ont une réputation élevée peuvent donner 1, 2 ou 3 étoiles. Cela protège les auteurs, car ${name} ne demande AUCUNE information personnelle à l'inscription.`,
  limits: "Limites",
  hodoiearnmore: "Comment gagner plus ?",
  e13192: "Niveau",
  e13193: "Bonus",
  e13194: "Réputation et récompenses",
  e13195: "Limites",
});
