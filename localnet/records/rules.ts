/**
 * What the network forbids although the transaction itself is sound. Codes are those that clients explain to people. When several
 * apply, what is wrong with the act itself comes before the limits: "not your own post" before "try again tomorrow".
 */
import { Refusal, type Act } from "../contract";
import { TRUSTED, type Accounts } from "./accounts";
import type { Archive } from "./archive";
import { limitOf, LIMITS } from "./limits";
import { fields, text, type Fields } from "./reading";

const LARGEST = 60_000;
const LARGEST_ARTICLE = 120_000;
const LONGEST_COMMENT = 1000;
const LONGEST_NAME = 20;
const HOUR = 3600;
const STARS = ["1", "2", "3", "4", "5"];
/** Only trusted people may give so few. */
const LOW_STARS = 3;
const THUMBS = ["1", "-1"];
const VERDICTS = ["0", "1"];

export function check(archive: Archive, act: Act, hasLimits: boolean): void {
  const { author, tag, record } = act;
  // Payments say nothing
  if (tag === "") return;
  const { accounts } = archive;
  refuseIf(tag !== "userInfo" && (accounts.registeredAt(author) === 0 || accounts.isDeleted(author)), 1);
  refuseIf(accounts.isLocked(author), 313);
  refuseIf(JSON.stringify(record ?? "").length > (tag === "article" ? LARGEST_ARTICLE : LARGEST), 17);
  checkAct(archive, author, tag, fields(record));
  if (hasLimits) checkLimits(accounts, act);
}

function checkAct(archive: Archive, author: string, tag: string, record: Fields): void {
  const { accounts, posts, collections } = archive;
  const address = text(record["address"]);
  switch (tag) {
    case "userInfo":
      return checkProfile(accounts, author, record);
    case "subscribe":
    case "subscribePrivate":
      refuseIf(address === author, 9);
      return refuseIf(accounts.followed(author, address) === (tag === "subscribe" ? "false" : "true"), 8);
    case "unsubscribe":
      return refuseIf(accounts.followed(author, address) === undefined, 7);
    case "blocking":
      refuseIf(address === author, 24);
      return refuseIf(accounts.blocksOther(author, address), 23);
    case "unblocking":
      return refuseIf(!accounts.blocksOther(author, address), 22);
    case "share":
    case "video":
    case "audio":
    case "article":
      return checkEdit(archive, author, text(record["txidEdit"]), (id) => posts.get(id));
    case "collection":
      return checkEdit(archive, author, text(record["txidEdit"]), (id) => collections.get(id));
    case "miniapp":
      return refuseIf(text(record["s2"]) !== "" && archive.miniapps.get(text(record["s2"]))?.s1 !== author, 27);
    case "vdxoffer":
      return refuseIf(text(record["s2"]) !== "" && archive.offers.get(text(record["s2"])) !== author, 27);
    case "contentDelete":
      return checkRemoval(archive, author, text(record["txidEdit"]));
    case "contentBoost":
      return refuseIf(posts.get(text(record["content"]))?.deleted ?? true, 11);
    case "comment":
    case "commentEdit":
    case "commentDelete":
      return checkComment(archive, author, tag, record);
    case "upvoteShare":
      return checkStars(archive, author, record);
    case "cScore":
      return checkThumb(archive, author, record);
    case "complainShare":
      return checkComplaint(archive, author, text(record["share"]), { own: 14, again: 13 });
    case "modFlag":
      return checkComplaint(archive, author, text(record["s2"]), { own: 64, again: 62 });
    case "modVote": {
      const votes = archive.jury.get(text(record["s2"]))?.votes;
      const isJuror = votes !== undefined && !votes.has(author) && accounts.isModerator(author);
      return refuseIf(!isJuror || !VERDICTS.includes(text(record["i1"])), 11);
    }
  }
}

function checkProfile(accounts: Accounts, author: string, { n, r }: Fields): void {
  const name = text(n);
  refuseIf(name.length > LONGEST_NAME, 19);
  refuseIf(text(r) === author, 20);
  refuseIf((accounts.addressOf(name) ?? author) !== author, 18);
}

