/** Whose boosts are listed, and which of them. */
declare module "../../frame/load-record" {
  interface ScreenData {
    boosts: BoostsOptions;
  }
}

export type Direction = "both" | "sent" | "received";

export interface BoostsOptions {
  /** Whose boosts are listed; the account's own without it. */
  readonly address?: string;
  /** Without it the page's address names the direction, and if it doesn't, both are shown. */
  readonly direction?: Direction;
  /** How many come at a time. */
  readonly count?: number;
  /** Height of the chain at which the list is taken; without it that of the first answer. */
  readonly topHeight?: number;
}
