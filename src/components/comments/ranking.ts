/** In which order the comments of one level stand. What people are likely to want comes first, or time alone decides. */
import type { pComment } from "../../payloads/shown-comment";

export type CommentOrder = "interesting" | "timeup" | "time";

type Ranked = Pick<
  pComment,
  "address" | "time" | "scoreUp" | "scoreDown" | "children" | "message" | "amount" | "reputation" | "deleted"
> & { readonly temp?: unknown; readonly relay?: unknown };

/** Who reads, and how they stand to those who write. */
export interface Reader {
  /** The empty text for a visitor. */
  readonly address: string;
  /** The post's author. */
  readonly author: string;
  isVerified(address: string): boolean;
  blocks(address: string): boolean;
  /** 1, and more for each way in which the reader had to do with somebody. */
  points(address: string): number;
}

const NEWNESS = 3000;
const LONGEST_COUNTED = 200;

export function inOrder<One extends Ranked>(
  comments: readonly One[],
  order: CommentOrder,
  reader: Reader,
): readonly One[] {
  if (order === "time") return comments.toSorted((one, other) => one.time.getTime() - other.time.getTime());
  if (order === "timeup") return comments.toSorted((one, other) => other.time.getTime() - one.time.getTime());
  const times = comments.map(({ time }) => time.getTime());
  const oldest = times.reduce((least, time) => Math.min(least, time), Infinity);
  const span = times.reduce((most, time) => Math.max(most, time), 0) - oldest;
  const written = new Map<string, number>();
  for (const { address } of comments) written.set(address, (written.get(address) ?? 0) + 1);
  const weightOf = (comment: One): number => {
    if (comment.temp || comment.relay) return -Infinity;
    const newness = span > 0 ? (comment.time.getTime() - oldest) / span : 0;
    return (pointOf(comment, reader) + NEWNESS * newness) / (written.get(comment.address) ?? 1);
  };
  return comments
    .map((comment) => ({ comment, weight: weightOf(comment) }))
    .toSorted((one, other) => (one.weight === other.weight ? 0 : other.weight - one.weight))
    .map(({ comment }) => comment);
}

export function pointOf(comment: Ranked, reader: Reader): number {
  const { address, scoreUp, scoreDown, children, message, amount, reputation, deleted } = comment;
  const isOwn = reader.address !== "" && address === reader.address;
  let point = 250 * scoreUp + children * (isOwn ? 4500 : 450);
  point += scoreUp > scoreDown ? 50 * scoreDown : -1000 * scoreDown;
  point += 3 * Math.min(message.length, LONGEST_COUNTED) + 1000 * amount;
  point += 10 * Math.max(reputation, 100) + reputation / 20;
  if (deleted) point /= 1300;
  if (reader.isVerified(address)) point *= 1000;
  else if (isOwn) point *= 20;
  if (!isOwn && reader.blocks(address)) point = 0;
  if (address === reader.author) point *= 50;
  return isOwn ? point : point + 10 * reader.points(address);
}
