/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "评论",
  complain: "举报",
  hide: "隐藏",
  post: "发布",
});
