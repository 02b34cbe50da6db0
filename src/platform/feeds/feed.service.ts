/** The newest posts of all, or of one author, as mini-apps get them. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly feed: OnDemand<FeedService>;
  }
}

export interface AppFeed {
  readonly shares: readonly pShare[];
  /** What is known of the posts' videos, by their links. */
  readonly videocache: Readonly<Record<string, unknown>>;
}

type App = Pick<Application, "localization" | "sdk">;

export default class FeedService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Never fails; without a network there are no posts. */
  async get({
    author,
    count = 30,
    depth = 10_000,
  }: { author?: string; count?: number; depth?: number } = {}): Promise<AppFeed> {
    const { localization, sdk } = this.#app;
    const { shares } = sdk.node;
    const query = { count, depth, lang: localization.key, ...(author && { author }) };
    const load = author ? shares.getprofilefeed : shares.hierarchical;
    const page = await load(query, true).catch(() => undefined);
    const posts = await shares.readable(page?.posts ?? []);
    await sdk.videos.infoshares(posts).catch(() => {});
    return { shares: posts, videocache: Object.fromEntries(sdk.videos.storage) };
  }
}
