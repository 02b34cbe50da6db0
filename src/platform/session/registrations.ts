/** How far each account on this device has come with signing up, and whether its secret phrase still has to be shown. */
import type { Application } from "../../frame/application";
import { tell } from "../../page/listeners";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly registrations: Registrations;
  }
}

type App = Pick<Application, "Logger" | "deviceStorage" | "nav" | "user">;

const STORED = "registrations";
/** What usage reports call each step. */
const loggingMapping: Readonly<Record<number, string>> = {
  1: "USER_ADDRESS_GENERATED",
  2: "USER_FILLED_ACCOUNT_INFO",
  3: "COINS_REQUEST_SENT",
  4: "COINS_REQUEST_COMPLETED",
  5: "ACCOUNT_CREATING_TRANSACTION_SUCCESS",
  6: "ACCOUNT_SUCCESSFULLY_CREATED",
};
const reminderOf = (address: string) => `needshowkey_${address}`;
/** The person doesn't want to be reminded any more. */
const dismissedOf = (address: string) => `${address}rm`;

export class Registrations {
  readonly #app: App;
  storage: Record<string, number | true> = {};
  /** Told the address whose step has changed. */
  readonly clbks = new Map<string, (address: string) => void>();
  readonly mappings = { loggingMapping };
  /** The wizard is open. It shows the words by itself. */
  isSigningUp = false;
  /** Where the person was when they decided to sign up or in. */
  redirect: string | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  load(): void {
    try {
      const stored: unknown = JSON.parse(this.#app.deviceStorage.getItem(STORED) ?? "{}");
      this.storage = typeof stored === "object" && stored !== null ? (stored as typeof this.storage) : {};
    } catch {
      this.storage = {};
    }
  }

  save(): void {
    this.#app.deviceStorage.setItem(STORED, JSON.stringify(this.storage));
  }

  add(address: string, step?: number): void {
    void this.#log(address, step);
    this.#change(address, () => (this.storage[address] = step || true));
  }

  remove(address = this.#app.user.address.value): void {
    if (address in this.storage) this.#change(address, () => delete this.storage[address]);
  }

  /** 0 once the reminder was dismissed, nothing for unknown addresses. */
  value(address: string): number | true | undefined {
    return this.storage[dismissedOf(address)] ? 0 : this.storage[address];
  }

  /** The secret phrase still has to be offered: without it the account is lost with the device. */
  showprivate(address = this.#app.user.address.value): boolean {
    const step = this.value(address);
    if (step === 0) return false;
    const isDue = this.#app.deviceStorage.getItem(reminderOf(address)) === "true";
    return isDue || (typeof step === "number" && step > 2);
  }

  /** Reminds the person of their words from now on, until they say that they have them. */
  remindOfWords(address: string): void {
    this.#app.deviceStorage.setItem(reminderOf(address), "true");
  }

  donotshowprivate(address = this.#app.user.address.value): void {
    this.#change(address, () => (this.storage[dismissedOf(address)] = true));
    this.#app.deviceStorage.setItem(reminderOf(address), "false");
  }

  getredirectFromCurrentPage(): void {
    this.redirect = this.#app.nav.get.href();
  }

  async #log(address: string, step: number | undefined): Promise<void> {
    const { fingerprint } = await import("../../payloads/digest");
    this.#app.Logger.info({
      actionId: "USER_REGISTRATION_PROCESS",
      actionSubType: loggingMapping[step ?? 0] ?? String(step),
      // Nobody learns the address from it
      actionValue: fingerprint(address),
    });
  }

  #change(address: string, change: () => void): void {
    // Other tabs write here, too
    this.load();
    change();
    this.save();
    tell(this.clbks, address);
  }
}