/** People change only what is theirs, and a text at most once in a block. */
function checkEdit(
  { edits, chain }: Archive,
  author: string,
  target: string,
  find: (id: string) => { readonly author: string; readonly deleted: boolean } | undefined,
): void {
  if (target === "") return;
  const content = find(target);
  refuseIf(content?.author !== author, 27);
  refuseIf(content?.deleted ?? false, 11);
  refuseIf(edits.get(target) === chain.height(), 61);
}

function checkRemoval(archive: Archive, author: string, target: string): void {
  const { posts, collections, comments } = archive;
  const owner = comments.get(target) ? undefined : archive.ownerOf(target);
  refuseIf(owner === undefined || ((posts.get(target) ?? collections.get(target))?.deleted ?? false), 47);
  refuseIf(owner !== author, 27);
}

function checkComment(archive: Archive, author: string, tag: string, record: Fields): void {
  const { accounts, comments } = archive;
  refuseIf(tag !== "commentDelete" && messageOf(record).length > LONGEST_COMMENT, 33);
  if (tag !== "comment") {
    const id = text(record["id"]);
    const comment = comments.get(id);
    // Whoever wrote a post decides what stays under it
    const isHost = tag === "commentDelete" && ownerOfWork(archive, comment?.target ?? "") === author;
    refuseIf(comment?.author !== author && !isHost, 27);
    refuseIf(comment?.deleted ?? false, 42);
    return refuseIf(tag === "commentEdit" && archive.edits.get(id) === archive.chain.height(), 61);
  }
  const owner = ownerOfWork(archive, text(record["postid"]));
  if (owner === undefined) throw new Refusal(35);
  refuseIf(accounts.blocksOther(owner, author), 32);
  const answered = text(record["answerid"]) || text(record["parentid"]);
  if (answered === "") return;
  refuseIf(!comments.get(answered), 35);
  refuseIf(comments.get(answered)?.deleted ?? false, 34);
}

function checkStars(archive: Archive, author: string, record: Fields): void {
  const { accounts, scores } = archive;
  const [share, value] = [text(record["share"]), text(record["value"])];
  const owner = ownerOfWork(archive, share);
  refuseIf(owner === undefined || !STARS.includes(value), 11);
  refuseIf(owner === author, 5);
  refuseIf(scores.of(share).has(author), 4);
  refuseIf(Number(value) <= LOW_STARS && accounts.reputation(author) < TRUSTED, 60);
}

function checkThumb({ comments, scores }: Archive, author: string, record: Fields): void {
  const comment = comments.get(text(record["commentid"]));
  if (!comment || !THUMBS.includes(text(record["value"]))) throw new Refusal(11);
  refuseIf(comment.deleted, 39);
  refuseIf(comment.author === author, 38);
  refuseIf(scores.of(comment.id).has(author), 40);
}

/** `target` may also be the hash of a profile. */
function checkComplaint(
  archive: Archive,
  author: string,
  target: string,
  codes: { readonly own: number; readonly again: number },
): void {
  const { accounts, complainers } = archive;
  refuseIf((archive.ownerOf(target) ?? accounts.byHash(target)) === author, codes.own);
  refuseIf(complainers.get(target)?.has(author) ?? false, codes.again);
  refuseIf(!accounts.isModerator(author), 66);
}

function checkLimits(accounts: Accounts, act: Act): void {
  const { author, tag, time } = act;
  refuseIf(tag === "userInfo" && accounts.profileTime(author) > time - HOUR, 6);
  const kind = limitOf(act);
  if (kind && accounts.left(author, kind) === 0) throw new Refusal(tag === "complainShare" ? 15 : LIMITS[kind].code);
}

/** Who made something that can be rated and commented, if it is still there. */
function ownerOfWork({ posts, miniapps, offers }: Archive, id: string): string | undefined {
  const post = posts.get(id);
  if (post) return post.deleted ? undefined : post.author;
  return miniapps.get(id)?.s1 ?? offers.get(id);
}

/** What people read of a comment. */
function messageOf({ msg }: Fields): string {
  try {
    return text(fields(JSON.parse(text(msg)))["message"]);
  } catch {
    return text(msg);
  }
}

function refuseIf(isWrong: boolean, code: number): void {
  if (isWrong) throw new Refusal(code);
}
