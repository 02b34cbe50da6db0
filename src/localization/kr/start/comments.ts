/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "댓글",
  complain: "신고",
  hide: "숨기기",
  post: "게시",
});
