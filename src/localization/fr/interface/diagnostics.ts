/** The check of the video servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  diagnose_about:
    "Si vous ne pouvez pas voir ou envoyer de vidéos, vérifiez ici si les serveurs vidéo répondent. Cela prend quelques secondes",
  diagnose_noList: "Nous n'avons pas pu obtenir la liste des serveurs.",
  diagnose_plays: "Lecture possible",
  diagnose_playsNot: "Lecture impossible",
  diagnose_noVideos: "Aucune vidéo sur ce serveur",
  diagnose_in: "Vous pouvez vous y connecter",
  diagnose_out: "Vous ne pouvez pas vous y connecter",
  diagnose_result: ({ errors, all }) => `Serveurs avec un problème : ${errors} sur ${all}`,
});
