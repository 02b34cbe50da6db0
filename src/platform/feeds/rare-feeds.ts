/** Posts that few screens show, or only after the first ones: boosted, recommended and saved posts, the best of a day, the jury's. */
import { CodedError } from "../../base/coded-error";
import { randomizerarray } from "../../base/weighted-choice";
import type { Application } from "../../frame/application";
import type { Flags } from "../../net/wire/records";
import type { pRemove } from "../../payloads/shown-removal";
import type { pShare } from "../../payloads/shown-post";
import type { JuryItem } from "../../records/requests";
import { boostParameters, type FeedPageQuery } from "./query";
import { PLAYABLE, type FeedPage, type Shares } from "./shares";

type App = Pick<Application, "Actions" | "api" | "localization" | "platform" | "sdk" | "user" | "widgets" | "zsdk">;

interface Boost {
  readonly txid: string;
  readonly boost: number;
  readonly flags?: Flags;
}

const MOST = "20";
const HOUR = "60";
const WINDOW = 10;
const FLAGGED = 10;

export class RareFeeds {
  readonly #app: App;
  readonly #shares: Shares;
  /** The last list of boosts by what was asked; pages draw from it anew. */
  readonly #boosts = new Map<string, readonly Boost[]>();

  constructor(app: App, shares: Shares) {
    this.#app = app;
    this.#shares = shares;
  }

  /** Posts about the subjects of an author. */
  async getrecomendedcontents({ contentAddress = "", type, lang, count = WINDOW }: FeedPageQuery): Promise<FeedPage> {
    const parameters = [contentAddress, "", type ? [type] : [], lang ?? "", count];
    const page = await this.#shares.getex("getrecommendedcontentbyaddress", parameters, {
      rpc: { cache: true, fastvideo: true },
    });
    return { ...page, count };
  }

  /** The most commented posts of a period. */
  async recommended({ count, type, period = 0, offset }: FeedPageQuery = {}): Promise<FeedPage> {
    const { platform, localization, sdk } = this.#app;
    if (offset && !platform.currentBlock) await sdk.node.get.time();
    const height = offset ? platform.currentBlock - offset : 0;
    const length = String(count || MOST);
    const types = type ? [type] : [];
    const parameters = [height, "", length, localization.key, [], types, [], [], [], "", period || HOUR];
    const page = await this.#shares.getex("getmostcommentedfeed", parameters);
    const playable = PLAYABLE.filter((service) => service !== "brighteon");
    return {
      ...page,
      count: Number(length),
      posts: await this.#shares.playable(page.posts, type === "video", playable),
    };
  }

  /** Those with the most stars of a period. */
  async best({ count, type, period = 0, offset }: FeedPageQuery = {}): Promise<FeedPage> {
    const length = String(count || MOST);
    const parameters = [length, period || HOUR, offset || "0", this.#app.localization.key, ...(type ? [type] : [])];
    const page = await this.#shares.getex("gethotposts", parameters);
    return { ...page, count: Number(length), posts: await this.#shares.playable(page.posts, type === "video") };
  }

  /** What the person has to judge. */
  async jury({ page = 0, count = 20 }: FeedPageQuery = {}): Promise<FeedPage<JuryItem>> {
    const { user, zsdk } = this.#app;
    if (!(await user.isState())) return { posts: [], count };
    // Not `sdk.jury.getjuryassigned`: without a network that answers an empty list, as if there were nothing to judge
    const all = await zsdk.jury.getjuryassigned(user.address.value);
    const items = all.slice(page * count, (page + 1) * count);
    return { posts: zsdk.jury.tempRemove(items, ({ s2 }, { id }) => s2.v === id), count };
  }

  /**
   * All posts that are boosted now, with what was paid for each in base units. Fails while nobody can say. `again`
   * answers the last list.
   */
  async getboost(query: FeedPageQuery, again = false): Promise<readonly Boost[]> {
    const { api, localization } = this.#app;
    const parameters = boostParameters(query, localization.key);
    const key = JSON.stringify(parameters.slice(3));
    const known = again ? this.#boosts.get(key) : undefined;
    if (known) return known;
    const { boosts } = await api.rpc("getboostfeed", parameters, { rpc: { ex: true } });
    if (!Array.isArray(boosts)) throw new CodedError("network");
    this.#boosts.set(key, boosts);
    return boosts;
  }

  /** Some of the posts that somebody pays for, the higher the payment the likelier. `again` draws from the last list. */
  async getboostfeed(query: FeedPageQuery, count = 3, again = false): Promise<readonly pShare[]> {
    const { sdk } = this.#app;
    const boosts = await this.getboost(query, again).catch(() => []);
    const decent = boosts.filter(({ flags }) => sumOf(Object.values(flags ?? {})) < FLAGGED);
    const drawn = new Set(randomizerarray(decent, count, "boost").map(({ txid }) => txid));
    const posts = await this.#shares.getbyid([...drawn]).catch(() => []);
    await this.#shares.users(posts, true).catch(() => {});
    return posts.filter(({ address }) => !sdk.user.reputationBlocked(address));
  }

  /** Posts kept on this device, the latest download first. */
  async getsavedbyids({ txids = [] }: FeedPageQuery): Promise<FeedPage> {
    const { zsdk, sdk } = this.#app;
    const { share } = zsdk;
    const kept = await Promise.all(txids.map((id) => sdk.localshares.getShare(id)));
    const posts = kept.flatMap((saved) => {
      if (!saved?.user["adr"]) return [];
      share.insertFromResponseSmall([saved.share], true);
      const post = share.get(saved.id);
      if (!post) return [];
      if (saved.timestamp) post.downloadedDate = new Date(saved.timestamp);
      return post;
    });
    return {
      posts: posts.toSorted((one, other) => Number(other.downloadedDate ?? 0) - Number(one.downloadedDate ?? 0)),
      count: txids.length,
    };
  }

  async delete(txid: string): Promise<pRemove> {
    const { Actions, widgets } = this.#app;
    const { Remove } = await import("../../payloads/account");
    const removal = new Remove();
    removal.txidEdit.set(txid);
    const action = await Actions.addActionAndSendIfCan(removal);
    widgets.successCheck();
    return action.get();
  }
}

function sumOf(numbers: readonly number[]): number {
  return numbers.reduce((sum, number) => sum + number, 0);
}
