/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "Коментар",
  complain: "Пријави",
  hide: "Сакриј",
  post: "Објави",
  hiddenCommentLabel: "Овај коментар је скривен јер је лоше оцењен или вас је његов аутор блокирао",
  hiddenCommentLabelLink:
    "Овај коментар је скривен јер садржи линк ка другом сајту, а његов аутор нема довољно добру оцену.",
});
