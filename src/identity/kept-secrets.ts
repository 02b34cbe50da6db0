/**
 * Where the secrets of signed-in accounts lie, and what each stored word means to other tabs: two tabs may have two
 * accounts, and none may lose what another one does. `User` uses it.
 *
 * - "mnemonic" on the device: the account of every tab that has none of its own. A sign-in that wants to stay writes
 *   it, but never over another account, unless the person changes from that one and the device keeps it elsewhere; it
 *   is emptied when its account is signed out.
 * - "mnemonic" in the tab's session: this tab's own account, which goes before the device's. Duplicated tabs have a
 *   copy.
 * - "homeless" in the tab's session: that account wanted to stay on the device. Either that was full, and each start
 *   tries again, or another tab's account has taken its place. Then it comes back when that one is removed.
 * - "signouts" on the device: how often each account was signed out. A tab that remembers another number has to end the
 *   account. So a copy of the secret that comes back with a closed tab opens nothing any more.
 * - "useraddress" on the device: who signed in last. It only helps to load things ahead.
 * - "secretowner" on the device: the address of the account that was opened last, and the end of its encrypted secret,
 *   by which that is recognised.
 * - "secretmoved" on the device: the end of the secret that lies there, if nobody has signed in with it: it came by a
 *   change between accounts, or came back. A tab whose account was signed out doesn't go on with that one.
 */
import { CodedError } from "../base/coded-error";
import { hexEncode } from "../base/hex-text";
import { waitPromise } from "../base/wait";
import { replaceItem, type DeviceStorage } from "../page/device-storage";
import type { InstallationKey } from "./installation-key";

export interface SecretsHost {
  /** `local` keeps things for good, `session` only as long as the browser's tab lives. */
  readonly local: DeviceStorage;
  readonly session: DeviceStorage;
  readonly installationKey: InstallationKey;
  /** Older versions stored the secret under this name, and encrypted it with it. */
  readonly oldStorageKey: string;
  /** An account was signed out, but a secret stays on the device that can't be read: it may be that account's. */
  mayRemain(): void;
}

/** The account that a secret opens, if it opens one. */
type AddressOf = (secret: string) => Promise<string | undefined>;

export interface Account {
  readonly address: string;
  /** How often it had been signed out when this tab opened it. */
  readonly signouts: number;
  /** The secret as it is stored; nothing until it is. */
  readonly encrypted: string | undefined;
}

/** A secret as it will be stored, and whose secret lay on the device when this one was encrypted. */
export interface SealedSecret {
  readonly encrypted: string;
  readonly owner: string | undefined;
}

const SECRET = "mnemonic";
const ADDRESS = "useraddress";
const SIGNOUTS = "signouts";
const OWNER = "secretowner";
const HOMELESS = "homeless";
const MOVED = "secretmoved";
/** The two reasons for which an account is homeless. */
const FULL = "1";
const DISPLACED = "2";
/**
 * Stands in a tab's session in place of a secret, so that the tab doesn't take the device's account: it was signed out
 * while the device has another one, or its own new account isn't stored yet.
 */
const NOBODY = "nobody";
/** Older versions kept phrases and keys here in the clear. Nothing reads them. */
const OLD_CACHES = ["mncachetest", "mncacheproduction", "seedcachetest", "seedcacheproduction"];

/**
 * Milliseconds that people wait for the key under which secrets are stored: its place may never answer. If it answers
 * later, the secret is still stored.
 */
export const PATIENCE = 4000;

/** When another tab changes one of these, this tab's account may have been signed out there. */
export const SHARED_KEYS = [SECRET, SIGNOUTS];

export class KeptSecrets {
  readonly #host: SecretsHost;

  constructor(host: SecretsHost) {
    this.#host = host;
  }

  /** The encrypted secret of this tab's account: its own, or else the device's. Empty when there is none. */
  find(): string {
    const { local, session } = this.#host;
    const own = session.getItem(SECRET);
    return own === NOBODY ? "" : own || local.getItem(SECRET) || "";
  }

