/** The check of the video servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  diagnose_about:
    "Se non riesci a vedere o caricare video, controlla qui se i server video rispondono. Ci vogliono pochi secondi",
  diagnose_noList: "Non siamo riusciti a ottenere l'elenco dei server.",
  diagnose_plays: "Si riproduce",
  diagnose_playsNot: "Non si riproduce",
  diagnose_noVideos: "Lì non ci sono video",
  diagnose_in: "Puoi accedere lì",
  diagnose_out: "Non puoi accedere lì",
  diagnose_result: ({ errors, all }) => `Server con problemi: ${errors} su ${all}`,
});
