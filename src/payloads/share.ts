/** A post of any kind: text, link, pictures, poll, repost, video, stream, audio or article. Its content tells which. */
import { clearTagString } from "../base/tag-text";
import { atMost, Field, ListField, Listeners } from "./fields";
import { fingerprint } from "./digest";
import { isPending, uploadAll, type Payload, type Readiness, type RecordOf, type Upload } from "./payload";
import { isArticle, isAudio, isEmbedded, isIpfs, isOffer, isStream, isVideo, kindOf } from "./post-kinds";
import { either, record, text, texts } from "./reading";
import { pShare } from "./shown-post";
import { surroundings } from "./surroundings";

/** An article's text in blocks. */
export interface ArticleDocument {
  readonly blocks: readonly unknown[];
  readonly version: string | number;
}

/** Travels with the post, but the signature doesn't cover it. */
export interface ShareSettings {
  /** "p" post, "a" article; an article's format. */
  v: string | null;
  version?: number | null;
  /** Order of the parts. */
  a: readonly string[] | string | null;
  /** Who may see it: "0" everybody, "1" followers, "2" people who are signed in, "3" paying followers. */
  f: string | null;
  /** When the post appears, in seconds since 1970; "1" while the author hasn't chosen a time. */
  t?: string | number | null;
  /** A stream's chat room. */
  c: string | null;
  /** "r" when the author doesn't want the link's picture. */
  image: string | null;
  videos: readonly string[] | null;
}

const MOST_IMAGES = 10;
const MOST_TAGS = 15;
const SHORTEST_TEXT = 30;

export class Share extends Listeners implements Payload {
  readonly type = "share";
  /** The post that is changed, and when it was published. */
  aliasid = "";
  time: Date | undefined;
  readonly default: Omit<ShareSettings, "t" | "version"> = {
    a: ["cm", "r", "i", "u", "p"],
    v: "p",
    videos: [],
    image: "a",
    f: "0",
    c: "",
  };
  settings: ShareSettings = { v: "", a: "", f: "0", c: "", image: "", videos: [] };

  readonly caption = new Field("", () => this.tell("caption", this.caption.v));
  readonly message = new Field<string | ArticleDocument>("", () => this.tell("message", this.message.v));
  /** A new link has another picture, so the author's choice about the old one's is forgotten. */
  readonly url = new Field("", () => {
    this.settings.image = "";
    this.tell("url", this.url.v);
  });
  readonly images = new ListField<string>(() => this.tell("images", this.images.v), atMost(MOST_IMAGES));
  readonly tags = new ListField<string>(() => this.tell("tags", this.tags.v), cleanTags);
  readonly repost = new Field("", () => this.tell("repost", this.repost.v));
  readonly language: Field<string>;
  readonly poll = new Field<RecordOf>({}, () => this.tell("poll", this.poll.v));

  constructor(language = "") {
    super();
    this.language = new Field(language, () => this.tell("language", this.language.v));
  }

