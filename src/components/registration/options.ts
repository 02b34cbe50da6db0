/**
 * What signing up is opened with. It stands before everything that needs an account, and answers once somebody has one,
 * be it new or an old one that they signed in to:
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
  /** Somebody has pressed what needs an account, and reads first why they are asked to sign up. */
  readonly isForAct?: boolean;
  /** Part of the sign-in screen. */
  readonly inauth?: boolean;
  /** Called when the form for the name is done: nothing may stand beside the steps any more. */
  readonly welcomepart?: () => void;
}
