/** What the account's own pages are opened with. */
declare module "../../frame/load-record" {
  interface ScreenData {
    userpage: AccountHubOptions;
  }
}

export interface AccountHubOptions {
  /** Choosing an entry doesn't change the address. */
  readonly rmhistory?: boolean;
  /** Handed on to the accounts of this device. */
  readonly dumpkey?: boolean;
}
