/** The check of the video servers. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Spanish words for checking the video servers, with separate results for playing
 * videos and for signing in.
 */
export const texts = (): Catalogue => ({
  diagnose_about:
    "Si no puedes ver o subir videos, comprueba aquí si los servidores de video responden. Tarda unos segundos",
  diagnose_noList: "No hemos podido obtener la lista de servidores.",
  diagnose_plays: "Se reproduce",
  diagnose_playsNot: "No se reproduce",
  diagnose_noVideos: "Allí no hay videos",
  diagnose_in: "Puedes iniciar sesión allí",
  diagnose_out: "No puedes iniciar sesión allí",
  // With errors 2 and all 9 this ends in "2 de 9"; the number after the colon needs no plural
  // forms.
  diagnose_result: ({ errors, all }) => `Servidores con problemas: ${errors} de ${all}`,
});
