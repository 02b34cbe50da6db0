/** A post as screens show it: text, link, pictures, poll, repost, video, stream, audio or article. */
import { checkIfAllowedImage } from "../base/addresses-of-pictures";
import { shortened, trimrn, withoutTags } from "../base/text";
import { videoImage } from "../base/video-link";
import { blocksOf, decoded, wordsOf } from "./article-text";
import type { RecordOf } from "./payload";
import { isArticle, isAudio, isEmbedded, isIpfs, isOffer, isStream, isVideo } from "./post-kinds";
import { either, record, text, texts } from "./reading";
import type { ComplainShare, ModFlag, UpvoteShare } from "./scores";
import type { ArticleDocument, Share, ShareSettings } from "./share";
import { flag, Publication, QUOTED, secondsOf, stars, type SharingCard, type SharingHost } from "./shown";
import { surroundings } from "./surroundings";

type Visibility = "sub" | "reg" | "paid" | "any" | null;

/** Shorter messages without a caption are shown as one. */
const SHORT_MESSAGE = 100;
const VISIBILITY: Readonly<Record<string, Visibility>> = { "": null, 0: null, 1: "sub", 2: "reg", 3: "paid" };

export class pShare extends Publication {
  readonly type = "share";
  caption = "";
  message: string | ArticleDocument = "";
  url = "";
  tags: readonly string[] = [];
  images: readonly string[] = [];
  settings: Partial<ShareSettings> = { f: "0", t: "0", videos: [], a: "", v: "", image: "", c: "" };
  language = "en";
  poll: RecordOf = {};
  /** The reposted post. */
  repost = "";
  /** Sum and number of stars, and the signed-in person's own. */
  score = 0;
  scnt = 0;
  myVal: number | undefined;
  comments = 0;
  reposted = 0;
  lastComment: string | null = null;
  /** When it was saved on this device, for those that come from there. */
  downloadedDate: Date | undefined;

  static from(from: RecordOf): pShare {
    const post = new pShare();
    post._import(from);
    return post;
  }

  /** Takes a node's record, an exported one, or what a payload says of itself. */
  _import(from: RecordOf): void {
    const one = (...keys: readonly string[]) => text(either(from, ...keys));
    const list = (...keys: readonly string[]) => {
      const value = either(from, ...keys);
      return typeof value === "string" ? [value] : texts(value);
    };
    this.caption = one("c", "caption");
    this.message = messageOf(either(from, "m", "message"));
    this.url = one("u", "url").trim();
    // Earlier versions wrote some tags percent-encoded; no clean tag has a "%". A tag stands in addresses, and half a
    // character can't be written there
    this.tags = list("t", "tags").map((tag) => decoded(tag).replace(/\p{Surrogate}/gu, "\ufffd"));
    this.images = list("i", "images").filter((image) => checkIfAllowedImage(image, surroundings.pictureDomains));
    this.settings = record(either(from, "s", "settings"));
    this.language = one("l", "language") || "en";
    this.poll = record(either(from, "p", "poll"));
    this.repost = one("r", "repost", "txidRepost");

    this.importOrigin(from);
    this.score = Number(from["scoreSum"]) || this.score;
    this.scnt = Number(from["scoreCnt"]) || this.scnt;
    this.myVal = Number(from["myVal"]) || this.myVal;
    this.comments = Number(from["comments"]) || this.comments;
    this.reposted = Number(from["reposted"]) || this.reposted;
    const { lastComment } = from;
    if (lastComment) this.lastComment = text(record(lastComment)["id"] ?? lastComment) || null;
  }

  export(): RecordOf {
    const { message, caption, url, time, language, poll, deleted, scnt, score, address, txid, comments } = this;
    const { repost, txidEdit, edit, ___temp, lastComment } = this;
    return {
      m: message,
      c: caption,
      u: url,
      t: [...this.tags],
      i: [...this.images],
      _time: this._time ?? time,
      time: secondsOf(time),
      s: { ...this.settings },
      l: language,
      p: poll,
      deleted,
      scoreCnt: scnt,
      scoreSum: score,
      address,
      txid,
      comments,
      repost,
      txidEdit,
      edit,
      ___temp,
      ...(lastComment && { lastComment }),
    };
  }

