/** Gets captchas from proxies and has their solutions judged. */
import type { Application } from "../../frame/application";
import type { PathAnswer } from "../../net/proxy";
import type { CaptchaService } from "./captcha";

type App = Pick<Application, "api" | "localization">;

type WordCaptcha = PathAnswer<"captcha">;
type HexCaptcha = PathAnswer<"captchaHex">;

export interface CaptchaOptions {
  readonly refresh?: boolean;
  /** Id of the proxy that wants it solved. */
  readonly proxy?: string | undefined;
}

export class CaptchaRequests {
  readonly #app: App;
  readonly #kept: CaptchaService;

  constructor(app: App, kept: CaptchaService) {
    this.#app = app;
    this.#kept = kept;
  }

  /** A word to read. */
  get({ refresh, proxy }: CaptchaOptions = {}): Promise<WordCaptcha> {
    if (refresh) this.#kept.current = null;
    return this.#take(this.#app.api.fetchauth("captcha", { captcha: this.#known }, at(proxy)), proxy);
  }

  /** Tiles to turn. */
  getHex({ refresh, proxy }: CaptchaOptions = {}): Promise<HexCaptcha> {
    if (refresh) this.#kept.current = null;
    const language = this.#app.localization.key;
    return this.#take(this.#app.api.fetchauth("captchaHex", { captcha: this.#known, language }, at(proxy)), proxy);
  }

  /** Answers the present one. Fails with "captchanotequal_angles" or, after too many tries, "captchashots". */
  async make(
    text: string,
    angles: readonly number[] | null,
    { proxy }: CaptchaOptions = {},
  ): Promise<PathAnswer<"makecaptcha">> {
    const answer = await this.#app.api.fetchauth(
      "makecaptcha",
      { captcha: this.#kept.current, text, angles },
      at(proxy),
    );
    this.#kept.done = answer.id;
    this.#kept.save();
    return answer;
  }

  get #known(): string | null {
    return this.#kept.done ?? this.#kept.current;
  }

  async #take<Captcha extends WordCaptcha | HexCaptcha>(
    asked: Promise<Captcha>,
    proxy: string | undefined,
  ): Promise<Captcha> {
    const captcha = await asked;
    this.#kept.current = captcha.id;
    if (captcha.id !== this.#kept.done) this.#kept.done = null;
    this.#kept.save();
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
