/** Mini-apps, and what the marketplace among them keeps on the chain. */
import type { Payload, RecordOf } from "./payload";
import { text } from "./reading";
import { pMiniapp } from "./shown-app";
import { surroundings } from "./surroundings";

export class Miniapp implements Payload {
  readonly type = "miniapp";
  id: string | null = null;
  /** The registration that is changed. */
  hash: string | null = "";
  /** Of the author. */
  address = "";
  name = "";
  /** Where it runs, and where its author works on it. */
  scope = "";
  tscope = "";
  description = "";
  tags: readonly string[] = [];

  validation(): string | undefined {
    const required = ["id", "address", "description", "name", "scope"] as const;
    return required.find((name) => !this[name]) ?? (this.tags.length > 0 ? undefined : "tags");
  }

  serialize(): string {
    return `${this.address}${this.hash ?? ""}${this.#about()}${this.id ?? ""}`;
  }

  export(extended = false): RecordOf {
    const { type, address, hash, id, name, description, scope, tscope, tags } = this;
    if (extended) return { type, address, hash: hash || null, id, name, description, scope, tscope, tags };
    return { s1: address, ...(hash && { s2: hash }), p: { s1: this.#about(), s2: id } };
  }

  import(from: RecordOf): void {
    this.id = text(from["id"]) || null;
    this.hash = text(from["hash"]) || null;
    for (const name of ["address", "name", "scope", "tscope", "description"] as const) this[name] = text(from[name]);
    this.tags = (from["tags"] as readonly string[] | undefined) ?? [];
  }

  /** As it is shown while it is on its way. */
  alias(): pMiniapp {
    return pMiniapp.from(this.export(true));
  }

  #about(): string {
    const { name, scope, tscope, description, tags } = this;
    return JSON.stringify({ n: name, s: scope, ts: tscope, d: description, t: tags });
  }
}

export class VdxAccount implements Payload {
  readonly type = "vdxaccount";
  address = "";
  tags: readonly unknown[] = [];
  geohash = "";
  static: unknown = false;
  radius: unknown = 0;
  safeDeal: unknown = {};
  metaData: unknown = {};

  validation(): string | undefined {
    return undefined;
  }

  serialize(): string {
    return this.address + this.#about();
  }

  export(extended = false): RecordOf {
    const { type, address, tags, geohash, static: fixed, radius, safeDeal, metaData } = this;
    if (extended) return { type, address, tags, geohash, static: fixed, radius, safeDeal, metaData };
    return { s1: address, p: { s4: this.#about() } };
  }

  import(from: RecordOf): void {
    take(this, from, ["tags", "geohash", "static", "radius", "safeDeal", "metaData"]);
    this.address = text(from["address"]) || surroundings.address();
  }

  #about(): string {
    const { tags: a, geohash: g, static: s, radius: r, safeDeal: d, metaData: m } = this;
    return JSON.stringify({ a, g, s, r, d, m });
  }
}

const REQUIRED = ["language", "caption", "description", "tag", "tags", "condition", "images", "geohash"] as const;
const OFFER = [
  ...REQUIRED,
  "video",
  "currencyPrice",
  "delivery",
  "videoSettings",
  "safeDeal",
  "metaData",
  "price",
  "published",
] as const;

export class VdxOffer implements Payload {
  readonly type = "vdxoffer";
  /** The first version of an offer that is changed. */
  hash: string | null = null;
  /** Of the seller. */
  address = "";
  language = "";
  caption = "";
  description = "";
  tag = "";
  tags: readonly unknown[] | undefined = [];
  condition: readonly unknown[] | undefined = [];
  images: readonly string[] | undefined = [];
  geohash = "";
  video: string | undefined = "";
  currencyPrice: unknown = {};
  delivery: unknown = {};
  videoSettings: unknown = {};
  safeDeal: unknown = {};
  metaData: unknown = {};
  price = 0;
  published: unknown = "published";

  validation(): string | undefined {
    const required = ["address", ...REQUIRED] as const;
    return required.find((name) => !this[name]) ?? (this.price > -1 ? undefined : "price");
  }

  serialize(): string {
    const { address, hash, language, caption, description, images, geohash, video = "", price } = this;
    return [
      address,
      hash ?? "",
      language,
      caption,
      description,
      this.#about(),
      JSON.stringify(images),
      geohash,
      video,
      price,
    ].join("");
  }

  export(extended = false): RecordOf {
    const { type, address, hash, language, caption, description, images, geohash, video = "", price } = this;
    if (extended) return { type, address, hash, ...Object.fromEntries(OFFER.map((name) => [name, this[name]])) };
    const [s4, s5] = [this.#about(), JSON.stringify(images)];
    const p = { s1: language, s2: caption, s3: description, s4, s5, s6: geohash, s7: video, i1: price };
    return { s1: address, ...(hash && { s2: hash }), p };
  }

  import(from: RecordOf): void {
    take(this, from, OFFER);
    this.address = text(from["address"]) || surroundings.address();
    this.hash = text(from["hash"]) || null;
  }

  #about(): string {
    const { tag: t, tags: a, condition: c, published: p, currencyPrice: f, delivery: d } = this;
    const { videoSettings: v, safeDeal: s, metaData: m } = this;
    return JSON.stringify({ t, a, c, p, f, d, v, s, m });
  }
}

function take(payload: object, from: RecordOf, names: readonly string[]): void {
  Object.assign(payload, Object.fromEntries(names.map((name) => [name, from[name]])));
}
