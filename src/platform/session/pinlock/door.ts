/**
 * The PIN lock as everybody finds it, as `sdk.pinlock`. Its code comes only to people who have a PIN or set one. Until
 * it has decided whether the page is locked, the page shows nothing.
 */
import { waitPromise } from "../../../base/wait";
import type { Application } from "../../../frame/application";
import type { Slot } from "./gate";
import type { PinLock } from "./pinlock";
import "./door.css";

declare module "../../../frame/services" {
  interface PlatformSdk {
    readonly pinlock: PinLockDoor;
  }
}

type App = Pick<Application, "deviceStorage" | "meta" | "sdk">;

/** Milliseconds until the next try to get the code of a lock that is needed. */
const AGAIN = 2000;

export class PinLockDoor {
  readonly #app: App;
  readonly #make: () => Promise<PinLock>;
  #lock: Promise<PinLock> | undefined;

  constructor(app: App, make: () => Promise<PinLock>) {
    this.#app = app;
    this.#make = make;
  }

  get #key(): string {
    return `pinlock_${this.#app.meta.test ? "test" : "production"}`;
  }

  /** What other sites show in a frame is open to everybody. */
  get #isSet(): boolean {
    return !this.#app.meta.embedded && this.#app.deviceStorage.getItem(this.#key) !== null;
  }

  /** Comes before anything is drawn. */
  init(): void {
    const begin = () => void this.ifSet(() => {});
    if (this.#isSet) document.documentElement.classList.add("pinlocked");
    this.#app.sdk.syncStorage.on("create", this.#key, begin);
    begin();
  }

  /** The lock itself, for whoever shows or changes it. */
  load = (): Promise<PinLock> =>
    (this.#lock ??= this.#make().catch((error: unknown) => {
      this.#lock = undefined;
      throw error;
    }));

  /** Whatever comes from outside asks here first. True: go on; false: nobody wants it any more. */
  async gate(slot: Slot): Promise<boolean> {
    return (await this.ifSet((lock) => lock.gate(slot))) ?? true;
  }

  /** Does something with the lock where there is a PIN, whatever it takes to get its code. */
  async ifSet<Result>(action: (lock: PinLock) => Result): Promise<Result | undefined> {
    while (this.#lock || this.#isSet) {
      const lock = await this.load().catch(() => waitPromise(AGAIN));
      if (lock) return action(lock);
    }
    return undefined;
  }
}
