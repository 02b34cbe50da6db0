/**
 * What the PIN lock keeps on the device, the same for all tabs: the PIN of one account, and whether the page is locked.
 * Texts under these keys are as older versions wrote them.
 */
import { replaceItem, type DeviceStorage } from "../../../page/device-storage";

/** Minutes without a sign of the person, after which the page locks. */
export const TIMEOUTS = [5, 10, 15, 30, 60] as const;
export const USUAL_TIMEOUT = 15;

export interface PinLockConfig {
  readonly v: 1;
  /** Whose page it locks. */
  readonly address: string;
  /** Hexadecimal digits, like `hash`. */
  readonly salt: string;
  readonly iterations: number;
  readonly hash: string;
  readonly timeout: number;
}

export interface PinLockState {
  readonly locked: boolean;
  /** Milliseconds since 1970, of any tab. */
  readonly lastActivity: number;
  /** Wrong PINs since the last right one. */
  readonly fails: number;
  /** Milliseconds since 1970; 0 when nothing is refused. */
  readonly blockedUntil: number;
}

/** As long as it ever gets: on a full device only what doesn't grow can be written, and a wrong PIN has to be counted there, too. */
const STATE_LENGTH = 100;

const FRESH: PinLockState = { locked: false, lastActivity: 0, fails: 0, blockedUntil: 0 };

export class PinLockRecords {
  readonly #storage: DeviceStorage;
  readonly config: string;
  readonly state: string;

  constructor(storage: DeviceStorage, test: boolean) {
    const network = test ? "test" : "production";
    this.#storage = storage;
    this.config = `pinlock_${network}`;
    this.state = `pinlock_state_${network}`;
  }

  /** Whether something that is stored now will still be there tomorrow. */
  canKeep(): boolean {
    const isKept = this.#storage.setItem("pinlock_check", "1");
    this.#storage.removeItem("pinlock_check");
    return isKept;
  }

  readConfig(): PinLockConfig | undefined {
    const config = this.#read(this.config) as Partial<PinLockConfig>;
    const { v, address, salt, hash, iterations } = config;
    return v === 1 && address && salt && hash && iterations ? (config as PinLockConfig) : undefined;
  }

  /** False when it could not be stored; then what was there before still is. */
  writeConfig(config: PinLockConfig): boolean {
    const before = this.#storage.getItem(this.config);
    if (this.#storage.setItem(this.config, JSON.stringify(config))) return true;
    // Otherwise this tab alone would go by the new one
    if (before === null) this.#storage.removeItem(this.config);
    else this.#storage.setItem(this.config, before);
    return false;
  }

  readState(): PinLockState {
    return { ...FRESH, ...this.#read(this.state) };
  }

  /** Lays the changes over what other tabs have written meanwhile. */
  writeState(changes: Partial<PinLockState>): PinLockState {
    const state = { ...this.readState(), ...changes };
    this.#storage.setItem(this.state, textOf(state));
    return state;
  }

  /** Answers whether there is room for all that will be written. */
  reserveState(): boolean {
    return replaceItem(this.#storage, this.state, textOf(this.readState()));
  }

  remove(): void {
    // Other tabs hear of one after the other. The PIN goes first: without a state it would look like one that was typed
    this.#storage.removeItem(this.config);
    this.#storage.removeItem(this.state);
  }

  #read(key: string): object {
    try {
      const stored: unknown = JSON.parse(this.#storage.getItem(key) || "{}");
      return typeof stored === "object" && stored !== null ? stored : {};
    } catch {
      return {};
    }
  }
}

/** Blanks behind it mean nothing to whoever reads it. */
function textOf(state: PinLockState): string {
  return JSON.stringify(state).padEnd(STATE_LENGTH);
}
