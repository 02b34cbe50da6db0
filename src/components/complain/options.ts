/**
 * What people complain about:
 *
 *     nav.api.load({ id: "complain", inWnd: true, essenseData: { item: "post", obj: post } });
 */
import type { pMiniapp } from "../../payloads/shown-app";
import type { pCollection } from "../../payloads/shown-collection";
import type { pComment } from "../../payloads/shown-comment";
import type { pShare } from "../../payloads/shown-post";
import type { pUserInfo } from "../../payloads/shown-profile";

declare module "../../frame/load-record" {
  interface ScreenData {
    complain: Complaint;
  }
}

export type Complaint =
  | { readonly item: "post"; readonly obj: pShare | pComment }
  | { readonly item: "collection"; readonly obj: pCollection }
  | { readonly item: "user"; readonly obj: pUserInfo }
  | { readonly item: "miniapp"; readonly obj: pMiniapp }
  | { readonly item: "miniapp_entity"; readonly obj: AppEntity };

/** Something inside a mini-app, as the app names it. */
export interface AppEntity {
  readonly entityLink: string;
  readonly entityTxid: string;
  readonly entityType: string;
}
