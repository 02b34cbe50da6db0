/** The check of the video servers. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for testing the video servers: what was found for one server, and a
 * summary over all of them.
 */
export const texts = (): Catalogue => ({
  diagnose_about:
    "Wenn Sie Videos nicht sehen oder hochladen können, erfahren Sie hier, ob die Videoserver antworten. Das dauert einige Sekunden",
  diagnose_noList: "Wir konnten die Liste der Server nicht laden.",
  diagnose_plays: "Läuft",
  diagnose_playsNot: "Läuft nicht",
  diagnose_noVideos: "Dort gibt es keine Videos",
  diagnose_in: "Sie können sich dort anmelden",
  diagnose_out: "Sie können sich dort nicht anmelden",
  // Both numbers come as named fields, so their order can't be confused: errors 2 and all 7 start
  // with "2 von 7 Servern".
  diagnose_result: ({ errors, all }) => `${errors} von ${all} Servern haben ein Problem`,
});
