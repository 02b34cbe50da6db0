/** Tags that people use: the most used ones of each language, and those that are offered to who types one. */
import { Shared } from "../../base/async";
import type { OnDemand } from "../../base/on-demand";
import { retry } from "../../base/polling";
import { clearTagString } from "../../base/tag-text";
import type { Application } from "../../frame/application";
import type { Clearing } from "../session/clearing";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly tags: OnDemand<TagsService>;
  }
}

type App = Pick<Application, "api" | "localization" | "platform" | "sdk" | "zsdk">;

export interface CloudTag {
  readonly tag: string;
  /** How often it was used lately. */
  readonly count: number;
  /** Language of a tag that no cloud has. */
  readonly loc?: string;
}
type Cloud = readonly CloudTag[];

const MOST = 100;
/** The most used tags are those of this many blocks. */
const PERIOD = 23_700;
/** The period's beginning is rounded to so many blocks: everybody who asks within them asks the same. */
const STEP = 1000;
const PAUSE = 200;
const OFFERED = 7;
/** These say nothing about what somebody likes. */
const GENERAL: ReadonlySet<string> = new Set(["news", "images", "videos", "politics", "funny", "art", "photo"]);
const COMMON = `
  love followback instagramers socialsteeze tweegram photooftheday 20likes amazing smile follow4follow like4like look instalike igers
  picoftheday food instadaily instafollow followme girl instagood bestoftheday instacool carryme follow colorful style swag fun model
  pretty nature lol dog hair sunset throwbackthursday beach friends hot funny blue life art photo cool clouds fitness all_shots textgram
  family instago igaddict awesome girls my bored baby music red green water black party white yum flower night instalove photos pic pics
  picture pictures snapshot beautiful color exposure composition focus capture moment hdr hdrspotters hdrstyles_gf hdri hdroftheday
  hdriphonegraphy hdr_lovers awesome_hdr
`
  .trim()
  .split(/\s+/);

export default class TagsService {
  readonly #app: App;
  readonly #clouds = new Map<string, Cloud>();
  readonly #loading = new Shared<Cloud>();

  constructor(app: App) {
    this.#app = app;
  }

  /** The most used tags since a block, of one person or of all. `update` asks the network in any case. */
  get(
    address: string,
    count: number | "",
    block: number | "",
    language: string = this.#app.localization.key,
    update = false,
  ): Promise<Cloud> {
    const { api, zsdk } = this.#app;
    const parameters = (since: string) => [address, String(count), since, language] as const;
    return zsdk.tag.request(() => api.rpcwt("gettags", parameters(String(block))), parameters(""), { update });
  }

  /** The most used tags of the interface's language. Waits for a connection, however long that takes. */
  async cloud(update = false): Promise<Cloud> {
    const { localization, platform, sdk } = this.#app;
    const { key } = localization;
    const known = this.#clouds.get(key);
    if (known && !update) return known;
    try {
      return await this.#loading.run(key, async () => {
        await retry(() => platform.currentBlock, PAUSE);
        const height = platform.currentBlock;
        const since = Math.max(0, height - (height % STEP) - PERIOD);
        const cloud = await this.get("", MOST, since, key, update);
        this.#clouds.set(key, cloud);
        return cloud;
      });
    } finally {
      sdk.recommendations.scheduler();
    }
  }

  /** What is known of a language without asking the network. */
  async loaded(language: string = this.#app.localization.key): Promise<Cloud | undefined> {
    return this.#clouds.get(language);
  }

  /** Some tags that contain what somebody types. */
  async search(text: string): Promise<readonly string[]> {
    const wanted = clearTagString(text);
    return COMMON.filter((tag) => tag.includes(wanted)).slice(-OFFERED);
  }

  /** The highest count of all, and that of each language. */
  async maxs(): Promise<{ readonly max: number; readonly languages: ReadonlyMap<string, number> }> {
    const languages = new Map([...this.#clouds].map(([key, cloud]) => [key, highest(cloud)]));
    return { max: Math.max(0, ...languages.values()), languages };
  }

  /** How often each is used. Those that no cloud has are taken for rarer than all others. */
  async findtags(tags: readonly string[]): Promise<readonly CloudTag[]> {
    const known = new Map<string, CloudTag>();
    for (const entry of [...this.#clouds.values()].flat()) if (!known.has(entry.tag)) known.set(entry.tag, entry);
    const count = Math.min(2, ...[...known.values()].map((entry) => entry.count)) / 2;
    const loc = this.#app.localization.key;
    return tags.map((tag) => known.get(tag) ?? { tag, count, loc });
  }

  /** Without tags of built-in topics, whatever their language. */
  async filterCats<Item extends { readonly tag: string }>(list: readonly Item[]): Promise<readonly Item[]> {
    const ofCategories = await this.#app.sdk.categories.getalltagsmap();
    return list.filter(({ tag }) => !ofCategories.has(tag));
  }

  /** Without tags that stand under everything. */
  async filterEx<Item extends { readonly tag: string }>(list: readonly Item[]): Promise<readonly Item[]> {
    return list.filter(({ tag }) => !GENERAL.has(tag));
  }

  clear(level: Clearing): void {
    if (level === "local") this.#clouds.clear();
  }
}

function highest(cloud: Cloud): number {
  return Math.max(0, ...cloud.map(({ count }) => count));
}
