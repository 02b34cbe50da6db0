/** What feeds ask of services that have rooms of their own: posts kept on the device. */
import type { RecordOf } from "../../payloads/payload";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly localshares: SavedPosts;
  }
}

export interface SavedPosts {
  getShareIds(): readonly string[];
  getShare(id: string): SavedPost | undefined;
  /** With their pictures and videos. Fails when one could not be deleted. */
  deleteAll(): Promise<void>;
}

export interface SavedPost {
  readonly share?: { readonly share?: RecordOf };
  readonly user?: { readonly adr?: string };
  /** A date, or its text once it was stored. */
  readonly timestamp?: Date | string;
}
