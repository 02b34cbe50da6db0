/** What signing in is opened with. It answers once somebody has signed in. */
declare module "../../frame/load-record" {
  interface ScreenData {
    authorization: SignInOptions;
  }
  interface ScreenAnswers {
    authorization: true;
  }
}

export interface SignInOptions {
  /** Where to go afterwards; "_this" stays where the person is. */
  readonly successHref?: string;
  /** Somebody has pressed what needs an account, and reads first why they are asked to sign in. */
  readonly isForAct?: boolean;
  /** People can sign up and in from one window. */
  readonly fast?: boolean;
}