  itisarticle(): boolean {
    return isArticle(this.#post);
  }

  itisvideo(): boolean {
    return isVideo(this.#post);
  }

  itisaudio(): boolean {
    return isAudio(this.#post);
  }

  itisstream(): boolean {
    return isStream(this.#post);
  }

  itisipfs(): boolean {
    return isIpfs(this.#post);
  }

  itisembed(): boolean {
    return isEmbedded(this.#post);
  }

  hasexchangetag(): boolean {
    return isOffer(this.#post);
  }

  /** When it will appear, if that is still to come. */
  delayed(): Date | null {
    const time = Number(this.settings.t) * 1000;
    return time > Date.now() ? new Date(time) : null;
  }

  typeop(): string {
    return kindOf(this.#post);
  }

  /** Edits count towards no limit. */
  ustate(): string {
    if (this.aliasid) return "";
    const kind = this.typeop();
    return kind === "share" ? "post" : kind;
  }

  validation(): string | undefined {
    const { v: message } = this.message;
    const hasMedia = this.itisvideo() || this.itisaudio();
    const hasWords = typeof message === "string" ? message.trim() !== "" : Boolean(message);
    if (!hasWords && !this.caption.v.trim() && !this.repost.v) return "message";
    if (!this.language.v) return "language";
    if (hasMedia && !this.caption.v) return "videocaption";
    if (this.url.v && !hasMedia && this.images.v.length === 0 && typeof message === "string") {
      const words = `${message.trim()}${this.caption.v.trim()}`.replace(this.url.v, "").trim();
      if (words.length < SHORTEST_TEXT) return "url";
    }
    if (String(this.settings.t) === "1") return "ntime1";
    if (this.tags.v.length === 0 && !this.repost.v) return "tags";
    const isMore = this.tags.v.length > 1 || this.repost.v || hasMedia || this.url.v;
    return this.hasexchangetag() && isMore ? "zelt_commerce_tag" : undefined;
  }

  serialize(): string {
    const { v: message } = this.message;
    return [
      this.url.v,
      this.caption.v,
      typeof message === "string" ? message : JSON.stringify(message),
      this.tags.v.join(","),
      this.images.v.join(","),
      this.aliasid,
      this.repost.v,
    ].join("");
  }

  shash(): string {
    return fingerprint(this.serialize() + this.repost.v);
  }

  export(extended = false): RecordOf {
    const [caption, message, url, poll, language] = [
      this.caption,
      this.message,
      this.url,
      this.poll,
      this.language,
    ].map((field) => field.v);
    const common = { txidEdit: this.aliasid, txidRepost: this.repost.v };
    const [tags, images, settings] = [this.tags.get(), this.images.get(), { ...this.settings }];
    if (extended) return { type: this.type, caption, message, url, tags, images, settings, language, poll, ...common };
    return {
      c: caption,
      m: message,
      u: url,
      p: { ...(poll as RecordOf) },
      t: tags,
      i: images,
      s: settings,
      l: language,
      ...common,
    };
  }

  /** The link comes before the settings: changing it would undo the author's choice of a picture. */
  import(from: RecordOf): void {
    this.url.set(text(either(from, "u", "url")));
    this.settings = { ...this.settings, ...(record(either(from, "s", "settings")) as Partial<ShareSettings>) };
    this.caption.set(text(either(from, "c", "caption")));
    const tags = texts(either(from, "t", "tags"));
    // The limits are for who chooses tags now: a post that waits or is changed keeps those that it has
    if (!this.tags.set(tags)) this.tags.v = tags;
    this.message.set(either(from, "m", "message") as string | ArticleDocument | undefined);
    this.images.set(texts(either(from, "i", "images")));
    this.repost.set(text(either(from, "r", "txidRepost", "repost")));
    this.language.set(text(either(from, "l", "language")) || "en");
    this.poll.set(record(either(from, "p", "poll")));
    if (from["txidEdit"]) this.aliasid = text(from["txidEdit"]);
  }

  /** As it is shown while it is on its way. */
  alias(txid?: string): pShare {
    const post = pShare.from(this.export(true));
    post.txid = txid || this.aliasid;
    return post;
  }

  checkloaded(): boolean {
    return this.images.v.some(isPending);
  }

  async uploadImages(upload: Upload): Promise<void> {
    this.images.set(await uploadAll(this.images.v, upload));
  }

  /** Videos wait until their server has finished with them; while it says nothing, too. */
  canSend(ready: Readiness): Promise<boolean> {
    return this.itisvideo() ? ready(this.url.v).catch(() => false) : Promise.resolve(true);
  }

  /** Pictures that are still to be uploaded don't count. */
  size(): number {
    return JSON.stringify(this.export()).replace(/base64(?:,|%2C)[^ "',]*/g, "fileinb64").length;
  }

  sizelimit(): number {
    return this.itisarticle() && !surroundings.test ? 120_000 : 60_000;
  }

  clear(): void {
    const { message, images, tags, url, caption, repost, poll, language } = this;
    for (const field of [message, images, tags, url, caption, repost, poll, language]) field.set();
    this.aliasid = "";
    this.time = undefined;
    this.settings = { v: null, version: null, a: null, f: null, t: null, c: null, image: null, videos: null };
  }

  get #post() {
    return { url: this.url.v, settings: this.settings, tags: this.tags.v };
  }
}

/** Each in its clean form, and none twice. */
function cleanTags(tags: readonly string[]): readonly string[] | undefined {
  const clean = [...new Set(tags.map(clearTagString).filter((tag) => tag !== ""))];
  const isTooBroad = surroundings.completedTopics(clean) > 2 + surroundings.preferredTopics;
  return isTooBroad || clean.length > MOST_TAGS ? undefined : clean;
}
