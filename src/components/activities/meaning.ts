/** What an activity says: its own words, the coins that it has moved, and the post to which a press leads. */
import type { ActivityRecord } from "../../net/wire/records";
import { decoded } from "../../payloads/article-text";
import { parsed, record, text, texts } from "../../payloads/reading";

export interface Words {
  readonly message: string;
  readonly images: readonly string[];
}

/** The activity's own words, else those of what it is about. */
export function wordsOf({ description, relatedContent }: ActivityRecord): Words {
  const said = description ?? relatedContent?.description ?? "";
  const body = record(parsed(said));
  const isBody = "message" in body || "images" in body;
  return { message: decoded(isBody ? text(body["message"]) : said), images: texts(body["images"]) };
}

/** The post whose words `wordsOf` answers, if they are a post's. Not every reader may still read it. */
export function quotedPost({ description, type, relatedContent }: ActivityRecord): string | undefined {
  if (typeof description === "string" || type === "commentscore" || type === "answer") return undefined;
  return relatedContent?.rootTxHash || relatedContent?.hash;
}

/** The coins of an activity, in base units: what a boost has cost, else what the person that it is about has got. */
export function valueOf({ type, inputs, outputs, relatedContent }: ActivityRecord): number {
  if (!inputs || !outputs) return 0;
  const sum = (coins: typeof inputs, address?: string) =>
    coins.reduce(
      (total, { addresshash, value }) => (address === undefined || addresshash === address ? total + value : total),
      0,
    );
  if (type === "boost") return sum(inputs) - sum(outputs);
  const receiver = relatedContent?.address ?? "";
  return sum(outputs, receiver) - sum(inputs, receiver);
}

interface Target {
  readonly href: string;
  readonly reply?: { readonly answerid: string; readonly parentid: string; readonly noaction: true };
}

/** The post to which an activity leads, and the comment that is meant there. Nothing if there is no post. */
export function targetOf({ type, txType, hash, postHash, rootTxHash = "", relatedContent }: ActivityRecord) {
  const isAnswer = type === "answer";
  const isAboutComment = type === "commentscore" || isAnswer;
  const post =
    type === "commentscore"
      ? relatedContent?.postHash
      : isAnswer
        ? postHash
        : relatedContent?.rootTxHash || relatedContent?.hash;
  if (!post) return undefined;
  const comment = txType === 204 ? `&commentid=${encodeURIComponent(rootTxHash)}` : "";
  const answerid = isAnswer ? hash : "";
  const parentid = isAboutComment ? (relatedContent?.hash ?? "") : "";
  const target: Target = {
    href: `post?s=${encodeURIComponent(post)}${comment}`,
    ...((answerid || parentid) && { reply: { answerid, parentid, noaction: true } }),
  };
  return target;
}
