/**
 * Where the secrets of signed-in accounts lie, and what each stored word means to other windows: two windows may have two accounts, and
 * none may lose what another one does. `User` uses it.
 *
 * - "mnemonic" on the device: the account of every window that has none of its own. A sign-in that wants to stay writes it, but never
 *   over another account, unless the person changes from that one and the device keeps it elsewhere; it is emptied when its account is
 *   signed out.
 * - "mnemonic" in the window's session: this window's own account, which goes before the device's. Duplicated tabs have a copy.
 * - "homeless" in the window's session: that account wanted to stay on the device, which was full. Each start tries again.
 * - "signouts" on the device: how often each account was signed out. Whoever remembers another number has to end it, so a copy that comes
 *   back with a closed tab opens nothing any more.
 * - "useraddress" on the device: who signed in last. It only helps to load things ahead.
 * - "secretowner" on the device: whose account the secret opened that was opened last, and that secret's end, by which it is known again.
 */
import { CodedError } from "../base/coded-error";
import { hexEncode } from "../base/hex-text";
import { waitPromise } from "../base/wait";
import { replaceItem, type DeviceStorage } from "../page/device-storage";
import type { InstallationKey } from "./installation-key";

export interface SecretsHost {
  /** For good, and as long as the browser's window lives. */
  readonly local: DeviceStorage;
  readonly session: DeviceStorage;
  readonly installationKey: InstallationKey;
  /** Under which older versions kept the secret. */
  readonly oldStorageKey: string;
  /** An account is signed out, but nobody can read whose secret stays on the device: it may be that one's. */
  mayRemain(): void;
}

/** The account that a secret opens, if it opens one. */
type AddressOf = (secret: string) => Promise<string | undefined>;

export interface Account {
  readonly address: string;
  /** How often it had been signed out when this window opened it. */
  readonly signouts: number;
  /** As it is stored; nothing until it is. */
  readonly encrypted: string | undefined;
}

/** A secret as it will be stored, and whose lay on the device at that moment. */
export interface SealedSecret {
  readonly encrypted: string;
  readonly owner: string | undefined;
}

const SECRET = "mnemonic";
const ADDRESS = "useraddress";
const SIGNOUTS = "signouts";
const OWNER = "secretowner";
const HOMELESS = "homeless";
/** In the session of a window that was signed out while the device has another account, or whose new account isn't stored. */
const NOBODY = "nobody";
/** Older versions kept phrases and keys here in the clear. Nothing reads them. */
const OLD_CACHES = ["mncachetest", "mncacheproduction", "seedcachetest", "seedcacheproduction"];

/** So long people wait for the key under which secrets are stored: its place may never answer. If it does later, they are still stored. */
export const PATIENCE = 4000;

/** When one of these changes, other windows have something to do. */
export const SHARED_KEYS = [SECRET, SIGNOUTS];

export class KeptSecrets {
  readonly #host: SecretsHost;

  constructor(host: SecretsHost) {
    this.#host = host;
  }

  /** The encrypted secret that this window goes by; empty for nobody. */
  find(): string {
    const { local, session } = this.#host;
    const own = session.getItem(SECRET);
    return own === NOBODY ? "" : own || local.getItem(SECRET) || "";
  }

  /** Who has the account that an encrypted secret opens, as far as that is known without opening it. Nobody for one that was signed out. */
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

  /** This window alone has a secret that wanted to stay on the device. */
  isHomeless(): boolean {
    return this.#host.session.getItem(HOMELESS) !== null;
  }

