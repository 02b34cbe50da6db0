/** Forgets what belongs to an account or a connection, starts anew, and refreshes the person's own figures now and then. */
import type { Application } from "../../frame/application";
import type { StartUp } from "./start-up";

type App = Pick<Application, "errors" | "nav" | "reload" | "sdk" | "shell" | "user">;

/**
 * How much is forgotten: "fast" when somebody signs in, "full" when they sign out, "light" after a long absence, "local" with another
 * language. What lies on the device stays; services read it again.
 */
export type Clearing = "fast" | "full" | "light" | "local";

const PERIOD = 600_000;
const SETTLED = 200;

export class Clearings {
  readonly #app: App;
  readonly #startUp: StartUp;
  readonly #closeNotifications: () => void;
  #updated = Date.now();
  #reloading: Promise<void> | undefined;

  constructor(app: App, startUp: StartUp, closeNotifications: () => void) {
    this.#app = app;
    this.#startUp = startUp;
    this.#closeNotifications = closeNotifications;
  }

  clearStorageLight = (): void => this.#forget("light");
  clearlocal = (): void => this.#forget("local");

  clear(fast = false): void {
    const { nav, sdk, shell } = this.#app;
    nav.addParameters = undefined;
    this.#startUp.preparedFor = "";
    sdk.ustate.clbks.clear();
    sdk.registrations.clbks.clear();
    this.#forget(fast ? "fast" : "full");
    for (const channel of ["update-badge", "update-badge-tray"] as const) shell.channels?.send(channel, null);
    this.#closeNotifications();
  }

  async restart(): Promise<void> {
    this.#app.errors.clear();
    this.clear();
    await this.#startUp.prepare();
  }

  /** Starts again and opens the screens anew. Who asks while that is under way waits for it. */
  appstate = (): Promise<void> => {
    this.#reloading ??= this.restart()
      .then(() => this.#app.reload({ current: true }))
      .finally(() => {
        this.#startUp.loadingWithErrors = this.#app.errors.connection();
        this.#reloading = undefined;
      });
    return this.#reloading;
  };

  /**
   * The network is back after a start without it. If no node could say then that the person is a member, the page takes
   * them for a newcomer, and starts again. Others go on with what they read or write. Answers whether they can.
   */
  recover = async (): Promise<boolean> => {
    const { sdk, user } = this.#app;
    await this.#reloading?.catch(() => {});
    const isStranger = user.userRegistrationStatus() === "not_in_progress_no_processing";
    if (!isStranger || !(await sdk.ustate.me(true))) return true;
    await this.appstate();
    return false;
  };

  /** Runs something, after another try if the last start went wrong. */
  async appstateclbk(action: () => void): Promise<void> {
    if (this.#startUp.loadingWithErrors) {
      await this.appstate();
      await new Promise((resolve) => setTimeout(resolve, SETTLED));
    }
    action();
  }

  /** The person's own limits, profile and the node's time, at most every ten minutes. */
  update = async (): Promise<void> => {
    const { preparing, preparingUser } = this.#startUp;
    if (preparing || preparingUser || this.#updated + PERIOD > Date.now()) return;
    this.#updated = Date.now();
    const { sdk } = this.#app;
    await Promise.allSettled([sdk.ustate.meUpdate(), sdk.user.meUpdate(), sdk.node.get.time()]);
  };

  #forget(level: Clearing): void {
    for (const service of Object.values(this.#app.sdk) as { readonly clear?: (level: Clearing) => void }[])
      service.clear?.(level);
  }
}
