/** Ratings, complaints, votes of the jury, and boosts. */
import { Field } from "./fields";
import type { Payload, RecordOf } from "./payload";
import { text } from "./reading";
import { pBoost } from "./shown-boost";

export class UpvoteShare implements Payload {
  readonly type = "upvoteShare";
  /** A post, or a mini-app's registration. */
  readonly share = new Field("");
  /** One to five stars. */
  readonly value = new Field<string | number>("");
  /** Of the author. */
  readonly address = new Field("");

  static of(target: string, author: string, value: number): UpvoteShare {
    const score = new UpvoteShare();
    score.share.set(target);
    score.address.set(author);
    score.value.set(value);
    return score;
  }

  validation(): string | undefined {
    return this.share.v && Number(this.value.v) ? undefined : "share";
  }

  serialize(): string {
    return `${this.share.v}${this.value.v}`;
  }

  opreturn(): string {
    return `${this.address.v} ${this.value.v}`;
  }

  ustate(): string {
    return "score";
  }

  export(extended = false): RecordOf {
    const score = { share: this.share.v, value: this.value.v };
    return extended ? { type: this.type, ...score, vsaddress: this.address.v } : score;
  }

  import({ share, value, vsaddress }: RecordOf): void {
    if (share) this.share.set(text(share));
    if (value) this.value.set(value as number);
    if (vsaddress) this.address.set(text(vsaddress));
  }
}

export class CScore implements Payload {
  readonly type = "cScore";
  readonly comment = new Field("");
  /** Of the comment's author. */
  readonly address = new Field("");
  /** 1 or -1. */
  readonly value = new Field(0);

  static of(comment: string, author: string, value: number): CScore {
    const score = new CScore();
    score.comment.set(comment);
    score.address.set(author);
    score.value.set(value);
    return score;
  }

  validation(): string | undefined {
    return this.comment.v && this.address.v ? undefined : "comment";
  }

  serialize(): string {
    return `${this.comment.v}${this.value.v}`;
  }

  opreturn(): string {
    return `${this.address.v} ${this.value.v}`;
  }

  ustate(): string {
    return "comment_score";
  }

  export(extended = false): RecordOf {
    const score = { commentid: this.comment.v, value: String(this.value.v) };
    return extended ? { type: this.type, ...score, vsaddress: this.address.v } : score;
  }

  import({ commentid, value, vsaddress }: RecordOf): void {
    if (commentid) this.comment.set(text(commentid));
    if (value) this.value.set(Number(value));
    if (vsaddress) this.address.set(text(vsaddress));
  }
}

export class ComplainShare implements Payload {
  readonly type = "complainShare";
  readonly share = new Field("");
  readonly reason = new Field<string | number>("");

  validation(): string | undefined {
    if (!this.share.v) return "share";
    return this.reason.v ? undefined : "reason";
  }

  serialize(): string {
    return `${this.share.v}_${this.reason.v}`;
  }

  export(extended = false): RecordOf {
    const complaint = { share: this.share.v, reason: this.reason.v };
    return extended ? { type: this.type, ...complaint } : complaint;
  }

  import({ share, reason }: RecordOf): void {
    if (share) this.share.set(text(share));
    if (reason) this.reason.set(reason as number);
  }
}

/** Shows something to the jury. */
export class ModFlag implements Payload {
  readonly type = "modFlag";
  /** What is wrong: a post, a comment, a collection, a profile or a mini-app. */
  readonly s2 = new Field("");
  /** Its author. */
  readonly s3 = new Field("");
  /** The reason, 1 to 6. */
  readonly i1 = new Field<string | number>("");

  static of(target: string, author: string, reason: string | number): ModFlag {
    const flag = new ModFlag();
    flag.s2.set(target);
    flag.s3.set(author);
    flag.i1.set(reason);
    return flag;
  }

  validation(): string | undefined {
    if (!this.s3.v) return "address";
    return this.i1.v ? undefined : "reason";
  }

  serialize(): string {
    return `${this.s2.v}${this.s3.v}${this.i1.v}`;
  }

  export(extended = false): RecordOf {
    const flag = { s2: this.s2.v, s3: this.s3.v, i1: this.i1.v };
    return extended ? { type: this.type, ...flag } : flag;
  }

  import({ s2, s3, i1 }: RecordOf): void {
    if (s2) this.s2.set(text(s2));
    if (s3) this.s3.set(text(s3));
    if (i1) this.i1.set(i1 as number);
  }
}

export class ModVote implements Payload {
  readonly type = "modVote";
  /** The jury's case. */
  readonly s2 = new Field("");
  /** 0 or 1. It is no `Field`, which would take 0 for nothing. */
  readonly i1 = {
    v: "" as string | number,
    set(value: string | number) {
      this.v = value;
    },
  };

  validation(): string | undefined {
    if (!this.s2.v) return "jury";
    return ["0", "1"].includes(String(this.i1.v)) ? undefined : "verdict";
  }

  serialize(): string {
    return `${this.s2.v}${this.i1.v}`;
  }

  export(extended = false): RecordOf {
    const vote = { s2: this.s2.v, i1: this.i1.v };
    return extended ? { type: this.type, ...vote } : vote;
  }

  import({ s2, i1 }: RecordOf): void {
    if (s2) this.s2.set(text(s2));
    if (i1 !== undefined) this.i1.set(i1 as number);
  }
}

/** Burns coins so that more people see a post. */
export class ContentBoost implements Payload {
  readonly type = "contentBoost";
  txid: string;
  /** Whole coins with decimals. */
  readonly amount = new Field<string | number>("");

  constructor(txid = "") {
    this.txid = txid;
  }

  validation(): string | undefined {
    return Number(this.amount.v) > 0 ? undefined : "amount";
  }

  serialize(): string {
    return this.txid;
  }

  ustate(): string {
    return "contentBoost";
  }

  /** The queue's record has everything, so that a boost survives a restart. */
  export(extended = false): RecordOf {
    const { type, txid } = this;
    return extended ? { type, content: txid, txid, amount: this.amount.v } : { content: txid };
  }

  import({ txid, content, amount }: RecordOf): void {
    this.txid = text(txid) || text(content) || this.txid;
    if (amount) this.amount.set(amount as number);
  }

  alias(): pBoost {
    return pBoost.from(this.export(true));
  }
}
