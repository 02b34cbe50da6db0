/** A comment: new, changed or deleted. */
import { atMost, Field, ListField, Listeners } from "./fields";
import { isPending, uploadAll, type Payload, type RecordOf, type Upload } from "./payload";
import { parsed, record, text, texts } from "./reading";
import { pComment } from "./shown-comment";

export interface Donation {
  readonly address: string;
  /** Whole coins with decimals. */
  readonly amount: number | string;
}

const LONGEST = 915;
const MOST_IMAGES = 10;

export class Comment extends Listeners implements Payload {
  readonly type = "comment";
  postid: string;
  /** Of the comment that is changed or deleted. */
  id = "";
  /** The thread's first comment, and the one that is answered. */
  parentid = "";
  answerid = "";
  delete = false;
  readonly message = new Field("", () => this.tell("message", this.message.v));
  readonly url = new Field("", () => this.tell("url", this.url.v));
  readonly images = new ListField<string>(() => this.tell("images", this.images.v), atMost(MOST_IMAGES));
  readonly info = new Field("", () => this.tell("info", this.info.v));
  readonly donate = new ListField<Donation>(() => this.tell("donate", this.donate.v));
  /** What the comment has brought, and its fees. Nothing here sets or reads them yet. */
  readonly amount = new Field(0, () => this.tell("amount", this.amount.v));
  readonly fees = new Field(0, () => this.tell("fees", this.fees.v));

  constructor(postid = "") {
    super();
    this.postid = postid;
  }

  validation(): string | undefined {
    if (this.delete && this.id) return undefined;
    if (!this.message.v && !this.url.v && this.images.v.length === 0) return "content";
    return this.message.v.length > LONGEST ? "messagelength" : undefined;
  }

  typeop(): string {
    if (!this.id) return "comment";
    return this.delete ? "commentDelete" : "commentEdit";
  }

  ustate(): string {
    return "comment";
  }

  serialize(): string {
    return `${this.postid}${this.delete ? "" : JSON.stringify(this.#body())}${this.parentid}${this.answerid}`;
  }

  export(extended = false): RecordOf {
    const { type, postid, answerid, parentid, id } = this;
    const body = extended ? { msgparsed: this.#body() } : { msg: JSON.stringify(this.#body()) };
    return {
      postid,
      answerid,
      parentid,
      ...(this.delete ? { delete: true } : body),
      ...(id && { id }),
      ...(this.donate.v.length > 0 && { donate: this.donate.get() }),
      ...(extended && { type }),
    };
  }

  /** Fails when the text of the record's message is broken. */
  import({ postid, answerid, parentid, msg, msgparsed, donate, txid, id, delete: deleted }: RecordOf): void {
    this.postid = text(postid);
    this.answerid = text(answerid);
    this.parentid = text(parentid);
    const body = record(typeof msg === "string" && msg ? JSON.parse(msg) : parsed(msgparsed));
    this.url.set(text(body["url"]));
    this.message.set(text(body["message"]));
    this.images.set(texts(body["images"]));
    this.info.set(text(body["info"]));
    if (Array.isArray(donate)) this.donate.set(donate as readonly Donation[]);
    this.id = text(txid) || text(id);
    this.delete = deleted === true;
  }

  /** As it is shown while it is on its way. */
  alias(): pComment {
    const comment = pComment.from(this.export(true));
    comment.deleted = this.delete;
    return comment;
  }

  checkloaded(): boolean {
    return this.images.v.some(isPending);
  }

  async uploadImages(upload: Upload): Promise<void> {
    this.images.set(await uploadAll(this.images.v, upload));
  }

  clear(): void {
    for (const field of [this.message, this.images, this.url, this.donate, this.fees, this.info]) field.set();
    this.id = "";
    this.delete = false;
  }

  #body(): { message: string; url: string; images: readonly string[]; info: string } {
    return { message: this.message.v, url: this.url.v, images: this.images.v, info: this.info.v };
  }
}
