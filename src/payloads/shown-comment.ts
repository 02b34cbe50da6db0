/** A comment as screens show it. */
import { COIN } from "../base/amounts";
import { markup, type SafeHtml } from "../base/safe-html";
import { shortened, trimrn, withoutTags } from "../base/text";
import type { Comment } from "./comment";
import type { RecordOf } from "./payload";
import { record, text, texts } from "./reading";
import type { CScore, ModFlag } from "./scores";
import { dateOf, flag, QUOTED, secondsOf, Shown, type SharingCard } from "./shown";

const PREVIEW = 90;

export class pComment extends Shown {
  readonly type = "comment";
  id = "";
  txid = "";
  postid = "";
  /** The comment under which this one stands, and the one that it answers. */
  parentid = "";
  answerid = "";
  message = "";
  url = "";
  images: readonly string[] = [];
  info = "";
  /** The author's. */
  address = "";
  time = new Date();
  /** The same as `time` until somebody changes it. */
  timeUpd = new Date();
  /** Number of answers. */
  children = 0;
  /** Coins that came with the comment, in base units. */
  amount = 0;
  scoreUp = 0;
  scoreDown = 0;
  /** The signed-in person's. */
  myScore = 0;
  rating: unknown;
  deleted = false;
  /** The node hides the comment if one of these is 1. */
  blck_cmt_cnt = 0;
  blck_cnt_cmt = 0;
  /** Address of whom it speaks to. */
  commentTo: string | null = null;
  /** The author's, by which comments are ordered. */
  reputation = 0;

  static from(from: RecordOf): pComment {
    const comment = new pComment();
    comment._import(from);
    return comment;
  }

  _import(from: RecordOf): void {
    const { postid, parentid, answerid, address, msgparsed, donate, children, amount, scoreUp, scoreDown } = from;
    this.id = text(from["id"]) || text(from["txid"]) || this.id;
    this.postid = text(postid);
    this.parentid = text(parentid);
    this.answerid = text(answerid);
    this.address = text(address);
    if (msgparsed) {
      const body = record(msgparsed);
      this.message = text(body["message"]);
      this.url = text(body["url"]);
      this.images = texts(body["images"]);
      this.info = text(body["info"]);
    }
    this.children = Number(children) || 0;
    this.amount = Array.isArray(donate)
      ? donate.reduce<number>((sum, donation) => sum + (Number(record(donation)["amount"]) || 0) * COIN, 0)
      : Number(amount) || 0;
    this.scoreUp = Number(scoreUp) || 0;
    this.scoreDown = Number(scoreDown) || 0;
    this.myScore = Number(from["myScore"]) || this.myScore;
    this.rating = from["rating"] ?? this.rating;
    if (from["deleted"]) this.deleted = true;
    this.blck_cmt_cnt = Number(from["blck_cmt_cnt"]) === 1 ? 1 : 0;
    this.blck_cnt_cmt = Number(from["blck_cnt_cmt"]) === 1 ? 1 : 0;
    this.commentTo = this.#addressee(from);
    this.setTime(from["time"], from["timeUpd"]);
  }

  export(): RecordOf {
    const { id, postid, answerid, parentid, message, url, images, info, scoreDown, scoreUp, myScore, deleted } = this;
    const { amount, address, children, time, timeUpd, commentTo, blck_cmt_cnt, blck_cnt_cmt } = this;
    return {
      id,
      postid,
      answerid,
      parentid,
      msgparsed: { message, url, images, info },
      scoreDown,
      scoreUp,
      myScore,
      deleted,
      amount,
      address,
      children,
      time: secondsOf(time),
      timeUpd: secondsOf(timeUpd),
      commentTo,
      blck_cmt_cnt,
      blck_cnt_cmt,
    };
  }

  clone(): pComment {
    return pComment.from(this.export());
  }

  my(person: { readonly address: { readonly value: string } }): boolean {
    return this.address !== "" && this.address === person.address.value;
  }

  /** Seconds; what is missing stays as it was. */
  setTime(time: unknown, changed: unknown): void {
    this.time = dateOf(time) ?? this.time;
    this.timeUpd = dateOf(changed) ?? this.timeUpd;
  }

  /** Its text, whole and in short. Only the last two are markup: with line breaks, and in one line with emoji as `draw` draws them. */
  get renders() {
    const words = trimrn(withoutTags(this.message));
    // Empty lines would fill the little room that there is
    const lines = words.replace(/\s+/g, (blank) => (blank.includes("\n") ? "\n" : blank));
    const previewEmojidis = (): SafeHtml =>
      shortened(lines, PREVIEW)
        .split("\n")
        .reduce((all, line, index) => (index === 0 ? markup`${line}` : markup`${all}<br/>${line}`), markup``);
    return {
      text: (): string => words,
      previewEmojidis,
      preview: (draw: (markup: SafeHtml) => SafeHtml): SafeHtml =>
        draw(markup`${shortened(words.replace(/\s+/g, " "), PREVIEW)}`),
    };
  }

  /** `title` says whose it is; `picture` is the author's, in case that the comment has none. */
  social(title: string, picture = ""): SharingCard {
    const body = this.renders.text();
    return {
      title,
      images: this.images,
      image: this.images[0] ?? picture,
      html: { body, preview: shortened(body, QUOTED.html) },
      text: { body, preview: shortened(body, QUOTED.text) },
    };
  }

  /**
   * The payload with which the person rates this comment. Once it is queued, the record store shows the rating; when it
   * is refused, no longer.
   */
  async upvote(value: number): Promise<CScore> {
    const { CScore: Payload } = await import("./scores");
    return Payload.of(this.id, this.address, value);
  }

  modFlag(reason: string | number): Promise<ModFlag> {
    return flag(this.id, this.address, reason);
  }

  /** The payload that deletes it. */
  async delete(): Promise<Comment> {
    const { Comment: Payload } = await import("./comment");
    const comment = new Payload(this.postid);
    comment.id = this.id;
    comment.parentid = this.parentid;
    comment.answerid = this.answerid;
    comment.delete = true;
    return comment;
  }

  /**
   * Address of the person to whom the comment speaks. People don't speak to themselves: then it is meant for whoever
   * stands one step higher.
   */
  #addressee({ commentTo, ...authors }: RecordOf): string | null {
    const answered = text(authors["addressCommentAnswer"]);
    if (answered && answered !== this.address) return answered;
    const others = [commentTo, authors["addressCommentParent"], authors["addressContent"]].map(text);
    return others.find((other) => other && other !== this.address) ?? null;
  }
}