  clone(): pShare {
    return pShare.from(this.export());
  }

  /** A payload that changes this post. */
  async alias(): Promise<Share> {
    const { Share: Payload } = await import("./share");
    const payload = new Payload(this.language);
    payload.import(this.export());
    payload.aliasid = this.txid;
    payload.time = this.time;
    return payload;
  }

  /** Who besides the author may read it: followers, signed-in people, paying followers; null is everybody. */
  visibility(): Visibility {
    const code = text(this.settings.f);
    return Object.hasOwn(VISIBILITY, code) ? (VISIBILITY[code] ?? null) : "any";
  }

  /** When it appears, while it waits for that. */
  delayed(): Date | null {
    const time = Number(this.settings.t) * 1000;
    return (this.temp || this.relay) && time > 1000 && time > Date.now() ? new Date(time) : null;
  }

  /** A bare repost. */
  isEmpty(): boolean {
    return !this.message && !this.caption && !this.url && this.tags.length === 0 && this.images.length === 0;
  }

  itisvideo(): boolean {
    return isVideo(this);
  }

  itisaudio(): boolean {
    return isAudio(this);
  }

  itisstream(): boolean {
    return isStream(this);
  }

  itisembed(): boolean {
    return isEmbedded(this);
  }

  itisipfs(): boolean {
    return isIpfs(this);
  }

  itisarticle(): boolean {
    return isArticle(this);
  }

  hasexchangetag(): boolean {
    return isOffer(this);
  }

  /** Its texts, or others in their place, such as translations. A short message without a caption stands as the caption. */
  get renders() {
    const words = wordsOf(this.message);
    const isShort = words.length < SHORT_MESSAGE;
    const messagec = (): string => this.caption || trimrn(words);
    return {
      captionclear: (caption?: string): string => caption || this.caption,
      caption: (caption?: string, message?: string): string => {
        if (caption || this.caption) return trimrn(caption || this.caption);
        return isShort ? trimrn(message || words) : "";
      },
      message: (caption?: string, message?: string): string =>
        !caption && !this.caption && isShort ? "" : trimrn(message || words),
      messagec,
      text: (other?: string): string => trimrn(withoutTags(other || messagec())),
    };
  }

  social({ name, e, sharesNatively }: SharingHost): SharingCard {
    const [all, plain] = [this.renders.messagec(), this.renders.text()];
    const isWhole = sharesNatively && blocksOf(this.message) !== undefined;
    return {
      title: e("postBy", name(this.address)),
      html: { body: all, preview: shortened(all, QUOTED.html) },
      text: {
        body: isWhole ? `${this.caption}\n\n${wordsOf(this.message)}` : plain,
        preview: shortened(plain, QUOTED.text),
        title: this.caption,
      },
      files: this.images,
      image: (this.url && videoImage(this.url)) || this.images[0],
    };
  }

  /** The payload that gives the post stars; nothing when the person has given some already. */
  async upvote(value: number): Promise<UpvoteShare | null> {
    return this.myVal ? null : stars(this.txid, this.address, value);
  }

  async complain(reason: string | number): Promise<ComplainShare> {
    const { ComplainShare: Payload } = await import("./scores");
    const complaint = new Payload();
    complaint.share.set(this.txid);
    complaint.reason.set(reason);
    return complaint;
  }

  modFlag(reason: string | number): Promise<ModFlag> {
    return flag(this.txid, this.address, reason);
  }
}

function messageOf(value: unknown): string | ArticleDocument {
  return typeof value === "object" && value !== null ? (value as ArticleDocument) : text(value);
}
