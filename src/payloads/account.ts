/** What people say of their own account: profile, settings, and that it shall be deleted. */
import { Field, GrowingField, Listeners } from "./fields";
import { fingerprint } from "./digest";
import { isPending, type Payload, type RecordOf, type Upload } from "./payload";
import { either, parsed, record, text } from "./reading";
import { isSwitch, pSettings, type Switch } from "./shown-account";
import { pRemove } from "./shown-removal";
import { pUserInfo } from "./shown-profile";
import { surroundings } from "./surroundings";

export interface OtherAddress {
  readonly currency: string;
  readonly address: string;
}

const LONGEST_NAME = 20;
const RESERVED = ["tessarine", "corvella"];

/** A person's profile. Their first one registers the account. */
export class UserInfo extends Listeners implements Payload {
  readonly type = "userInfo";
  readonly name = this.#text("name");
  readonly site = this.#text("site");
  readonly language = this.#text("language");
  readonly about = this.#text("about");
  readonly image = this.#text("image");
  /** Who has brought this person here. */
  readonly ref = this.#text("ref");
  readonly addresses = new GrowingField<OtherAddress>(() => this.tell("addresses", this.addresses.v));
  /** For private messages. */
  readonly keys = new GrowingField<string>(
    () => this.tell("keys", this.keys.v),
    (keys) => keys.filter(Boolean),
  );

  validation(): string | undefined {
    if (this.name.v.length > LONGEST_NAME) return "namelength";
    if (surroundings.mayUseReservedNames()) return undefined;
    const letters = this.name.v.toLowerCase().replace(/[^a-z]/g, "");
    return RESERVED.find((name) => letters.includes(name));
  }

  serialize(): string {
    const { name, site, language, about, image, ref } = this;
    const texts = [name, site, language, about, image].map((field) => field.v);
    return [...texts, JSON.stringify(this.addresses.v), ref.v, this.keys.v.join(",")].join("");
  }

  export(extended = false): RecordOf {
    const [name, language, about, site, image, ref] = [
      this.name,
      this.language,
      this.about,
      this.site,
      this.image,
      this.ref,
    ].map((field) => field.v);
    const addresses = JSON.stringify(this.addresses.v);
    const keys = this.keys.v.join(",");
    if (extended) return { type: this.type, name, about, site, language, image, addresses, ref, keys };
    return { n: name, l: language, a: about, s: site, i: image, b: addresses, r: ref, k: keys };
  }

  import(from: RecordOf): void {
    this.name.set(text(either(from, "n", "name")));
    this.language.set(text(either(from, "l", "language")));
    this.about.set(text(either(from, "a", "about")));
    this.site.set(text(either(from, "s", "site")));
    this.image.set(text(either(from, "i", "image")));
    for (const list of [this.addresses, this.keys]) list.set();
    const addresses = parsed(either(from, "b", "addresses"));
    this.addresses.set(Array.isArray(addresses) ? (addresses as readonly OtherAddress[]) : []);
    this.ref.set(text(either(from, "r", "ref")));
    this.keys.set(text(either(from, "k", "keys")).split(","));
  }

  /** As it is shown while it is on its way. */
  alias(txid = ""): pUserInfo {
    const loaded = { subscribers_loaded: true, subscribes_loaded: true, blocking_loaded: true };
    return pUserInfo.from({ ...this.export(), ...loaded, txid });
  }

  checkloaded(): boolean {
    return isPending(this.image.v);
  }

  async uploadImages(upload: Upload): Promise<void> {
    if (this.checkloaded()) this.image.set(await upload(this.image.v));
  }

  clear(): void {
    for (const field of [this.image, this.name, this.language, this.about, this.site, this.addresses]) field.set();
  }

  #text(name: "name" | "site" | "language" | "about" | "image" | "ref"): Field<string> {
    return new Field("", () => this.tell(name, this[name].v));
  }
}

export class DeleteAccount implements Payload {
  readonly type = "accDel";

  validation(): string | undefined {
    return undefined;
  }

  serialize(): string {
    return "";
  }

  export(extended = false): RecordOf {
    return extended ? { type: this.type } : {};
  }

  import(): void {}
}

export class Settings extends Listeners implements Payload {
  readonly type = "accSet";
  /** The post that stays on top of one's page. */
  readonly pin = new Field("", () => this.tell("pin", this.pin.v));
  /** On unless it is false. */
  readonly monetization = this.#field<Switch>("monetization", "", (value) => (isSwitch(value) ? value : ""));
  /** What a month of a paid subscription costs, in coins. */
  readonly paidsubscription = this.#field<number | "">("paidsubscription", "", (value) => Number(value) || 0);
  readonly cover = new Field("", () => this.tell("cover", this.cover.v));

  validation(): string | undefined {
    return undefined;
  }

  ustate(): string {
    return this.type;
  }

  serialize(): string {
    const { pin, monetization, paidsubscription, cover } = this;
    return JSON.stringify({
      pin: pin.v,
      monetization: monetization.v,
      paidsubscription: paidsubscription.v,
      cover: cover.v,
    });
  }

  shash(): string {
    return fingerprint(this.serialize());
  }

  export(extended = false): RecordOf {
    return { ...(extended && { type: this.type }), d: this.serialize() };
  }

  import({ d }: RecordOf): void {
    const { pin, monetization, paidsubscription, cover } = record(parsed(d));
    this.pin.set(text(pin));
    this.monetization.set(monetization);
    this.paidsubscription.set(paidsubscription);
    this.cover.set(text(cover));
  }

  alias(): pSettings {
    return pSettings.from(this.export());
  }

  checkloaded(): boolean {
    return isPending(this.cover.v);
  }

  async uploadImages(upload: Upload): Promise<void> {
    if (this.checkloaded()) this.cover.v = await upload(this.cover.v);
  }

  clear(): void {
    for (const field of [this.pin, this.monetization, this.paidsubscription, this.cover]) field.set();
  }

  /** A field that can hold `false` and 0. The class `Field` would take them for nothing. */
  #field<Value>(name: string, empty: Value, clean: (value: unknown) => Value) {
    const field = {
      v: empty,
      set: (value?: unknown) => {
        field.v = clean(value);
        this.tell(name, field.v);
      },
      get: () => field.v,
    };
    return field;
  }
}

/** Takes back a post or a collection. */
export class Remove extends Listeners implements Payload {
  readonly type = "contentDelete";
  readonly txidEdit = new Field("", () => this.tell("txidEdit", this.txidEdit.v));

  validation(): string | undefined {
    return undefined;
  }

  ustate(): string {
    return this.type;
  }

  serialize(): string {
    return this.txidEdit.v;
  }

  shash(): string {
    return fingerprint(this.serialize());
  }

  export(extended = false): RecordOf {
    return { txidEdit: this.txidEdit.v, ...(extended && { type: this.type }) };
  }

  import({ txidEdit }: RecordOf): void {
    this.txidEdit.set(text(txidEdit));
  }

  alias(): pRemove {
    return pRemove.from(this.export());
  }

  clear(): void {
    this.txidEdit.set();
  }
}
