/** The check of the video servers. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for checking whether the video servers play videos and let one sign
 * in.
 */
export const texts = (): Catalogue => ({
  diagnose_about:
    "Если видео не показываются или не загружаются, проверьте здесь, отвечают ли видеосерверы. Это займет несколько секунд",
  diagnose_noList: "Не удалось получить список серверов.",
  diagnose_plays: "Воспроизводится",
  diagnose_playsNot: "Не воспроизводится",
  diagnose_noVideos: "Там нет видео",
  diagnose_in: "Вы можете там войти",
  diagnose_out: "Вы не можете там войти",
  // Both numbers follow fixed words, so no plural form is needed: 2 and 7 read "Серверов с
  // ошибками: 2 из 7".
  diagnose_result: ({ errors, all }) => `Серверов с ошибками: ${errors} из ${all}`,
});
