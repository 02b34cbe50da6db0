/**
 * Shows a captcha that a proxy wants solved before it gives first coins. The answer's `id` is what the proxy asks for.
 */
import type { PathAnswer } from "../../net/proxy";
import type { Reason } from "../../queue/host";

declare module "../../frame/load-record" {
  interface ScreenData {
    captcha: CaptchaQuestion;
  }
  interface ScreenAnswers {
    /** The solved captcha. Without an answer the page has closed the window, and nobody has declined. */
    captcha: PathAnswer<"makecaptcha"> | "declined";
  }
}

/** Words to read, or tiles to turn first. */
export type Captcha = PathAnswer<"captcha"> | PathAnswer<"captchaHex">;

export interface CaptchaQuestion {
  readonly captcha: Captcha;
  /** The proxy that gave the captcha; answers go there. */
  readonly proxyOptions: { readonly proxy: string };
  /** What the coins are for. */
  readonly reason?: Reason;
  /** Asks the same proxy for another captcha. */
  readonly getcapcha: () => Promise<Captcha>;
}
