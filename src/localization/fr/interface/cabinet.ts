/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  cabinet_upload: "Envoyer",
  cabinet_search: "Rechercher dans vos vidéos",
  cabinet_id_desc: "Les plus récentes",
  cabinet_id_asc: "Les plus anciennes",
  cabinet_score_desc: "Les mieux notées",
  cabinet_score_asc: "Les moins bien notées",
  cabinet_comment_desc: "Les plus commentées",
  cabinet_comment_asc: "Les moins commentées",
  cabinet_left: (size) => `${size} restants`,
  cabinet_noLimit: "Sans limite",
  cabinet_kept: (date) => `Reste ici jusqu'au ${date} si vous ne la publiez pas`,
  cabinet_processed: "Le serveur la prépare. Vous pourrez ensuite la publier",
  cabinet_silent: "Son serveur ne répond pas",
  cabinet_gone: "Son serveur n'a plus cette vidéo. La publication est toujours là",
  cabinet_goneLabel: "Supprimée",
  cabinet_changing: "En cours de modification",
  cabinet_changingNote: "Votre nouveau texte apparaîtra dans une minute environ",
  cabinet_posting: "En cours de publication",
  cabinet_removing: "En cours de suppression",
  cabinet_serversSilent: (servers) =>
    `Pas de réponse de ${servers}. Les vidéos qui s'y trouvent sont dans la liste, mais certaines informations peuvent manquer`,
  cabinet_listMissing:
    "Votre serveur vidéo n'a pas donné la liste de vos vidéos. Voici celles dont cet appareil se souvient",
  cabinet_postsUnknown: "Nous n'avons pas pu savoir lesquelles de ces vidéos vous avez déjà publiées",
  cabinet_postedMissing: "Nous n'avons pas pu charger toutes vos vidéos publiées",
  cabinet_quotaMissing: "Nous n'avons pas pu charger votre limite",
  cabinet_notFound: "Aucune de vos vidéos ne contient ces mots",
  cabinet_more: (name) => `Plus d'actions pour « ${name} »`,
  cabinet_removeTitle: (name) => `Supprimer « ${name} » ?`,
  cabinet_removeQuestion: "La vidéo disparaît définitivement de son serveur.",
  cabinet_removePostedQuestion:
    "La vidéo disparaît définitivement de son serveur. Votre publication reste, avec ses commentaires, mais ne montre plus de vidéo.",
  cabinet_leftQuestion:
    "Le serveur de cette vidéo a quitté le réseau : personne ne peut plus l'y supprimer. La retirer de cette liste ?",
  cabinet_takeOff: "La retirer de la liste",
  cabinet_leftPosted:
    "Le serveur de la vidéo a quitté le réseau : personne ne peut plus l'y supprimer. Vous pouvez toujours supprimer la publication.",
  cabinet_keep: "La garder",
  cabinet_unnamed: "Sans titre",
});