  /**
   * The address of the account that an encrypted secret opens, if that is known without opening it. Nothing for an
   * account that was signed out.
   */
  ownerOf(encrypted: string): string | undefined {
    const [address, end] = (this.#host.local.getItem(OWNER) ?? "").split(" ");
    return address && end === endOf(encrypted) && !this.isVoid(address) ? address : undefined;
  }

  noteOwner(encrypted: string, address: string): void {
    this.#host.local.setItem(OWNER, `${address} ${endOf(encrypted)}`);
  }

  isOnDevice(): boolean {
    return !this.#host.session.getItem(SECRET);
  }

  /** The secret was to stay on the device, but only this tab has it. */
  isHomeless(): boolean {
    return this.#host.session.getItem(HOMELESS) !== null;
  }

  /** The device was full. There may be room by now. */
  hadNoRoom(): boolean {
    return this.#host.session.getItem(HOMELESS) === FULL;
  }

  /** Decrypts a stored secret. Fails while the key can't be reached, and mostly when the key is the wrong one. */
  async open(encrypted: string, known?: string): Promise<string> {
    const { decrypt, isOldForm } = await import("./cryptography");
    if (isOldForm(encrypted)) return decrypt(encrypted, hexEncode(this.#host.oldStorageKey));
    const key = known ?? (await this.#host.installationKey.find());
    if (!key) throw new CodedError("keystore");
    return decrypt(encrypted, key);
  }

  /**
   * Decrypts a stored secret for people who can't wait for ever. Answers nothing when the key can't be reached, or not
   * in good time.
   */
  read(encrypted: string): Promise<string | undefined> {
    const late = waitPromise(PATIENCE).then(() => undefined);
    return Promise.race([this.open(encrypted), late]).catch(() => undefined);
  }

  signouts(address: string): number {
    return Number(this.#counts().get(address));
  }

  signedIn(address: string): void {
    this.#host.local.setItem(ADDRESS, address);
  }

  /**
   * Encrypts a secret, and does all else that takes time before it can be stored. Answers nothing if the page can't
   * encrypt.
   */
  async seal(secret: string, addressOf: AddressOf): Promise<SealedSecret | undefined> {
    const { canEncrypt, encrypt } = await import("./cryptography");
    if (!canEncrypt()) return undefined;
    const key = await this.#host.installationKey.make();
    const encrypted = await encrypt(secret, key);
    // The key is at hand. So a stored secret that doesn't open now never will, and counts as nobody's
    return { encrypted, owner: await this.#owner(addressOf, key) };
  }

  /**
   * Stores what has just been sealed, on the device or for this tab alone. Answers whether it lies where it was wanted;
   * nothing if it can't be stored at all. `inPlaceOf` is the account that the person changes from: its secret may be
   * overwritten, as it isn't the only copy.
   */
  store(
    { encrypted, owner }: SealedSecret,
    { address, signouts }: Account,
    { stays, inPlaceOf }: { readonly stays: boolean; readonly inPlaceOf?: string | undefined },
  ): { readonly asWanted: boolean } | undefined {
    const { local, session } = this.#host;
    const isFree = owner === undefined || owner === address || (stays && owner === inPlaceOf);
    if (isFree && stays && inPlaceOf) local.setItem(MOVED, endOf(encrypted));
    // Without room for good, `setItem` would keep the secret for this page alone and hide the one that stays on the
    // device
    if (isFree && stays && replaceItem(local, SECRET, encrypted)) {
      this.#clearSession();
      return { asWanted: true };
    }
    if (isFree && !stays && !inPlaceOf && local.getItem(SECRET)) local.setItem(SECRET, "");
    if (!stays) session.removeItem(HOMELESS);
    else if (isFree) session.setItem(HOMELESS, FULL);
    session.setItem(SIGNOUTS, String(signouts));
    return session.setItem(SECRET, encrypted) ? { asWanted: !stays } : undefined;
  }

  /** This tab has a secret of its own, which may be the only copy. */
  hasOwn(): boolean {
    return !["", NOBODY].includes(this.#host.session.getItem(SECRET) ?? "");
  }

  /**
   * This tab goes on with another account. Until that one is stored, a reload finds nobody signed in rather than
   * somebody else.
   */
  leaveAccount(): void {
    this.#host.session.removeItem(HOMELESS);
    this.#host.session.setItem(SECRET, NOBODY);
  }

  #hasMoved(): boolean {
    const { local } = this.#host;
    const device = local.getItem(SECRET);
    return Boolean(device) && local.getItem(MOVED) === endOf(device ?? "");
  }

  /** Whether another tab has signed the account out. */
  hasEnded({ address, signouts, encrypted }: Account): boolean {
    const { local, session } = this.#host;
    const device = local.getItem(SECRET);
    if (this.signouts(address) !== signouts) {
      // That tab couldn't see yet that the secret lies on the device by now. It would open the account again
      if (this.signouts(address) > signouts && device && device === encrypted) local.setItem(SECRET, "");
      return true;
    }
    if (!encrypted || !this.isOnDevice()) return false;
    if (!device) return true;
    if (device !== encrypted && this.ownerOf(device) !== address) {
      // Another tab has signed in at the same moment, or gone on as another account, and its secret lies on the device
      // now. Nobody has signed this account out, so this tab keeps it until it can come back there
      session.setItem(HOMELESS, DISPLACED);
      session.setItem(SIGNOUTS, String(signouts));
      session.setItem(SECRET, encrypted);
    }
    return false;
  }

  /** The account of this tab's own secret was signed out while the tab was closed or slept. */
  isVoid(address: string): boolean {
    return !this.isOnDevice() && Number(this.#host.session.getItem(SIGNOUTS)) !== this.signouts(address);
  }

  /**
   * Takes the account from this tab. If it was the tab's own, the device's account doesn't take its place, nor does one
   * that has moved there.
   */
  leaveWindow(): void {
    const { local, session } = this.#host;
    const isOther = !this.isOnDevice() || this.#hasMoved();
    this.#clearSession();
    if (isOther && local.getItem(SECRET)) session.setItem(SECRET, NOBODY);
  }

  /** Removes the secret that `find` gives, because it opens no account. */
  discard(): void {
    if (this.isOnDevice()) this.#host.local.setItem(SECRET, "");
    else this.leaveWindow();
  }

  /** Signs the account out in all tabs. Other accounts stay. */
  async signOut({ address, encrypted }: Account, addressOf: AddressOf): Promise<void> {
    const { local, session } = this.#host;
    const device = local.getItem(SECRET);
    let owner: string | undefined = address;
    if (device && device !== encrypted) {
      session.setItem(SECRET, NOBODY);
      owner = await this.#remaining(addressOf);
    }
    if (owner === address) {
      // Where nothing lies another tab may be storing a new account at this moment
      if (device) local.setItem(SECRET, "");
      local.removeItem(OWNER);
      this.#clearSession();
    }
    local.setItem(ADDRESS, owner === address ? "" : (owner ?? ""));
    // This comes last: tabs that hear of it find the rest done
    if (address) this.#countSignout(address);
  }

  /**
   * Signs out an account that isn't this tab's, wherever it is open. If it has taken the place of this tab's own one,
   * `present`, on the device, that one comes back there: it would be lost with the tab.
   */
  async forget(address: string, present: Account | undefined, addressOf: AddressOf): Promise<void> {
    const { local, session } = this.#host;
    const owner = await this.#remaining(addressOf);
    const device = local.getItem(SECRET);
    // This tab may not have heard yet that its account had to make way, or was signed out
    const isHomeless = present && !this.hasEnded(present) && this.hasOwn() && this.isHomeless();
    const own = isHomeless && (owner === address || !device) ? session.getItem(SECRET) : null;
    if (own) local.setItem(MOVED, endOf(own));
    // In one step: a tab that finds the place empty takes whoever comes next for its own account
    if (own && replaceItem(local, SECRET, own)) this.#clearSession();
    else if (owner === address) local.setItem(SECRET, "");
    else if (isHomeless && device && owner === present.address) {
      // It has come back there in another tab
      this.noteOwner(device, owner);
      this.#clearSession();
    }
    this.#countSignout(address);
  }

  clearOldCaches(): void {
    const { local } = this.#host;
    for (const name of OLD_CACHES) if (local.getItem(name)) local.setItem(name, "");
  }

  /**
   * Whose secret stays on the device after somebody has signed out. If that can't be read, the host is told that it may
   * be theirs.
   */
  async #remaining(addressOf: AddressOf): Promise<string | undefined> {
    const owner = await this.#owner(addressOf);
    if (!owner && this.#host.local.getItem(SECRET)) this.#host.mayRemain();
    return owner;
  }

  /** The address of the account whose secret lies on the device, if it can be read. */
  async #owner(addressOf: AddressOf, key?: string): Promise<string | undefined> {
    const device = this.#host.local.getItem(SECRET);
    if (!device) return undefined;
    const owner = await (key ? this.open(device, key) : this.read(device))
      .then((secret) => (secret === undefined ? undefined : addressOf(secret)))
      .catch(() => undefined);
    // If another tab has stored its own meanwhile, that one is read
    return device === this.#host.local.getItem(SECRET) ? owner : this.#owner(addressOf, key);
  }

  #countSignout(address: string): void {
    const counts = this.#counts();
    counts.set(address, String(this.signouts(address) + 1));
    replaceItem(this.#host.local, SIGNOUTS, counts.toString());
  }

  #counts(): URLSearchParams {
    return new URLSearchParams(this.#host.local.getItem(SIGNOUTS) ?? "");
  }

  #clearSession(): void {
    for (const name of [SECRET, SIGNOUTS, HOMELESS]) this.#host.session.removeItem(name);
  }
}

/**
 * The end of an encrypted secret, by which it is recognised. No two are alike, as each is encrypted from a random
 * beginning.
 */
function endOf(encrypted: string): string {
  return encrypted.slice(-32);
}
