/**
 * The collection that somebody fills while they read. Cards of posts say at once whether they are in it; everything else that concerns
 * collections comes with its first call.
 */
import type { OnDemand } from "../../base/on-demand";
import type { Collection } from "../../payloads/collection";
import type { Collections } from "./collections";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly collections: EditedCollection & OnDemand<Collections>;
  }
}

export class EditedCollection {
  current: Collection | undefined;
  /** Told when another collection is filled, or none, and of each post that comes or goes. */
  readonly changed = new Map<string, () => void>();

  checkItemId(txid: string): boolean {
    return this.current?.contentIds.have(txid) ?? false;
  }
}
