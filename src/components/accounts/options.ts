/** What the list of this device's accounts is opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    accounts: AccountsOptions;
  }
}

export interface AccountsOptions {
  /** Where to go on with another account; without it the list of accounts stands there again. */
  readonly href?: string;
  /** Goes on at the other account's own page. */
  readonly toaccpage?: boolean;
  /** Shows the present account's key at once: the opener has asked whether the person wants that. */
  readonly dumpkey?: boolean;
}
