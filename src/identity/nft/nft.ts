/**
 * The content container `NFT`: texts and files of one creator in a bundle, some of them closed to everybody without its secret. Nothing in the
 * product uses or keeps one.
 */
import { bytesToHex, hexToBytes } from "../../base/hex-bytes";
import { CodedError } from "../../base/coded-error";
import { sha256 } from "../../chain/crypto";

export interface BundleMeta {
  readonly name: string;
  readonly description: string;
  /** The creator's address. */
  readonly author: string;
}

export interface ContentItem {
  /** As it is, or encrypted with the item's secret. */
  readonly data: string;
  readonly meta: { readonly type: string; readonly size: number; readonly name: string };
  readonly encryption: boolean;
  /** The hash of the content before it was encrypted. */
  readonly hash: string;
}

export interface Bundle {
  readonly meta: BundleMeta;
  readonly hash: string;
  /** Whoever has the bundle's secret can open each item's. */
  readonly items: readonly { readonly content: ContentItem; readonly encryptedSecret: string }[];
}

/** How often each is hashed. */
const PASSES = { item: 10, bundle: 100 };
const KEY = { salt: "corvella-content", iterations: 64 };
const START_LENGTH = 16;

export class NFT {
  /** In hexadecimal digits. It never leaves the container. */
  readonly #privateKey: string;
  #bundle: Bundle;
  /** Changes run one after another, as each encrypts anew what the one before has left. */
  #changing: Promise<unknown> = Promise.resolve();

  /** With a bundle that was exported before, or an empty one. */
  constructor(privateKey: Uint8Array, bundle: Bundle | BundleMeta) {
    this.#privateKey = bytesToHex(privateKey);
    this.#bundle = "items" in bundle ? bundle : { meta: bundle, hash: hashOf(bundle, 0), items: [] };
  }

  get bundle(): Bundle {
    return this.#bundle;
  }

  /** Opens every item. For whoever may read all of them. */
  get secret(): string {
    return digest(this.#privateKey + this.#bundle.hash, PASSES.bundle);
  }

  describe(meta: Partial<BundleMeta>): Promise<void> {
    return this.#change(async () => this.#bundle.items.map(({ content }) => content), meta);
  }

  add(data: string, { type, name }: Omit<ContentItem["meta"], "size">, encryption = false): Promise<void> {
    return this.#change(async () => {
      const hash = digest(data, PASSES.item);
      const size = new TextEncoder().encode(data).length;
      const kept = encryption ? await encrypt(data, this.#secretOf(hash)) : data;
      const content = { data: kept, meta: { type, size, name }, encryption, hash };
      return [...this.#bundle.items.map((item) => item.content), content];
    });
  }

  remove(position: number): Promise<void> {
    return this.#change(async () => this.#bundle.items.map(({ content }) => content).toSpliced(position, 1));
  }

  /** Each change gives the bundle another hash, and with it another secret. */
  #change(arrange: () => Promise<readonly ContentItem[]>, changes: Partial<BundleMeta> = {}): Promise<void> {
    const change = this.#changing.then(async () => {
      const contents = await arrange();
      const meta = { ...this.#bundle.meta, ...changes };
      const hash = hashOf(meta, contents.length);
      const secret = digest(this.#privateKey + hash, PASSES.bundle);
      const items = contents.map(async (content) => ({
        content,
        encryptedSecret: await encrypt(this.#secretOf(content.hash), secret),
      }));
      this.#bundle = { meta, hash, items: await Promise.all(items) };
    });
    this.#changing = change.catch(() => {});
    return change;
  }

  #secretOf(hash: string): string {
    return digest(this.#privateKey + hash, PASSES.item);
  }
}

/**
 * The content of one item. Encrypted items need the bundle's secret. Fails for a wrong secret, and for content that
 * isn't what its creator has put there.
 */
export async function contentOf({ items }: Bundle, position: number, secret = ""): Promise<string> {
  const { content, encryptedSecret } = items[position] ?? {};
  if (!content || encryptedSecret === undefined) throw new CodedError("notfound");
  const { data, encryption, hash } = content;
  const open = encryption ? await decrypt(data, await decrypt(encryptedSecret, secret)) : data;
  if (digest(open, PASSES.item) !== hash) throw new CodedError("hash");
  return open;
}

function hashOf({ name, description, author }: BundleMeta, count: number): string {
  return digest(
    name + description + author + Array.from({ length: count }, (_, place) => place).join(""),
    PASSES.bundle,
  );
}

function digest(text: string, passes: number): string {
  let digits = text;
  for (let pass = 0; pass < passes; pass++) digits = bytesToHex(sha256(digits));
  return digits;
}

/** Each text is encrypted from random bytes, with which the result begins. So equal texts look different. */
async function encrypt(text: string, secret: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(START_LENGTH));
  const sealed = await crypto.subtle.encrypt(
    { name: "AES-CBC", iv },
    await keyOf(secret),
    new TextEncoder().encode(text),
  );
  return bytesToHex(iv) + bytesToHex(new Uint8Array(sealed));
}

async function decrypt(encrypted: string, secret: string): Promise<string> {
  const bytes = hexToBytes(encrypted);
  const [iv, sealed] = [bytes.subarray(0, START_LENGTH), bytes.subarray(START_LENGTH)];
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: "AES-CBC", iv }, await keyOf(secret), sealed));
}

async function keyOf(secret: string): Promise<CryptoKey> {
  const bytes = new TextEncoder();
  const base = await crypto.subtle.importKey("raw", bytes.encode(secret), "PBKDF2", false, ["deriveKey"]);
  const way = { name: "PBKDF2", hash: "SHA-256", salt: bytes.encode(KEY.salt), iterations: KEY.iterations };
  return crypto.subtle.deriveKey(way, base, { name: "AES-CBC", length: 256 }, false, ["encrypt", "decrypt"]);
}
