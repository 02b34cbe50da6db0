/**
 * Who is signed in on this device. Keeps the keys in memory and, if the person wants to stay signed in, the secret itself encrypted
 * on the device: it may be the only copy there is, so nothing here gives it up without need.
 */
import { CodedError } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import type { ECPair } from "../chain/ecpair";
import { KeptSecrets, PATIENCE, type Account, type SealedSecret, type SecretsHost } from "./kept-secrets";
import type * as keysModule from "./keys";

type Keys = typeof keysModule;

export interface UserHost extends SecretsHost {
  /** The page stands in a frame on a stranger's site: then nothing is ever changed on the device. */
  readonly embedded: boolean;
  /** The network's time: the device's own clock may be wrong, and servers refuse what seems old. */
  time(): Promise<Date>;
  /** How far the account's registration is, if it has one. */
  status(): string | undefined;
  /**
   * Somebody has signed in: everything is prepared for them. `isProven`: with the words or the key, and not by a change from another
   * account of this device.
   */
  entered(isProven: boolean): Promise<void>;
  /** The page was drawn for an account that can't be opened after all. */
  lost(): Promise<void>;
  /**
   * The key store answers late, when the page already shows a visitor. From `letIn` on the account of the stored secret
   * is found.
   */
  late(letIn: () => void): void;
  /** Called before somebody signs out, while their keys can still sign. */
  leaving(): Promise<void>;
  /** The person with this address has signed out: nothing of theirs may stay, except what waits on the device for those who come back. */
  left(address: string, comesBack: boolean): Promise<void>;
}

/** Milliseconds that the key store has for its answer. On slow devices, too, it is open by then. */
const SILENCE = 10_000;

/** What is wrong with the stored secret, for whoever tells the person: it isn't kept, or it can't be read now. */
export type SecretTrouble = "notkept" | "locked";

/** The account's own access to the last of the hosts that take pictures. Without it the application's is used. */
export interface PictureAccess {
  readonly clientId: string;
  readonly secret: string;
  readonly token?: string;
}

export interface WalletAddress {
  readonly address: string;
  readonly keyPair: ECPair;
}

interface Session extends Account {
  wallet?: readonly WalletAddress[];
  /**
   * Both are missing as long as the account is only known from an earlier visit. They are loaded when somebody needs
   * them.
   */
  readonly keys?: Keys;
  readonly pair?: ECPair;
  /** The phrase or the key itself, until it is stored, and where it can't be. */
  secret: string | undefined;
  encrypted: string | undefined;
}

const STAY = "stay";
const NO_ACCESS: PictureAccess = { clientId: "", secret: "" };

export class User {
  readonly #host: UserHost;
  readonly #secrets: KeptSecrets;
  #session: Session | undefined;
  /**
   * Counts the attempts to sign in. An older attempt ends without effect, and so does one that a sign-out has
   * overtaken.
   */
  #attempt = 0;
  /** Grows with every sign-in and sign-out: work that was begun for an older one comes too late. */
  #round = 0;
  #restoring: Promise<void> | undefined;
  #opening: Promise<void> | undefined;
  /** The stored secret didn't open the last time. So nobody counts as signed in by the noted address alone. */
  #isDoubtful = false;
  /** The key store hasn't answered in good time. Until it does, nobody waits for it again. */
  #isSilent = false;
  /** Settles when the present secret is stored, or when people needn't wait for that any longer. */
  #keeping: Promise<void> | undefined;
  /** From the press on "Sign in" until everything is prepared. */
  isEntering = false;
  /** 1: the secret of the next sign-in stays on the device. */
  stay: 0 | 1;
  /** Belongs to the account, so it is emptied when another one signs in. Nothing here sets it yet. */
  imgur = NO_ACCESS;
  /** Why nobody is signed in although a secret is stored, or why it isn't kept. */
  trouble: SecretTrouble | undefined;

  constructor(host: UserHost) {
    this.#host = host;
    this.#secrets = new KeptSecrets(host);
    const stay = host.local.getItem(STAY);
    this.stay = !stay || Number(stay) ? 1 : 0;
  }

