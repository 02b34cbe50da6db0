/**
 * Makes of a node's records what shown records are made of, and leaves out what is none. Exported records, as saved posts and
 * notices keep them, pass unchanged.
 */
import { blocksOf, decoded } from "../payloads/article-text";
import type { RecordOf } from "../payloads/payload";
import { parsed, record, text } from "../payloads/reading";

/** Free texts travel percent-encoded. */
function decode(from: RecordOf, keys: readonly string[]): RecordOf {
  return Object.fromEntries(keys.flatMap((key) => (typeof from[key] === "string" ? [[key, decoded(from[key])]] : [])));
}

export function cleanPost(from: unknown): RecordOf | undefined {
  const post = record(from);
  if (!text(post["txid"]) || !text(post["address"])) return undefined;
  if ("_time" in post) return post;
  // The texts within an article are encoded, too: where the article itself isn't, decoding would break it
  const texts = blocksOf(post["m"]) ? ["c", "u"] : ["c", "m", "u"];
  return { ...post, ...decode(post, texts) };
}

export function cleanCollection(from: unknown): RecordOf | undefined {
  const collection = record(from);
  if (!text(collection["txid"]) || !Array.isArray(collection["contentIds"])) return undefined;
  return "_time" in collection ? collection : { ...collection, ...decode(collection, ["c"]) };
}

export function cleanComment(from: unknown): RecordOf | undefined {
  const comment = record(from);
  if (!text(comment["id"]) || !text(comment["postid"])) return undefined;
  const { msg, ...others } = comment;
  return "msgparsed" in comment ? comment : { ...others, msgparsed: record(parsed(msg)) };
}

export function cleanProfile(from: unknown): RecordOf | undefined {
  const profile = record(from);
  if (!text(profile["adr"] ?? profile["address"])) return undefined;
  if ("n" in profile) return profile;
  // A whole record brings its lists
  const loaded = Array.isArray(profile["subscribes"])
    ? { subscribes_loaded: true, subscribers_loaded: true, blocking_loaded: true }
    : {};
  return { ...profile, ...decode(profile, ["name", "a", "s"]), ...loaded };
}
