/**
 * Locks the page behind a PIN: after a time without a sign of the person, at every start of the phone's and the
 * desktop's application, and by hand. It guards the screen only; keys are kept as without it. All tabs go by the same
 * two records, so whatever one does the others follow.
 */
import type { Application } from "../../../frame/application";
import type { Scope } from "../../../base/scope";
import { tell } from "../../../page/listeners";
import type { PlayingVideo } from "../../../page/playing-video";
import { exclusively } from "../../../page/taking-turns";
import { Gate, type Slot } from "./gate";
import { blockAfter, canHash, hashPin, isPin, keepPin, leftAfter } from "./pin";
import { PinLockRecords, TIMEOUTS, USUAL_TIMEOUT, type PinLockConfig, type PinLockState } from "./records";

declare module "../../../page/desktop-channels" {
  interface Channels {
    "pinlock-lock": { heard: undefined };
  }
}

export interface PinLockHost {
  readonly app: Pick<Application, "deviceStorage" | "meta" | "reload" | "shell" | "test" | "user">;
  readonly scope: Scope;
  readonly playing: Pick<PlayingVideo, "player">;
  /**
   * Ends the account in this tab if another one has signed it out. Settles when the page shows nothing of it any more.
   */
  followOthers(): Promise<void>;
}

/** Why a PIN was not taken: none is set, too many wrong ones, a wrong one, or the browser fails. */
export type PinRefusal = "disabled" | "blocked" | "wrong" | "crypto";
/** Why none could be set: this browser can't, the PIN isn't one, nothing can be stored, or another account is locked with the present one. */
export type PinTrouble = "unavailable" | "format" | "crypto" | "storage" | "occupied";

export interface Attempts {
  readonly fails: number;
  /** Until one blocks. */
  readonly left: number;
  readonly blockedUntil: number;
  /** Milliseconds in all. */
  readonly blockedFor: number;
}

/** Rings, is being held, or neither. */
export type CallState = "incoming" | "active" | false;

/** Milliseconds. */
const MINUTE = 60_000;
const SHORTEST = 1000;
const WRITES = 15_000;
const MOVES = 1000;
const RINGING = 90_000;
/** So far clocks are set back while nobody notices. */
const CORRECTION = MINUTE;

export class PinLock {
  readonly clbks = {
    lock: new Map<string, () => void>(),
    unlock: new Map<string, () => void>(),
    /** A PIN was set or removed, or it locks after another time. */
    change: new Map<string, () => void>(),
    /** A window for calls has come or gone. */
    call: new Map<string, (shown: boolean) => void>(),
    /** A wrong PIN was counted, here or in another tab. */
    state: new Map<string, (attempts: Attempts) => void>(),
  };
  readonly timeouts: readonly number[] = TIMEOUTS;
  readonly #host: PinLockHost;
  readonly #records: PinLockRecords;
  readonly #gate = new Gate();
  #config: PinLockConfig | undefined;
  #state: PinLockState;
  /** The cover stands in this tab; whether it should is in the records. */
  #isCovered = false;
  /** The cover stays until what is behind it has changed. */
  #isLeaving = false;
  /** Whose page this is has been found out. */
  #isKnown = false;
  #active = 0;
  #written = 0;
  #stopTimer = () => {};
  #call: CallState = false;
  #stopRinging = () => {};

  constructor(host: PinLockHost) {
    this.#host = host;
    this.#records = new PinLockRecords(host.app.deviceStorage, host.app.test);
    this.#config = this.#records.readConfig();
    this.#state = this.#records.readState();
  }

