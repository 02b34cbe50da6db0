/**
 * What signing up is opened with. It stands before everything that needs an account, and answers once somebody has one, be it new
 * or an old one that they signed in to:
 *
 *     if (await nav.api.ask("registration", { successHref: "_this" })) vote();
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    registration: SignUpOptions;
  }
  interface ScreenAnswers {
    registration: true;
  }
}

export interface SignUpOptions {
  /** "_this" stays where the person is; otherwise the wizard leads them on. */
  readonly successHref?: string;
  /** Somebody has pressed what needs an account, and reads first why this stands here. */
  readonly isForAct?: boolean;
  /** Part of the sign-in screen. */
  readonly inauth?: boolean;
  /** The last step has come: nothing shall stand beside it any more. */
  readonly welcomepart?: () => void;
}
