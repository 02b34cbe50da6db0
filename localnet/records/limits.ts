/** How much people may do within 24 hours. The state of an account tells most of it; the rest shows only when it is used up. */
import type { Act } from "../contract";
import { fields, text } from "./reading";

interface Limit {
  readonly daily: number;
  /** What a node answers to one more. */
  readonly code: number;
  /** The same for everybody and not told in the state; other limits are twice as high for people whom others trust. */
  readonly isFixed?: boolean;
}

export const LIMITS = {
  post: { daily: 15, code: 2 },
  video: { daily: 15, code: 2 },
  audio: { daily: 15, code: 2 },
  article: { daily: 3, code: 2 },
  comment: { daily: 150, code: 29 },
  comment_score: { daily: 300, code: 31 },
  score: { daily: 100, code: 3 },
  complain: { daily: 6, code: 65 },
  post_edit: { daily: 5, code: 26, isFixed: true },
  comment_edit: { daily: 10, code: 30, isFixed: true },
  settings: { daily: 10, code: 49, isFixed: true },
} as const satisfies Readonly<Record<string, Limit>>;

export type LimitKind = keyof typeof LIMITS;
export const KINDS = Object.keys(LIMITS) as readonly LimitKind[];

const KIND_OF: Readonly<Record<string, LimitKind>> = {
  share: "post",
  video: "video",
  audio: "audio",
  article: "article",
  comment: "comment",
  commentEdit: "comment_edit",
  cScore: "comment_score",
  upvoteShare: "score",
  complainShare: "complain",
  modFlag: "complain",
  accSet: "settings",
};
const POSTS: ReadonlySet<string> = new Set(["share", "video", "audio", "article"]);

/** Which limit an act counts towards. */
export function limitOf({ tag, record }: Pick<Act, "tag" | "record">): LimitKind | undefined {
  return POSTS.has(tag) && text(fields(record)["txidEdit"]) !== "" ? "post_edit" : KIND_OF[tag];
}

export function isFixed(kind: LimitKind): boolean {
  const limit: Limit = LIMITS[kind];
  return limit.isFixed ?? false;
}
