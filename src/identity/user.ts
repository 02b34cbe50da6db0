/**
 * Who is signed in on this device. Keeps the keys in memory and, if the person wants to stay signed in, the secret itself encrypted
 * on the device: it may be the only copy there is, so nothing here gives it up without need.
 */
import { CodedError } from "../base/coded-error";
import { hexEncode } from "../base/hex-text";
import type { ECPair } from "../chain/ecpair";
import type { DeviceStorage } from "../page/device-storage";
import { canEncrypt, decrypt, encrypt, isOldForm } from "./cryptography";
import type { InstallationKey } from "./installation-key";
import type * as keysModule from "./keys";

type Keys = typeof keysModule;

export interface UserHost {
  /** For good, and as long as the browser's window lives. */
  readonly local: DeviceStorage;
  readonly session: DeviceStorage;
  readonly installationKey: InstallationKey;
  /** Under which older versions kept the secret. */
  readonly oldStorageKey: string;
  /** In a stranger's page nothing is ever changed on the device. */
  readonly embedded: boolean;
  /** How far the account's registration is, if it has one. */
  status(): string | undefined;
  /** Somebody has signed in: everything is prepared for them. */
  entered(): Promise<void>;
  /** Somebody has signed out: nothing of theirs may stay. */
  left(): Promise<void>;
}

/** What goes wrong with keeping a secret, for whoever shows it to the person. */
export type SecretTrouble = "notkept" | "locked";

interface Session {
  readonly keys: Keys;
  readonly pair: ECPair;
  readonly address: string;
  /** Until it is stored, and where it can't be. */
  secret: string | undefined;
  encrypted: string | undefined;
}

const SECRET = "mnemonic";
const ADDRESS = "useraddress";
const STAY = "stay";

export class User {
  readonly #host: UserHost;
  #session: Session | undefined;
  /** Only the last of several sign-ins counts, and none that a sign-out has overtaken. */
  #attempt = 0;
  /** Grows with every sign-in and sign-out: what belongs to an older one comes too late. */
  #round = 0;
  #restoring: Promise<void> | undefined;
  /** The present secret is on its way into storage. */
  #keeping: Promise<void> | undefined;
  /** 1: the secret stays on the device. */
  stay: 0 | 1;
  /** Why nobody is signed in although a secret is stored, or why it isn't kept. */
  trouble: SecretTrouble | undefined;

  constructor(host: UserHost) {
    this.#host = host;
    const stay = host.local.getItem(STAY);
    this.stay = !stay || Number(stay) ? 1 : 0;
  }

  /** Without looking at what is stored. */
  getstate(): 0 | 1 {
    return this.#session ? 1 : 0;
  }