  /**
   * 1 when somebody is signed in, as far as this page knows. `isState` also looks at what an earlier visit has left.
   */
  getstate(): 0 | 1 {
    return this.#session ? 1 : 0;
  }

  /**
   * 1 when somebody is signed in, now or since an earlier visit. Their address may be known before they can sign: see
   * `opened`. Never fails.
   */
  async isState(): Promise<0 | 1> {
    if (!this.#session && !this.#isSilent)
      await (this.#restoring ??= this.#restore().finally(() => (this.#restoring = undefined)));
    return this.getstate();
  }

  /**
   * Settles when the keys are there, if anybody is signed in. Nobody needs keys to read, so they are loaded for the
   * first who asks.
   */
  async opened(): Promise<void> {
    const session = this.#session;
    if (!session || session.pair) return;
    await (this.#opening ??= this.#openKnown(session).finally(() => (this.#opening = undefined)));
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

  /** How far the registration is, in one of the queue's words. */
  userRegistrationStatus(): string {
    return this.#host.status() ?? "not_authorizated";
  }

  keys(): ECPair | undefined {
    return this.#session?.pair;
  }

  /** Twelve keys for private messages, always in the same order. */
  cryptoKeys(): ReturnType<Keys["cryptoKeys"]> {
    const { keys, pair } = this.#session ?? {};
    return keys && pair?.privateKey ? keys.cryptoKeys(pair.privateKey) : [];
  }

  /** The account's addresses beside its own, in their order. They are forgotten when the person signs out. */
  get wallet(): readonly WalletAddress[] {
    return this.#session?.wallet ?? [];
  }

  set wallet(addresses: readonly WalletAddress[]) {
    if (this.#session) this.#session.wallet = addresses;
  }

  /** The wallet's nth address, worked out anew. */
  walletAddress(n: number): WalletAddress | undefined {
    const { keys, pair } = this.#session ?? {};
    const privateKey = pair?.privateKey;
    if (!keys || !privateKey) return undefined;
    // The key is worked out only when coins are spent from there
    return {
      address: keys.walletAddress(n, privateKey),
      get keyPair() {
        return keys.dumpKeys(n, privateKey);
      },
    };
  }

  /** Proves who asks. `validity` is in seconds. */
  async signature(context?: string, validity?: number): Promise<keysModule.AddressSignature> {
    const address = this.address.value;
    const [date] = await Promise.all([this.#host.time(), this.opened()]);
    const { keys, pair } = this.#session ?? {};
    // Another account may be signed in by now
    if (!keys || !pair || address !== this.address.value) throw new CodedError("notauthorized");
    return keys.sign(pair, context, validity, date);
  }

  /** The phrase or key that the person signed in with, to be shown or copied; nothing when it can't be read. */
  async secret(): Promise<string | undefined> {
    const session = this.#session;
    if (!session) return undefined;
    return session.secret ?? (session.encrypted && this.#secrets.read(session.encrypted));
  }

  /** Settles when the secret is on the device; false when it can't be kept there, or isn't in good time. */
  async isSecretKept(): Promise<boolean> {
    await this.#keeping;
    return this.trouble !== "notkept" && this.#session?.secret === undefined && !this.#secrets.isHomeless();
  }

  /**
   * Tries once more to store the secret if it isn't on the device: there may be room by now. Answers whether it is
   * there.
   */
  async keepSecret(): Promise<boolean> {
    await this.opened();
    if (await this.isSecretKept()) return true;
    const session = this.#session;
    const secret = await this.secret();
    if (!session || secret === undefined || session !== this.#session) return false;
    this.#keepSoon(session, secret, this.stay === 1 || this.#secrets.isHomeless());
    return this.isSecretKept();
  }

  /** Signs in with a phrase or a private key. Answers 0 when it is neither; then nothing has changed. */
  signin(secret: string): Promise<0 | 1> {
    return this.#enter(secret);
  }

  /**
   * The person goes on as another one of their accounts. The device has to keep the present one elsewhere already;
   * other tabs that show it stay with it.
   */
  changeTo(secret: string): Promise<0 | 1> {
    return this.#enter(secret, this.#session?.address);
  }

  /** Signs an account that isn't this tab's out of all others. */
  forget(address: string): Promise<void> {
    return this.#secrets.forget(address, this.#session, addressOf);
  }

  async #enter(secret: string, before?: string): Promise<0 | 1> {
    const attempt = ++this.#attempt;
    this.isEntering = true;
    try {
      const keys = await import("./keys");
      const pair = await keys.keysOf(secret);
      if (!pair || attempt !== this.#attempt) return 0;
      const sealing = this.#seal(secret);
      const patience = waitPromise(PATIENCE);
      if (before) {
        const address = keys.addressOf(pair.publicKey);
        const signouts = this.#secrets.signouts(address);
        // People may reload the page as soon as it shows the new account. So the secret has to be ready to be stored
        // before that
        const sealed = await Promise.race([sealing, patience]);
        // Another tab may have removed the account from the device meanwhile
        if (attempt !== this.#attempt || this.#secrets.signouts(address) !== signouts) return 0;
        // The new secret can't be stored, and this tab may have the only copy of the old one: both would be lost with
        // the page
        if (!sealed && this.#secrets.hasOwn()) throw new CodedError("notkept");
      }
      // If this tab has a secret that can't be read right now, it stays until the new one is stored
      if (before || !this.#secrets.hasOwn()) this.#secrets.leaveAccount();
      const session = this.#install(keys, pair, secret);
      const { local } = this.#host;
      local.setItem("waslogged", "true");
      local.setItem("popupsignup", "showed");
      this.#secrets.signedIn(session.address);
      this.#keeping = Promise.race([this.#keep(session, sealing, this.stay === 1, before), patience]);
      if (before) {
        // The secret is sealed, so this takes no time
        await this.#keeping;
        await this.#host.left(before, true);
      }
      await this.#host.entered(before === undefined);
      return 1;
    } finally {
      if (attempt === this.#attempt) this.isEntering = false;
    }
  }

  async signout(): Promise<void> {
    this.#attempt += 1;
    const session = this.#session;
    await this.#host.leaving();
    // Meanwhile the person has changed to another account, which stays signed in
    if (this.#session && this.#session !== session) return;
    const { keys, address = "", encrypted } = this.#session ?? {};
    this.#drop();
    await this.#secrets.signOut({ address, signouts: 0, encrypted }, addressOf);
    keys?.forgetKeys();
    await this.#host.left(address, false);
  }

  /** Another tab has signed this tab's account out; this tab may not have heard of it yet. */
  isSignedOutElsewhere(): boolean {
    const session = this.#session;
    return session !== undefined && this.#secrets.signouts(session.address) !== session.signouts;
  }

  /**
   * Another tab has changed what is stored. If it has signed out this tab's account, that ends here, too. Answers
   * whether it has.
   */
  endIfSignedOut(): boolean {
    const session = this.#session;
    if (!session || !this.#secrets.hasEnded(session)) return false;
    this.#secrets.leaveWindow();
    this.#drop();
    session.keys?.forgetKeys();
    return true;
  }

  /**
   * Notes whether the next sign-in stays on the device. The secret that is stored now is kept until that sign-in has
   * succeeded.
   */
  setstay(stays: boolean | 0 | 1): void {
    this.stay = stays ? 1 : 0;
    this.#host.local.setItem(STAY, String(this.stay));
  }

  /** Forgets the account in memory. */
  #drop(): void {
    this.#round += 1;
    this.#attempt += 1;
    this.#session = undefined;
    this.imgur = NO_ACCESS;
    this.#restoring = undefined;
    this.isEntering = false;
    this.trouble = undefined;
  }

  #install(keys: Keys, pair: ECPair, secret: string | undefined, encrypted?: string): Session {
    const address = keys.addressOf(pair.publicKey);
    if (address !== this.#session?.address) this.imgur = NO_ACCESS;
    this.#round += 1;
    this.#session = { keys, pair, address, signouts: this.#secrets.signouts(address), secret, encrypted };
    this.trouble = undefined;
    if (!this.#host.embedded) this.#secrets.clearOldCaches();
    return this.#session;
  }

  #seal(secret: string): Promise<SealedSecret | undefined> {
    return this.#secrets.seal(secret, addressOf).catch(() => undefined);
  }

  #keepSoon(session: Session, secret: string, stays: boolean): void {
    this.#keeping = Promise.race([this.#keep(session, this.#seal(secret), stays), waitPromise(PATIENCE)]);
  }

  /** Stores the secret of the present session as soon as it is sealed. It stays in memory until that is done. */
  async #keep(
    session: Session,
    sealing: Promise<SealedSecret | undefined>,
    stays: boolean,
    inPlaceOf?: string,
  ): Promise<void> {
    const sealed = await sealing;
    // Another tab may have signed the account out, and this tab hasn't heard of it yet
    if (session !== this.#session || this.isSignedOutElsewhere()) return;
    const kept = sealed && this.#secrets.store(sealed, session, { stays, inPlaceOf });
    this.trouble = kept?.asWanted ? undefined : "notkept";
    if (!sealed || !kept) return;
    session.encrypted = sealed.encrypted;
    session.secret = undefined;
    this.#secrets.noteOwner(sealed.encrypted, session.address);
  }

  async #restore(): Promise<void> {
    const stored = this.#secrets.find();
    const address = this.#host.embedded || this.#isDoubtful ? undefined : this.#secrets.ownerOf(stored);
    if (!address) return this.#open();
    this.#round += 1;
    this.#session = { address, signouts: this.#secrets.signouts(address), secret: undefined, encrypted: stored };
  }

  /** Loads the keys of an account that the page shows already. If it can't be opened, the host is told. */
  async #openKnown(known: Session): Promise<void> {
    // Code that doesn't come, as in a short break of the connection, says nothing of the account. Then this fails, and
    // whoever needs the keys tries again
    await Promise.all([import("./keys"), import("./cryptography"), import("./installation-key")]);
    // Somebody has signed in or out meanwhile
    if (this.#session !== known) return;
    await this.#open();
    const { trouble } = this;
    if (this.#session === known) {
      this.#isDoubtful = true;
      this.#drop();
      this.trouble = trouble;
    } else if (!this.#session || this.isEntering || this.#session.address === known.address) return;
    await this.#host.lost();
  }

  async #open(): Promise<void> {
    const { embedded } = this.#host;
    const round = this.#round;
    const stored = this.#secrets.find();
    if (!stored) {
      // This tab may have been kept out of the device's account. That one has gone, so the next one counts here, too
      if (!embedded) this.#secrets.leaveWindow();
      return;
    }
    const coming = import("./keys");
    // A failure is told below, where the code is needed
    coming.catch(() => {});
    const opening = this.#secrets.open(stored);
    const secret = await Promise.race([opening, waitPromise(SILENCE)]).catch(() => {});
    if (secret === undefined) {
      // The secret's key may be out of reach for a moment only
      if (round === this.#round) this.trouble = "locked";
      this.#isSilent = true;
      const goOn = () => void (this.#isSilent = false);
      void opening.then(() => this.#host.late(goOn), goOn);
      return;
    }
    const keys = await coming;
    const { isOldForm } = await import("./cryptography");
    const pair = await keys.keysOf(secret);
    if (round !== this.#round) return;
    // Another tab has stored another secret meanwhile
    if (stored !== this.#secrets.find()) return this.#open();
    if (!pair || this.#secrets.isVoid(keys.addressOf(pair.publicKey))) {
      if (embedded) return;
      this.#secrets.discard();
      return this.#open();
    }
    const isOld = isOldForm(stored);
    const session = this.#install(keys, pair, isOld ? secret : undefined, isOld ? undefined : stored);
    if (embedded) return;
    if (!isOld) this.#secrets.noteOwner(stored, session.address);
    // When the device has no room for it, only this tab has the secret
    const hadNoRoom = this.#secrets.hadNoRoom();
    if (isOld || hadNoRoom) this.#keepSoon(session, secret, hadNoRoom || this.#secrets.isOnDevice());
  }
}

/** The address of the account that a secret opens. */
async function addressOf(secret: string): Promise<string | undefined> {
  const keys = await import("./keys");
  const pair = await keys.keysOf(secret);
  return pair && keys.addressOf(pair.publicKey);
}
