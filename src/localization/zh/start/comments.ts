/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "评论",
  complain: "举报",
  hide: "隐藏",
  post: "发布",
  hiddenCommentLabel: "这条评论已隐藏，因为它评分过低，或作者屏蔽了您",
  hiddenCommentLabelLink: "该评论已被隐藏，因为它包含来自评分不足用户的外部资源链接。",
});
