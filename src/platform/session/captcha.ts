/** Captchas stand before first coins. One that was solved is remembered, so that nobody solves two for the same thing. */
import type { Application } from "../../frame/application";
import type { PathAnswer } from "../../net/proxy";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly captcha: CaptchaService;
  }
}

type App = Pick<Application, "api" | "deviceStorage" | "localization">;

type WordCaptcha = PathAnswer<"captcha">;
type HexCaptcha = PathAnswer<"captchaHex">;

export interface CaptchaOptions {
  readonly refresh?: boolean;
  /** Id of the proxy that wants it solved. */
  readonly proxy?: string | undefined;
}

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

  /** A word to read. */
  get({ refresh, proxy }: CaptchaOptions = {}): Promise<WordCaptcha> {
    if (refresh) this.current = null;
    return this.#take(this.#app.api.fetchauth("captcha", { captcha: this.#known }, at(proxy)), proxy);
  }

  /** Tiles to turn. */
  getHex({ refresh, proxy }: CaptchaOptions = {}): Promise<HexCaptcha> {
    if (refresh) this.current = null;
    const language = this.#app.localization.key;
    return this.#take(this.#app.api.fetchauth("captchaHex", { captcha: this.#known, language }, at(proxy)), proxy);
  }

  /** Answers the present one. Fails with "captchanotequal_angles" or, after too many tries, "captchashots". */
  async make(
    text: string,
    angles: readonly number[] | null,
    { proxy }: CaptchaOptions = {},
  ): Promise<PathAnswer<"makecaptcha">> {
    const answer = await this.#app.api.fetchauth("makecaptcha", { captcha: this.current, text, angles }, at(proxy));
    this.done = answer.id;
    this.save();
    return answer;
  }

  /** A proxy has refused the one that it called solved. */
  forget(): void {
    this.done = null;
    this.current = null;
    this.save();
  }

  get #known(): string | null {
    return this.done ?? this.current;
  }

  async #take<Captcha extends WordCaptcha | HexCaptcha>(
    asked: Promise<Captcha>,
    proxy: string | undefined,
  ): Promise<Captcha> {
    const captcha = await asked;
    this.current = captcha.id;
    if (captcha.id !== this.done) this.done = null;
    this.save();
    if (!captcha.result || captcha.done) return captcha;
    // Test networks answer themselves
    const angles = "angles" in captcha ? (captcha.angles ?? null) : null;
    await this.make(captcha.result, angles, { proxy });
    return { ...captcha, done: true };
  }
}

function at(proxy: string | undefined): { readonly proxy?: string } {
  return proxy === undefined ? {} : { proxy };
}
