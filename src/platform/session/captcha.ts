/** Captchas stand before first coins. One that was solved is remembered, so that nobody solves two for the same thing. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { CaptchaRequests } from "./captcha-requests";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly captcha: CaptchaService & OnDemand<CaptchaRequests>;
  }
}

type App = Pick<Application, "deviceStorage">;

const STORED = "capcha";

export class CaptchaService {
  readonly #app: App;
  /** Id of the one being solved, and of the last one that was. */
  current: string | null = null;
  done: string | null = null;

  constructor(app: App) {
    this.#app = app;
  }

  load(): void {
    this.done = this.#app.deviceStorage.getItem(STORED) || null;
  }

  save(): void {
    if (this.done) this.#app.deviceStorage.setItem(STORED, this.done);
    else this.#app.deviceStorage.removeItem(STORED);
  }

  /** A proxy has refused the one that it called solved. */
  forget(): void {
    this.done = null;
    this.current = null;
    this.save();
  }
}
