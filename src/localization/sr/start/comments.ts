/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Коментар",
  complain: "Пријави",
  hide: "Сакриј",
  post: "Објави",
});
