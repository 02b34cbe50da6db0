/** What the small card of an account is opened with. */
import type { pUserInfo } from "../../payloads/shown-profile";

declare module "../../frame/load-record" {
  interface ScreenData {
    channel: ChannelOptions;
  }
}

export interface ChannelOptions {
  /** The account's address; without it the page's address names the account. */
  readonly id?: string;
  /** The account's name, if its address isn't known. */
  readonly name?: string;
  /** The card comes from a link that invites to a chat. */
  readonly connect?: boolean;
  /** Part of another screen or site. */
  readonly openapi?: boolean;
  /** The account is to be judged: it can't be blocked here. */
  readonly jury?: boolean;
  /** The opener recommends this account: it can't be blocked here either. */
  readonly recommended?: boolean;
  readonly openprofilebutton?: boolean;
  /** For people who aren't registered yet: those whom they choose are followed later. */
  readonly followbutton?: { readonly follows: boolean; readonly change: (follows: boolean) => void };
  /** A button of the opener's own. */
  readonly customaction?: {
    readonly label: "advertising_buychat" | "monetization_buychat";
    readonly action: (profile: pUserInfo) => void;
  };
}
