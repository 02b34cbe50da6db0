/** What cards say of comments. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  comment: "댓글",
  complain: "신고",
  hide: "숨기기",
  post: "게시",
  hiddenCommentLabel: "평가가 낮거나 작성자가 회원님을 차단해서 숨겨진 댓글입니다",
  hiddenCommentLabelLink: "평가가 부족한 사용자가 외부 링크를 올려 숨겨진 댓글입니다.",
});
