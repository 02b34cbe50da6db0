/** Social acts: a transaction's first output names the kind of act and holds the digest of the record that comes with it. */
import { equalBytes } from "@noble/curves/utils.js";
import { Refusal } from "../contract";
import { dataOf } from "./scripts";
import { twice, type Output } from "./transaction";

type Fields = Readonly<Record<string, unknown>>;
type Texts = (record: Fields) => readonly unknown[];

/** Node codes: the transaction is no act at all, or its data output doesn't fit the record. */
const MALFORMED = 21;
const WRONG_DATA = 41;
const NEW_MINIAPP = 50 * 100_000_000;

const SCORES: ReadonlySet<string> = new Set(["upvoteShare", "cScore"]);

const relation: Texts = ({ address }) => [address];
const post: Texts = ({ u, c, m, t, i, txidEdit, txidRepost }) => [u, c, m, list(t), list(i), txidEdit, txidRepost];
const comment: Texts = ({ postid, msg, parentid, answerid }) => [postid, msg, parentid, answerid];

/** What the digest of each kind is made of, one text behind the other. */
const TEXTS: Readonly<Record<string, Texts>> = {
  subscribe: relation,
  subscribePrivate: relation,
  unsubscribe: relation,
  blocking: relation,
  unblocking: relation,
  upvoteShare: ({ share, value }) => [share, value],
  cScore: ({ commentid, value }) => [commentid, value],
  complainShare: ({ share, reason }) => [share, "_", reason],
  modFlag: ({ s2, s3, i1 }) => [s2, s3, i1],
  modVote: ({ s2, i1 }) => [s2, i1],
  contentBoost: ({ content }) => [content],
  comment,
  commentEdit: comment,
  commentDelete: ({ postid, parentid, answerid }) => [postid, parentid, answerid],
  share: post,
  video: post,
  audio: post,
  article: post,
  collection: ({ txidEdit, contentIds, l, c, i, s }) => [txidEdit, list(contentIds), l, c, i, s],
  userInfo: ({ n, s, l, a, i, b, r, k }) => [n, s, l, a, i, b, r, k],
  accDel: () => [],
  contentDelete: ({ txidEdit }) => [txidEdit],
  accSet: ({ d }) => [d],
  miniapp: ({ s1, s2, p }) => [s1, s2, ...members(p, "s1", "s2")],
  vdxaccount: ({ s1, p }) => [s1, ...members(p, "s4")],
  vdxoffer: ({ s1, s2, p }) => [s1, s2, ...members(p, "s1", "s2", "s3", "s4", "s5", "s6", "s7", "i1")],
};

/** The kind of act that an output announces; "" for a payment, whose message may stand there too. */
export function tagOf(output: Output | undefined): string {
  const [tag, digest] = (output && dataOf(output.script)) ?? [];
  const kind = tag ? Buffer.from(tag).toString() : "";
  return digest?.length === 32 && Object.hasOwn(TEXTS, kind) ? kind : "";
}

/** What a record's digest is made from. */
export function digestOf(tag: string, record: unknown): Uint8Array {
  const texts = TEXTS[tag]?.((record ?? {}) as Fields) ?? [];
  return twice(Buffer.from(texts.map(word).join("")));
}

/** Refuses a record that is not the one that was signed. */
export function checkRecord(
  output: Output | undefined,
  record: unknown,
  kind: string | undefined,
  burnt: number,
): string {
  const tag = tagOf(output);
  if (tag === "" || !output) {
    if (record !== undefined) throw new Refusal(MALFORMED, "The transaction announces no act");
    return "";
  }
  const fields = (record ?? {}) as Fields;
  const [, digest = new Uint8Array(), score = new Uint8Array()] = dataOf(output.script) ?? [];
  if (record === undefined || record === null || kind !== tag || output.value !== 0)
    throw new Refusal(MALFORMED, `The transaction is no ${tag}`);
  if (!equalBytes(digestOf(tag, record), digest))
    throw new Refusal(WRONG_DATA, `The record does not fit its digest: ${tag}`);
  if (SCORES.has(tag) && !isScore(score, word(fields["value"]))) throw new Refusal(WRONG_DATA, "The score is missing");
  if (tag === "miniapp" && !fields["s2"] && burnt < NEW_MINIAPP)
    throw new Refusal(MALFORMED, "A new mini-app costs 50 coins");
  return tag;
}

/** Scores are counted from the chain alone: it names whose work was scored, where that is known, and the score. */
function isScore(data: Uint8Array, value: string): boolean {
  const text = Buffer.from(data).toString();
  const [author = ""] = text.split(" ");
  return /^(?:P[1-9A-HJ-NP-Za-km-z]{33})?$/.test(author) && text === `${author} ${value}`;
}

function list(value: unknown): string {
  return Array.isArray(value) ? value.map(word).join(",") : word(value);
}

/** Records within a record count as their JSON text. */
export function word(value: unknown): string {
  return typeof value === "string" ? value : value === undefined || value === null ? "" : JSON.stringify(value);
}

function members(value: unknown, ...names: readonly string[]): readonly unknown[] {
  return names.map((name) => (value as Fields | undefined)?.[name]);
}
