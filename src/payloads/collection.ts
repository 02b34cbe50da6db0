/** A named list of posts with a cover. */
import { checkIfAllowedImageApply } from "../base/addresses-of-pictures";
import { makeid } from "../base/ids";
import { cut, withoutTags } from "../base/text";
import { Field, ListField, Listeners } from "./fields";
import { collectionSettings, isContentId, LONGEST_CAPTION } from "./collection-settings";
import { fingerprint } from "./digest";
import { isPending, uploadAll, type Payload, type RecordOf, type Upload } from "./payload";
import { either, text, texts } from "./reading";
import { pCollection } from "./shown-collection";
import { surroundings } from "./surroundings";

export class Collection extends Listeners implements Payload {
  readonly type = "collection";
  /** The collection that is changed, and when it was published. */
  aliasid = "";
  time: Date | undefined;
  /** Tells collections apart while they are edited; never sent. */
  readonly internalid = makeid();
  readonly caption = new Field(
    "",
    () => this.tell("caption", this.caption.v),
    (caption) => cut(withoutTags(caption), LONGEST_CAPTION),
  );
  readonly settings = new Field<RecordOf>({}, () => this.tell("settings", this.settings.v), collectionSettings.clean);
  readonly language: Field<string>;
  readonly contentIds = new ListField<string>(
    () => this.tell("contentIds", this.contentIds.v),
    (ids) => [...new Set(ids.filter(isContentId))],
  );
  readonly image = new Field("", () => this.tell("image", this.image.v), allowedCover);

  constructor(language = "") {
    super();
    this.language = new Field(language, () => this.tell("language", this.language.v));
  }

  get message(): string {
    return text(this.settings.v["m"]);
  }

  setMessage(m: string): void {
    this.settings.set({ ...this.settings.v, m });
  }

  validation(): string | undefined {
    if (!this.language.v) return "language";
    if (!this.image.v) return "image";
    if (this.contentIds.v.length === 0) return "contentIds";
    return this.caption.v ? undefined : "caption";
  }

  ustate(): string {
    return this.aliasid ? "" : "collection";
  }

  serialize(): string {
    const { aliasid, contentIds, language, caption, image, settings } = this;
    return [
      aliasid,
      contentIds.v.join(","),
      language.v,
      caption.v,
      image.v,
      collectionSettings.stringify(settings.v),
    ].join("");
  }

  shash(): string {
    return fingerprint(this.serialize());
  }

  export(): RecordOf {
    return {
      type: this.type,
      c: this.caption.v,
      i: this.image.v,
      l: this.language.v,
      txidEdit: this.aliasid,
      contentIds: this.contentIds.get(),
      s: collectionSettings.stringify(this.settings.v),
    };
  }

  import(from: RecordOf): void {
    const settings = collectionSettings.parse(either(from, "s", "settings"));
    // Old drafts keep the description outside of the settings
    this.settings.set(settings["m"] ? settings : { ...settings, m: from["message"] });
    this.caption.set(text(either(from, "c", "caption")));
    this.image.set(text(either(from, "i", "image")));
    this.language.set(text(either(from, "l", "language")) || "en");
    this.contentIds.set(texts(from["contentIds"]));
    if (from["txidEdit"]) this.aliasid = text(from["txidEdit"]);
  }

  /** As it is shown while it is on its way. */
  alias(txid?: string): pCollection {
    const collection = pCollection.from(this.export());
    collection.txid = txid || this.aliasid;
    return collection;
  }

  checkloaded(): boolean {
    return isPending(this.image.v);
  }

  async uploadImages(upload: Upload): Promise<void> {
    const [image = ""] = await uploadAll([this.image.v], upload);
    this.image.v = image;
  }

  clear(): void {
    for (const field of [this.settings, this.image, this.contentIds, this.caption, this.language]) field.set();
    this.aliasid = "";
    this.time = undefined;
  }
}

function allowedCover(image: string): string {
  if (image.startsWith("data:")) return /^data:image\/[a-z]+;base64,/.test(image) ? image : "";
  return /^https?:\/\//.test(image) ? checkIfAllowedImageApply(image, surroundings.pictureDomains) : "";
}
