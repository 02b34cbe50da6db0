/** What accounts may not do yet, and which comments are hidden. Like `trust.ts`, but loaded after the first posts. */
import type { UserStateRecord } from "../../net/wire/records";
import { DAY, registeredAt, type Trust } from "./trust";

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

export function canuseimagesincomments(trust: Trust, address = trust.myAddress): boolean {
  return (trust.standing(address)?.reputation ?? 0) > 100;
}

/** Registered less than a day ago. */
export function newuser(trust: Trust, address = trust.myAddress): boolean {
  const standing = address ? trust.standing(address) : undefined;
  if (!standing) return false;
  const { user_reg_date: registered } = standing as Partial<UserStateRecord>;
  return (registered === undefined ? registeredAt(standing) : registered * 1000) + DAY > Date.now();
}