  /** Fails while the key can't be reached, and for most texts that it doesn't fit. */
  async open(encrypted: string, known?: string): Promise<string> {
    const { decrypt, isOldForm } = await import("./cryptography");
    if (isOldForm(encrypted)) return decrypt(encrypted, hexEncode(this.#host.oldStorageKey));
    const key = known ?? (await this.#host.installationKey.find());
    if (!key) throw new CodedError("keystore");
    return decrypt(encrypted, key);
  }

  /** The same for who can't wait for ever: nothing while the key can't be reached, or isn't in good time. */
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

  /** All that takes time before a secret can be stored. Nothing if it can't be encrypted. */
  async seal(secret: string, addressOf: AddressOf): Promise<SealedSecret | undefined> {
    const { canEncrypt, encrypt } = await import("./cryptography");
    if (!canEncrypt()) return undefined;
    const key = await this.#host.installationKey.make();
    const encrypted = await encrypt(secret, key);
    // With the key at hand, what doesn't open now never will
    return { encrypted, owner: await this.#owner(addressOf, key) };
  }

  /**
   * Stores what has just been sealed, for good or for this window. Answers whether it lies where it was wanted; nothing if it can't be
   * stored at all. `inPlaceOf` is the account before, whose secret isn't the only copy.
   */
  store(
    { encrypted, owner }: SealedSecret,
    { address, signouts }: Account,
    { stays, inPlaceOf }: { readonly stays: boolean; readonly inPlaceOf?: string | undefined },
  ): { readonly asWanted: boolean } | undefined {
    const { local, session } = this.#host;
    const isFree = owner === undefined || owner === address || (stays && owner === inPlaceOf);
    // For this page alone it would hide the one that stays there
    if (isFree && stays && replaceItem(local, SECRET, encrypted)) {
      this.#clearSession();
      return { asWanted: true };
    }
    if (isFree && !stays && !inPlaceOf && local.getItem(SECRET)) local.setItem(SECRET, "");
    if (isFree && stays) session.setItem(HOMELESS, "1");
    else session.removeItem(HOMELESS);
    session.setItem(SIGNOUTS, String(signouts));
    return session.setItem(SECRET, encrypted) ? { asWanted: !stays } : undefined;
  }

  /** The window has an account of its own, which may lie nowhere else. */
  hasOwn(): boolean {
    return !["", NOBODY].includes(this.#host.session.getItem(SECRET) ?? "");
  }

  /** The window goes on with another account: until that is stored, a reload finds nobody rather than somebody else. */
  leaveAccount(): void {
    this.#host.session.removeItem(HOMELESS);
    this.#host.session.setItem(SECRET, NOBODY);
  }

  /** Whether another window has signed the account out. */
  hasEnded({ address, signouts, encrypted }: Account): boolean {
    const { local, session } = this.#host;
    if (this.signouts(address) !== signouts) return true;
    if (!encrypted || !this.isOnDevice()) return false;
    const device = local.getItem(SECRET);
    if (!device) return true;
    if (device !== encrypted) {
      // Two sign-ins at the same moment: nobody has signed this account out, so the window keeps it
      session.setItem(SIGNOUTS, String(signouts));
      session.setItem(SECRET, encrypted);
    }
    return false;
  }

  /** The copy in this window was signed out while the window was closed or slept. */
  isVoid(address: string): boolean {
    return !this.isOnDevice() && Number(this.#host.session.getItem(SIGNOUTS)) !== this.signouts(address);
  }

  /** Nobody shall write under another name unawares: the device's account doesn't take the place of the window's own. */
  leaveWindow(): void {
    const { local, session } = this.#host;
    const isOwn = !this.isOnDevice();
    this.#clearSession();
    if (isOwn && local.getItem(SECRET)) session.setItem(SECRET, NOBODY);
  }

  /** What this window goes by opens no account. */
  discard(): void {
    if (this.isOnDevice()) this.#host.local.setItem(SECRET, "");
    else this.leaveWindow();
  }

  /** Ends the account in all windows and leaves those of others alone. */
  async signOut({ address, encrypted }: Account, addressOf: AddressOf): Promise<void> {
    const { local, session } = this.#host;
    const device = local.getItem(SECRET);
    let owner: string | undefined = address;
    if (device && device !== encrypted) {
      session.setItem(SECRET, NOBODY);
      owner = await this.#remaining(addressOf);
    }
    if (owner === address) {
      local.setItem(SECRET, "");
      local.removeItem(OWNER);
      this.#clearSession();
    }
    local.setItem(ADDRESS, owner === address ? "" : (owner ?? ""));
    // Comes last: whoever hears of it finds the rest done
    if (address) this.#countSignout(address);
  }

  /** Ends an account that isn't this window's wherever it is open. */
  async forget(address: string, addressOf: AddressOf): Promise<void> {
    if ((await this.#remaining(addressOf)) === address) this.#host.local.setItem(SECRET, "");
    this.#countSignout(address);
  }

  clearOldCaches(): void {
    const { local } = this.#host;
    for (const name of OLD_CACHES) if (local.getItem(name)) local.setItem(name, "");
  }

  /** The same as `#owner`, for those who have to know that theirs is gone. */
  async #remaining(addressOf: AddressOf): Promise<string | undefined> {
    const owner = await this.#owner(addressOf);
    if (!owner && this.#host.local.getItem(SECRET)) this.#host.mayRemain();
    return owner;
  }

  /** Whose secret lies on the device at the end, if it can be read. */
  async #owner(addressOf: AddressOf, key?: string): Promise<string | undefined> {
    const device = this.#host.local.getItem(SECRET);
    if (!device) return undefined;
    const owner = await (key ? this.open(device, key) : this.read(device))
      .then((secret) => (secret === undefined ? undefined : addressOf(secret)))
      .catch(() => undefined);
    // Another window may have stored its own meanwhile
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

/** No two are alike: each secret is encrypted from another beginning. */
function endOf(encrypted: string): string {
  return encrypted.slice(-32);
}
