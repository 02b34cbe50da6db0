/** What the device has of films in pieces. All players of the page share it. */
import type { OnDemand } from "../base/on-demand";
import type { Application } from "../frame/application";
import type { AssetsStorage, SegmentsStorage } from "../player/segment-store";
import { IdbAssetsStorage, IdbSegmentsStorage } from "../player/segment-store-kept";
import { SavedSegments } from "./saved-segments";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly videotransport: OnDemand<VideoTransport>;
  }
}

interface FilmStores {
  /** What was watched lately, and its playlists. */
  readonly segments: SegmentsStorage;
  readonly assets: AssetsStorage;
  /** What was saved with its post. */
  readonly internal: SegmentsStorage;
}

export default class VideoTransport {
  readonly #stores: FilmStores;

  constructor({ sdk }: Pick<Application, "sdk">) {
    this.#stores = {
      segments: new IdbSegmentsStorage(),
      assets: new IdbAssetsStorage(),
      internal: new SavedSegments(sdk.localshares),
    };
  }

  async stores(): Promise<FilmStores> {
    return this.#stores;
  }
}