  /** The same, after what an earlier visit has left. Never fails. */
  async isState(): Promise<0 | 1> {
    if (!this.#session) await (this.#restoring ??= this.#restore().finally(() => (this.#restoring = undefined)));
    return this.getstate();
  }

  get address(): { readonly value: string } {
    return { value: this.#session?.address ?? "" };
  }

  isItMe(address: string): boolean {
    return address !== "" && address === this.#session?.address;
  }

  /** The account is registered, or will be soon. */
  validate(): boolean {
    return !["not_authorizated", "not_in_progress_no_processing"].includes(this.userRegistrationStatus());
  }

  /** One of the queue's words for it. */
  userRegistrationStatus(): string {
    return this.#host.status() ?? "not_authorizated";
  }

  keys(): ECPair | undefined {
    return this.#session?.pair;
  }

  /** For private messages: twelve, always in the same order. */
  cryptoKeys(): ReturnType<Keys["cryptoKeys"]> {
    const { keys, pair } = this.#session ?? {};
    return keys && pair?.privateKey ? keys.cryptoKeys(pair.privateKey) : [];
  }

  /** Of the wallet's addresses, by their place in its list. */
  walletKeys(count: number): { readonly address: string; readonly keyPair: ECPair }[] {
    const { keys, pair } = this.#session ?? {};
    const privateKey = pair?.privateKey;
    if (!keys || !privateKey) return [];
    return Array.from({ length: count }, (_, n) => ({
      address: keys.walletAddress(n, privateKey),
      keyPair: keys.dumpKeys(n, privateKey),
    }));
  }

  /** Proves who asks. `validity` is in seconds. */
  signature(context?: string, validity?: number): keysModule.AddressSignature {
    if (!this.#session) throw new CodedError("notauthorized");
    return this.#session.keys.sign(this.#session.pair, context, validity);
  }

  /** The phrase or key that the person signed in with, to be shown or copied; nothing when it can't be read. */
  async secret(): Promise<string | undefined> {
    const session = this.#session;
    if (!session) return undefined;
    return session.secret ?? (session.encrypted && this.#read(session.encrypted).catch(() => undefined));
  }

  /** Settles when the secret is on the device; false when it can't be kept there. */
  async isSecretKept(): Promise<boolean> {
    await this.#keeping;
    return this.trouble !== "notkept";
  }

  /** With a phrase or a private key. Answers 0 when it is neither; then nothing has changed. */
  async signin(secret: string): Promise<0 | 1> {
    const attempt = ++this.#attempt;
    const keys = await import("./keys");
    const pair = await keys.keysOf(secret);
    if (!pair || attempt !== this.#attempt) return 0;
    this.#install(keys, pair, secret);
    const { local } = this.#host;
    local.setItem("waslogged", "true");
    local.setItem("popupsignup", "showed");
    this.#keeping = this.#keep();
    await this.#host.entered();
    return 1;
  }

  async signout(): Promise<void> {
    const { local, session } = this.#host;
    const keys = this.#session?.keys;
    this.drop();
    for (const storage of [local, session]) storage.setItem(SECRET, "");
    local.setItem(ADDRESS, "");
    keys?.forgetKeys();
    await this.#host.left();
  }

  /** Forgets the account in this window; what is stored stays as it is. */
  drop(): void {
    this.#round += 1;
    this.#attempt += 1;
    this.#session = undefined;
    this.#restoring = undefined;
    this.trouble = undefined;
  }

  setstay(stays: boolean | 0 | 1): void {
    this.stay = stays ? 1 : 0;
    this.#host.local.setItem(STAY, String(this.stay));
    if (!stays) this.#host.local.setItem(SECRET, "");
  }

  #install(keys: Keys, pair: ECPair, secret: string | undefined, encrypted?: string): void {
    const address = keys.addressOf(pair.publicKey);
    this.#round += 1;
    this.#session = { keys, pair, address, secret, encrypted };
    this.trouble = undefined;
    if (!this.#host.embedded) this.#host.local.setItem(ADDRESS, address);
  }

  /** Stores the secret of the present session, encrypted. It stays in memory until that is done. */
  async #keep(): Promise<void> {
    const round = this.#round;
    const session = this.#session;
    if (!session?.secret) return;
    let encrypted: string | undefined;
    if (canEncrypt())
      encrypted = await this.#host.installationKey
        .make()
        .then((key) => encrypt(session.secret ?? "", key))
        .catch(() => undefined);
    if (round !== this.#round) return;
    if (encrypted === undefined || !this.#store(encrypted)) {
      this.trouble = "notkept";
      return;
    }
    session.encrypted = encrypted;
    session.secret = undefined;
  }

  /** Long-term storage may be full or forbidden; then it is kept for this window. */
  #store(encrypted: string): boolean {
    const { local, session } = this.#host;
    if (this.stay && local.setItem(SECRET, encrypted)) return true;
    return session.setItem(SECRET, encrypted);
  }

  async #restore(): Promise<void> {
    const { local, session, embedded } = this.#host;
    const round = this.#round;
    const stored = (this.stay && local.getItem(SECRET)) || session.getItem(SECRET);
    if (!stored) return;
    let secret: string;
    try {
      secret = await this.#read(stored);
    } catch {
      // Its key may be out of reach for a moment only
      if (round === this.#round) this.trouble = "locked";
      return;
    }
    const keys = await import("./keys");
    const pair = await keys.keysOf(secret);
    if (round !== this.#round) return;
    if (pair) {
      this.#install(keys, pair, secret, isOldForm(stored) ? undefined : stored);
      if (isOldForm(stored) && !embedded) this.#keeping = this.#keep();
      else if (this.#session) this.#session.secret = undefined;
    } else if (!embedded) for (const storage of [local, session]) storage.setItem(SECRET, "");
  }

  async #read(encrypted: string): Promise<string> {
    if (isOldForm(encrypted)) return decrypt(encrypted, hexEncode(this.#host.oldStorageKey));
    const key = await this.#host.installationKey.find();
    if (!key) throw new CodedError("keystore");
    return decrypt(encrypted, key);
  }
}