  /** Once the cover listens. */
  init(): void {
    const { app, scope } = this.#host;
    const { channels, kind } = app.shell;
    if (channels) scope.own(channels.listen("pinlock-lock", () => this.lock()));
    scope.listen(window, "storage", ({ key }) => this.#hear(key));
    scope.listen(window, "pageshow", () => this.check());
    scope.listen(document, "visibilitychange", () => {
      if (!document.hidden) this.check();
    });
    this.#watchPerson();
    if (this.enabled() && (kind !== "web" || this.#isDue())) this.#write({ locked: true });
    this.#show();
    void app.user.isState().then(() => {
      this.#isKnown = true;
      this.#show();
    });
  }

  /** Whether a PIN could be set here. One that is there holds in any case. */
  available(): boolean {
    return !this.#host.app.meta.embedded && canHash() && this.#records.canKeep();
  }

  /** Whether the person whose page this is has a PIN. */
  enabled(): boolean {
    const { user } = this.#host.app;
    const here = user.address.value;
    if (!this.#config) return false;
    // Until it is known who is signed in, and while their key can't be read, the PIN may be theirs
    return here ? here === this.#config.address : !this.#isKnown || user.trouble === "locked";
  }

  locked(): boolean {
    return this.enabled() && this.#state.locked;
  }

  /** Whose PIN it is. */
  get address(): string | undefined {
    return this.enabled() ? this.#config?.address : undefined;
  }

  /** Whether this account has a PIN, whoever is signed in now. */
  guards(address: string): boolean {
    return address !== "" && this.#config?.address === address;
  }

  /** Another account's PIN, whose place a new one takes: there is room for one. `isLocked`: that account would stand open. */
  get replaced(): { readonly address: string; readonly isLocked: boolean } | undefined {
    this.#read();
    const { address } = this.#config ?? {};
    if (!address || this.#host.app.user.isItMe(address)) return undefined;
    return { address, isLocked: this.#state.locked || this.#isDue() };
  }

  getTimeout(): number {
    const timeout = Number(this.#config?.timeout);
    return this.timeouts.includes(timeout) ? timeout : USUAL_TIMEOUT;
  }

  info(): Attempts {
    this.#shortenBlock();
    const { fails, blockedUntil } = this.#state;
    return { fails, left: leftAfter(fails), blockedUntil, blockedFor: blockAfter(fails) };
  }

  /** Notes that the person is here. `force` also says it to other tabs at once, and for somebody who only watches. */
  activity(force = false): void {
    if (!this.enabled() || this.#state.locked) return;
    // After the computer has slept, the hand on the mouse comes before the timer
    if (!force && this.#isDue()) return this.check();
    const now = Date.now();
    this.#active = now;
    if (!force && now - this.#written < WRITES) return;
    this.#written = now;
    this.#write({ lastActivity: now });
    this.#show();
  }

  /** Locks the page if it is time. The clock tells, since timers rest while the page does. */
  check(): void {
    this.#read();
    if (this.enabled() && !this.#state.locked) {
      if (this.#call === "active") return this.activity(true);
      if (this.#isDue()) return this.lock();
      this.flush();
    }
    this.#show();
  }

  /** Tells other tabs, and the next start, when the person was here last. */
  flush(): void {
    if (!this.enabled() || this.#state.locked) return;
    this.#read();
    if (this.#active > this.#state.lastActivity) this.#write({ lastActivity: this.#active });
  }

  lock(): void {
    this.#read();
    if (!this.enabled()) return;
    if (!this.#state.locked) this.#write({ locked: true });
    this.#show();
  }

  async unlock(pin: string): Promise<PinRefusal | undefined> {
    const refusal = await this.verify(pin);
    if (refusal) return refusal;
    this.#begin();
    this.#show();
    return undefined;
  }

  /**
   * Counts as an attempt, but unlocks nothing. All tabs together check one at a time, so none has attempts of its own.
   */
  verify(pin: string): Promise<PinRefusal | undefined> {
    return exclusively("pinlock", () => this.#attempt(pin));
  }

  async #attempt(pin: string): Promise<PinRefusal | undefined> {
    this.#read();
    const config = this.#config;
    if (!config || !this.enabled()) return "disabled";
    if (this.#state.blockedUntil > Date.now()) return "blocked";
    if (!isPin(pin)) return "wrong";
    let hash: string;
    try {
      hash = await hashPin(pin, config);
    } catch (error) {
      reportError(error);
      return "crypto";
    }
    this.#read();
    if (this.#config?.hash !== config.hash || !this.enabled()) return "disabled";
    if (hash === config.hash) {
      this.#write({ fails: 0, blockedUntil: 0 });
      return undefined;
    }
    const fails = this.#state.fails + 1;
    const block = blockAfter(fails);
    this.#write({ fails, blockedUntil: block && Date.now() + block });
    tell(this.clbks.state, this.info());
    return block ? "blocked" : "wrong";
  }

  /** For the person who is signed in. Whoever changes a PIN has typed the old one before. */
  async set(pin: string): Promise<PinTrouble | undefined> {
    const { user } = this.#host.app;
    const address = user.address.value;
    if (!address || !(this.enabled() || this.available())) return "unavailable";
    if (!isPin(pin)) return "format";
    const timeout = this.getTimeout();
    let kept: Awaited<ReturnType<typeof keepPin>>;
    try {
      kept = await keepPin(pin);
    } catch (error) {
      reportError(error);
      return "crypto";
    }
    if (user.address.value !== address) return "unavailable";
    if (this.replaced?.isLocked) return "occupied";
    const isStored = this.#records.reserveState() && this.#records.writeConfig({ v: 1, address, ...kept, timeout });
    this.#read();
    if (!isStored) return "storage";
    this.#begin();
    tell(this.clbks.change);
    this.#show();
    return undefined;
  }

  setTimeout(minutes: number | string): void {
    this.#read();
    if (!this.#config || !this.enabled()) return;
    const wanted = Number(minutes);
    const timeout = this.timeouts.includes(wanted) ? wanted : USUAL_TIMEOUT;
    this.#records.writeConfig({ ...this.#config, timeout });
    this.#read();
    tell(this.clbks.change);
    this.#show();
  }

  /** Removes the PIN of an account, that of the present one unless another is named. */
  clear(address = this.address): void {
    this.#read();
    if (!this.#config || this.#config.address !== address) return;
    this.#records.remove();
    this.#read();
    tell(this.clbks.change);
    this.#show();
  }

  /** This tab goes on as another account. The one before loses its PIN, unless other tabs of it are locked just now. */
  forget(address: string): void {
    this.#read();
    if (!this.#state.locked) this.clear(address);
  }

  /** The way out for who has forgotten the PIN. The cover stays until the account has left the page behind it. */
  async signOut(): Promise<void> {
    const { app } = this.#host;
    this.#isLeaving = true;
    try {
      await app.user.signout().catch(reportError);
      await app.reload({ href: "authorization" });
    } finally {
      this.#isLeaving = false;
      this.#show();
    }
  }

  /** Told by the window for calls, which can be used without the PIN. */
  call(call: CallState): void {
    this.#stopRinging();
    const before = this.callshown;
    // Whoever talks already goes on while somebody else rings
    this.#call = call === "incoming" && this.#call === "active" ? "active" : call;
    if (this.#call === "incoming") this.#stopRinging = this.#host.scope.timeout(() => this.call(false), RINGING);
    this.activity(true);
    if (this.callshown !== before) tell(this.clbks.call, this.callshown);
  }

  get callshown(): boolean {
    return this.#call !== false;
  }

  /** Whatever comes from outside asks here first. True: go on; false: nobody wants it any more. */
  async gate(slot: Slot): Promise<boolean> {
    await this.#host.app.user.isState();
    return this.locked() ? this.#gate.wait(slot, this.address ?? "") : true;
  }

  #read(): void {
    this.#config = this.#records.readConfig();
    this.#state = this.#records.readState();
    this.#shortenBlock();
  }

  /** A block that began while the clock was ahead ends sooner: nobody waits longer than a wrong PIN costs. */
  #shortenBlock(): void {
    const { fails, blockedUntil } = this.#state;
    const latest = Date.now() + blockAfter(fails);
    if (blockedUntil > latest) this.#write({ blockedUntil: latest });
  }

  #write(changes: Partial<PinLockState>): void {
    this.#state = this.#records.writeState(changes);
  }

  /** The person is here, unlocked, and has typed nothing wrong. */
  #begin(): void {
    this.#active = Date.now();
    this.#written = this.#active;
    this.#write({ locked: false, lastActivity: this.#active, fails: 0, blockedUntil: 0 });
  }

  get #dueAt(): number {
    // What lies ahead was noted by a wrong clock, and nobody knows when it was
    const latest = Date.now() + CORRECTION;
    const noted = [this.#state.lastActivity, this.#active].filter((time) => time <= latest);
    return Math.max(0, ...noted) + this.getTimeout() * MINUTE;
  }

  #isDue(): boolean {
    return Date.now() >= this.#dueAt;
  }

  /** Brings this tab to what the records say. */
  #show(): void {
    this.#stopTimer();
    const isLocked = this.locked();
    if (isLocked && !this.#isCovered) {
      this.#isCovered = true;
      tell(this.clbks.lock);
    } else if (!isLocked && this.#isCovered) {
      if (this.enabled()) this.#uncover();
      else void this.#leave();
    }
    if (!this.enabled() || isLocked) return;
    const wait = Math.max(SHORTEST, this.#dueAt - Date.now());
    this.#stopTimer = this.#host.scope.timeout(() => this.#ring(), wait);
  }

  #uncover(): void {
    this.#isCovered = false;
    this.#gate.open(this.address);
    tell(this.clbks.unlock);
  }

  /** The PIN has gone, perhaps with its account. */
  async #leave(): Promise<void> {
    if (this.#isLeaving) return;
    this.#isLeaving = true;
    await this.#host.followOthers().catch(reportError);
    this.#isLeaving = false;
    if (this.locked() || !this.#isCovered) return;
    this.#uncover();
  }

  #ring(): void {
    // Who watches or talks needs no mouse
    if (this.#call === "active" || this.#host.playing.player?.playing) this.activity(true);
    else this.check();
  }

  /** Another tab has written. */
  #hear(key: string | null): void {
    if (key !== null && key !== this.#records.config && key !== this.#records.state) return;
    const before = this.#config;
    const { locked } = this.#state;
    this.#read();
    if (this.#isCovered && before && this.#config && this.#config.address !== before.address) {
      // Whoever sets a PIN for another account must not open this one
      this.#records.writeConfig(before);
      this.#write({ locked: true });
      this.#read();
    }
    if (key !== this.#records.state) tell(this.clbks.change);
    else if (locked === this.#state.locked) tell(this.clbks.state, this.info());
    this.#show();
  }

  #watchPerson(): void {
    const { scope } = this.#host;
    let moved = 0;
    const passive = { capture: true, passive: true };
    for (const type of ["pointerdown", "keydown", "wheel", "touchstart"] as const)
      scope.listen(document, type, () => this.activity(), passive);
    scope.listen(
      document,
      "mousemove",
      ({ timeStamp }) => {
        if (timeStamp - moved < MOVES) return;
        moved = timeStamp;
        this.activity();
      },
      passive,
    );
  }
}
