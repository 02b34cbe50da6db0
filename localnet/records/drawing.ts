/** Draws posts, comments and collections as nodes give them. */
import type { CollectionRecord, CommentRecord, PostRecord } from "../../src/net/wire/records";
import type { Archive, Collection } from "./archive";
import type { Comment } from "./comments";
import type { Post } from "./posts";
import { encoded, fields, text, texts } from "./reading";

/** Of so many posts, one tells no more of its last comment than the id. */
const WITH_ID_ALONE = 40;

/** `asker` gets their own score with it. Counts and sums of scores are texts. */
export function drawPost(archive: Archive, post: Post, asker = ""): PostRecord {
  const { txid, id, author, time, content } = post;
  const scores = archive.scores.of(txid);
  const last = archive.comments.last(txid);
  const isGone = post.deleted || archive.accounts.isDeleted(author);
  return {
    txid,
    id,
    address: author,
    time,
    type: content.type,
    l: content.language,
    ...(isGone
      ? { c: "", m: "", u: "", t: [], i: [], s: {}, deleted: true }
      : {
          c: encoded(content.caption),
          m: encoded(content.message),
          u: encoded(content.url),
          t: content.sentTags,
          i: content.images,
          s: content.settings,
          p: content.poll,
          ...(content.repost !== "" && { r: content.repost }),
        }),
    scoreSum: String(archive.scores.sum(txid)),
    scoreCnt: String(scores.size),
    ...(asker !== "" && { myVal: String(scores.get(asker) ?? 0) }),
    comments: archive.comments.count(txid),
    reposted: archive.posts.reposts(txid),
    ...(last && { lastComment: id % WITH_ID_ALONE === 0 ? last.id : drawComment(archive, last, asker) }),
    ...(post.edited && { edit: true }),
  };
}

export function drawComment(archive: Archive, comment: Comment, asker = ""): CommentRecord {
  const { id, target, parent, answered, author, time, changed, donation } = comment;
  const scores = [...archive.scores.of(id).values()];
  const myScore = archive.scores.of(id).get(asker);
  const owner = archive.ownerOf(target) ?? "";
  return {
    id,
    postid: target,
    parentid: parent,
    answerid: answered,
    address: author,
    msg: comment.deleted ? "" : comment.message,
    time,
    timeUpd: changed,
    scoreUp: String(scores.filter((value) => value > 0).length),
    scoreDown: String(scores.filter((value) => value < 0).length),
    ...(myScore !== undefined && { myScore: String(myScore) }),
    children: String(archive.comments.answers(comment)),
    ...(donation > 0 && { amount: String(donation) }),
    reputation: archive.accounts.reputation(author),
    ...(comment.deleted && { deleted: true }),
    blck_cnt_cmt: archive.accounts.blocksOther(owner, author) ? "1" : "0",
    addressContent: owner,
    ...(parent !== "" && { addressCommentParent: archive.ownerOf(parent) }),
    ...(answered !== "" && { addressCommentAnswer: archive.ownerOf(answered) }),
  };
}

export function drawCollection({ txid, id, author, time, height, record, deleted }: Collection): CollectionRecord {
  const { c, l, i, s, contentIds } = fields(record);
  return {
    txid,
    id,
    address: author,
    time,
    height: height ?? 0,
    c: encoded(text(c)),
    l: text(l),
    i: text(i),
    s: text(s),
    contentIds: texts(contentIds),
    ...(deleted && { deleted }),
  };
}
