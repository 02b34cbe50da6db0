/** A collection of posts as screens show it. */
import { checkIfAllowedImageApply } from "../base/addresses-of-pictures";
import { shortened, trimrn, withoutTags } from "../base/text";
import type { Collection } from "./collection";
import { collectionSettings, isContentId, LONGEST_CAPTION } from "./collection-settings";
import type { RecordOf } from "./payload";
import { either, text, texts } from "./reading";
import type { ModFlag } from "./scores";
import { flag, Publication, QUOTED, secondsOf, type SharingCard, type SharingHost } from "./shown";
import { surroundings } from "./surroundings";

const LONGEST_LANGUAGE = 10;

export class pCollection extends Publication {
  readonly type = "collection";
  /** Its block, which places it among what its author has done. */
  height: unknown;
  caption = "";
  /** `m` is the description. */
  settings: RecordOf = {};
  contentIds: readonly string[] = [];
  language = "en";
  /** The cover. */
  image = "";

  static from(from: RecordOf): pCollection {
    const collection = new pCollection();
    collection._import(from);
    return collection;
  }

  _import(from: RecordOf): void {
    this.importOrigin(from);
    this.height = from["height"] ?? this.height;
    this.caption = withoutTags(text(either(from, "c", "caption"))).slice(0, LONGEST_CAPTION);
    this.settings = collectionSettings.clean(either(from, "s", "settings"));
    this.contentIds = texts(from["contentIds"]).filter(isContentId);
    const language = text(either(from, "l", "language"));
    this.language = language && language.length <= LONGEST_LANGUAGE ? language : "en";
    const image = withoutTags(text(either(from, "i", "image")));
    this.image = checkIfAllowedImageApply(image, surroundings.pictureDomains);
  }

  export(): RecordOf {
    const { caption, image, time, language, deleted, address, txid, height, txidEdit, edit, ___temp } = this;
    return {
      settings: { ...this.settings },
      caption,
      contentIds: [...this.contentIds],
      image,
      _time: this._time ?? time,
      time: secondsOf(time),
      language,
      deleted,
      address,
      txid,
      height,
      txidEdit,
      edit,
      ___temp,
    };
  }

  clone(): pCollection {
    return pCollection.from(this.export());
  }

  /** A payload that changes this collection. */
  async alias(): Promise<Collection> {
    const { Collection: Payload } = await import("./collection");
    const payload = new Payload(this.language);
    payload.import(this.export());
    payload.aliasid = this.txid;
    payload.time = this.time;
    return payload;
  }

  get renders() {
    return {
      caption: (caption?: string): string => trimrn(withoutTags(caption || this.caption)),
      message: (message?: string): string => trimrn(withoutTags(message || text(this.settings["m"]))),
    };
  }

  social({ name, e }: Pick<SharingHost, "name" | "e">): SharingCard {
    const [caption, body] = [this.renders.caption(), this.renders.message()];
    const title = caption || e("collectionBy", name(this.address));
    const preview = [caption, shortened(body, QUOTED.text)].filter(Boolean).join(" — ");
    const files = this.image ? [this.image] : [];
    return { image: this.image, files, title, html: { body, preview }, text: { body, preview, title } };
  }

  /** A complaint about caption, description or cover. */
  modFlag(reason: string | number): Promise<ModFlag> {
    return flag(this.txid, this.address, reason);
  }
}
