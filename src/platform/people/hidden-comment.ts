/** Which comments are hidden. */
import type { Trust } from "./trust";

interface JudgedComment {
  readonly address: string;
  readonly message: string;
  readonly scoreDown: number;
  readonly blck_cnt_cmt?: number;
}

const LINK = /(?:[-@:%_+.~#?&/=a-z\d]{2,256}\.[a-z]{2,5}\b|corvella:\/)(?:\/[-@:%|_+.~#/?&=a-z\d]*)?/gi;

/** Why a comment is hidden, as the key of the text that stands in its place. */
export function hiddenComment(
  trust: Trust,
  comment: JudgedComment,
): "hiddenCommentLabel" | "hiddenCommentLabelLink" | false {
  if (comment.blck_cnt_cmt) return "hiddenCommentLabel";
  if (trust.itisme(comment.address)) return false;
  const { reputation = 0 } = trust.standing(comment.address) ?? {};
  if (reputation <= -0.5 && comment.scoreDown >= 5) return "hiddenCommentLabel";
  const links = reputation < 20 ? (comment.message.match(LINK) ?? []) : [];
  return links.some((link) => !trust.links.thislink(link)) && "hiddenCommentLabelLink";
}
