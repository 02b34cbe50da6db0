/** The store of mini-apps: people find one by words, tags or topic, and authors find their own. */
import type { AppSearch, AppsHost, ListedApp } from "../../apps/host-contract";
import { Publishing } from "../../apps/publishing";
import { latestOnly, type LatestOnly } from "../../base/latest";
import { waitPromise } from "../../base/wait";
import { joinHref, type Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { decoded } from "../../payloads/article-text";
import type { BuiltInCategory } from "../../platform/feeds/built-in-categories";
import { SearchBox } from "../../ui/search-box";
import { offers } from "./offers";
import { index, INSTALLED, ownApps, type Data } from "./templates";

export default nModule("home", { create: (screen) => new Store(screen), index });

/** Milliseconds that the servers of installed apps have. What they say later is shown then. */
const PATIENCE = 3000;
/** Shorter words would find nearly everything. */
const SHORTEST = 2;

class Store {
  readonly #screen: Screen<"home">;
  #topics: readonly BuiltInCategory[] = [];
  #chosen: ReadonlySet<string> = new Set();
  #isWhole = false;
  /** The search whose results the list shows. */
  #words = "";
  #apps: readonly ListedApp[] | undefined;
  #isBusy = true;
  #box: SearchBox | undefined;
  #asking: LatestOnly<readonly ListedApp[]> | undefined;
  #show = () => {};

  constructor(screen: Screen<"home">) {
    this.#screen = screen;
  }

  async getdata({ parameters, scope }: OpeningOf<"home">): Promise<Data> {
    const { e, sdk } = this.#screen;
    this.#isWhole = false;
    this.#apps = undefined;
    this.#isBusy = true;
    this.#show = () => {};
    this.#asking = latestOnly(scope);
    this.#box = new SearchBox(
      e,
      {
        label: e("searchbyapplications"),
        find: async (words, search) => {
          if (words.length < SHORTEST) return undefined;
          const found = await (await this.#host()).get.applicationsSearch(words);
          return offers(e, words, found, search);
        },
        search: (words) => this.#open(words),
        cleared: () => {
          if (this.#words) this.#open("");
        },
      },
      scope,
    );
    // Without topics people can still search
    this.#topics = await sdk.categories.getbuiltin().catch(() => []);
    this.#take(parameters);
    return this.#data;
  }

  init({ draw, scope }: Started<"home", Data>): void {
    this.#show = () => draw(this.#data);
    if (this.#box) this.#box.words = this.#typed;
    void this.#load();
    void this.#follow(scope).catch(() => {});
    scope.listen(window, "online", () => !this.#apps && this.#again());
    scope.hear(this.#screen.sdk.newmaterials.clbks.update, () => this.#show());
  }

  /** Called when a link or the browser's history leads to another search of the store. */
  parametersHandler(parameters: Parameters): void {
    this.#take(parameters);
    if (this.#box) {
      this.#box.words = this.#typed;
      this.#box.close();
    }
    this.#again();
  }

  #take({ search = "", topics = "" }: Parameters): void {
    const known = [INSTALLED, ...this.#topics.map(({ id }) => id)];
    // Links from elsewhere may have escaped what ours leave as it is
    this.#words = decoded(search);
    this.#chosen = new Set(topics.split(".").filter((id) => known.includes(id)));
  }

  get #isOwn(): boolean {
    const { value: me } = this.#screen.user.address;
    return me !== "" && this.#words === ownApps(me);
  }

  /**
   * The words in the search box. The search for one's own apps isn't shown there: people press for it, and never write
   * it.
   */
  get #typed(): string {
    return this.#isOwn ? "" : this.#words;
  }

  #open(search: string): void {
    void this.#screen.nav.api
      .load({ href: joinHref("home", { search }), history: true, handler: true })
      .catch(() => {});
  }

  #host(): Promise<AppsHost> {
    return this.#screen.app.apps.host();
  }

  async #follow(scope: Started["scope"]): Promise<void> {
    const host = await this.#host();
    if (scope.closed) return;
    const look = () => void this.#load();
    for (const key of ["installed", "removed"] as const) {
      host.on(key, look);
      scope.own(() => host.off(key, look));
    }
    await host.ready;
    if (scope.closed) return;
    look();
    const drafts = (await host.get.applicationsSearch("")).filter(({ status }) => status !== "");
    // The author of a draft may have published it, and not opened the console since: this notes what has become of it
    const publishing = new Publishing(this.#screen.app, host);
    for (const { id } of drafts) await publishing.settle(id);
  }

  #again(): void {
    this.#isBusy = true;
    this.#show();
    void this.#load();
  }

  async #load(): Promise<void> {
    const isInstalled = this.#chosen.has(INSTALLED);
    const tags = isInstalled ? [] : this.#topics.flatMap((topic) => (this.#chosen.has(topic.id) ? topic.tags : []));
    const query: AppSearch = { search: this.#words, tags, showAll: this.#chosen.size === 0 };
    const find = async () => {
      const host = await this.#host();
      await Promise.race([host.ready, waitPromise(PATIENCE)]);
      const found = await host.get.applicationsSearch(query);
      return isInstalled ? found.filter(({ installed }) => installed) : found;
    };
    try {
      await this.#asking?.(find, (found) => {
        this.#apps = found;
        this.#isBusy = false;
        this.#box?.say(this.#screen.e("appsFound", found.length));
      });
    } catch {
      this.#apps = undefined;
      this.#isBusy = false;
    }
    this.#show();
  }

  get #data(): Data {
    const { user } = this.#screen;
    return {
      box: this.#box?.el,
      topics: this.#topics,
      chosen: this.#chosen,
      isWhole: this.#isWhole,
      words: this.#typed,
      isOwn: this.#isOwn,
      apps: this.#apps,
      isBusy: this.#isBusy,
      me: user.address.value,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    toggle: (id) => {
      const rest = new Set(this.#chosen);
      const isOn = rest.delete(id);
      this.#choose(isOn ? rest : id === INSTALLED ? new Set([id]) : rest.add(id));
    },
    clear: () => this.#choose(new Set()),
    fold: () => {
      this.#isWhole = !this.#isWhole;
      this.#show();
    },
    again: () => this.#again(),
  };

  #choose(chosen: ReadonlySet<string>): void {
    this.#chosen = chosen;
    this.#words = this.#box?.words.trim() || (this.#isOwn ? this.#words : "");
    // The address keeps the search, so that whoever comes back from an app finds the same list
    const parameters = { search: this.#words, topics: [...chosen].join(".") };
    this.#screen.nav.api.history.addParameters(parameters, { replaceState: true, removefromback: false });
    this.#again();
  }
}
