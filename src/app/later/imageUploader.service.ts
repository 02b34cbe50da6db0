/** Pictures can't be uploaded yet. */
import type { OnDemand } from "../../base/on-demand";
import type { Upload } from "../../payloads/payload";
import { missing } from "./answers";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly imageUploader: OnDemand<ImageUploader>;
  }
}

export default class ImageUploader {
  readonly upload: Upload = missing;
}
