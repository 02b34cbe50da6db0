/** Finds apps: those that are installed here, and those that anybody has registered on the chain. */
import { CodedError } from "../base/coded-error";
import { hexDecode } from "../base/hex-text";
import { waitPromise } from "../base/wait";
import { appHref } from "../frame/app-links";
import type { Application } from "../frame/application";
import { splitHref } from "../frame/href";
import type { pMiniapp } from "../payloads/shown-app";
import type { Developing } from "./developing";
import type {
  AppEntry,
  AppRecord,
  AppSearch,
  AppsHost,
  Found,
  InstalledApp,
  KnownApp,
  ListedApp,
  RegisteredApp,
} from "./host-contract";
import type { InstalledApps } from "./installed";
import { isAppId, offeredApps, readRecord, registeredRecord } from "./records";
import type { Resources } from "./resources";
import type { Sites } from "./sites";

type AppsGet = AppsHost["get"];
type App = Pick<Application, "deviceStorage" | "meta" | "nav" | "sdk" | "shell" | "television" | "user" | "zsdk">;

/** Milliseconds that an installed app waits to hear whether its author has moved or changed it. */
const PATIENCE = 3000;
/** How many registrations are looked through while somebody types. */
const NEWEST = 1000;
const FIELDS = ["name", "description", "address", "scope", "tags"] as const;
type Field = (typeof FIELDS)[number];

export class Queries implements AppsGet {
  readonly #app: App;
  readonly #apps: InstalledApps;
  readonly #resources: Resources;
  readonly #sites: Sites;
  readonly #developing: Pick<Developing, "appStatusById">;

  constructor(
    app: App,
    apps: InstalledApps,
    resources: Resources,
    sites: Sites,
    developing: Pick<Developing, "appStatusById">,
  ) {
    this.#app = app;
    this.#apps = apps;
    this.#resources = resources;
    this.#sites = sites;
    this.#developing = developing;
    apps.on("removed", ({ application }) => this.#forgetLinks(application));
  }

  async application(id: string): Promise<Found> {
    const present = (await this.#apps.installing(id)) ?? this.#apps.installed.get(id);
    if (present) {
      const refreshed = this.#apps.refreshOne(id);
      const isKnown = present.manifest !== undefined;
      const [moved] = await Promise.all([
        this.#hasMoved(present),
        isKnown ? Promise.race([refreshed, waitPromise(PATIENCE)]) : refreshed,
      ]);
      const installed = this.#apps.installed.get(id);
      if (!moved && installed) return { application: installed, appdata: this.#apps.data(id) };
      if (moved && installed) this.#apps.remove(id);
    }
    const found = await this.#app.sdk.miniapps.getbyid(id);
    if (!found || !isAppId(id)) throw new CodedError("missing:application");
    return { application: this.#registered(registeredRecord(found)), appdata: undefined };
  }

  /** Also those that the deployment has and doesn't install. */
  async applicationall(id: string): Promise<Found> {
    try {
      return await this.application(id);
    } catch (error) {
      const record = offeredApps(this.#app)
        .map(readRecord)
        .find((one) => one.id === id);
      if (!record) throw error;
      return { application: this.#registered({ ...record, develop: true }), appdata: undefined };
    }
  }

  async applicationsSearch(query: AppSearch | string): Promise<readonly ListedApp[]> {
    const {
      search: written = "",
      tags = [],
      showAll = false,
      address,
    } = typeof query === "string" ? { search: query } : query;
    const [, named = "", rest = ""] = /^([^:]*):([^]*)$/.exec(written) ?? [];
    const field = FIELDS.find((one) => one === named.trim());
    const words = (field ? rest : written).trim();
    const fits = (app: KnownApp): boolean => {
      const isMeant = (one: Field) =>
        valuesOf(app, one).some((value) => value.toLowerCase().includes(words.toLowerCase()));
      return (
        app.name !== "" &&
        (address === undefined || app.address === address) &&
        (tags.length === 0 || tags.some((tag) => app.tags.includes(tag))) &&
        (words === "" || (field ? isMeant(field) : FIELDS.some((one) => one !== "scope" && isMeant(one))))
      );
    };
    const found = new Map<string, KnownApp>(this.#apps.installed);
    let problem: unknown;
    if (showAll || words !== "" || tags.length > 0 || address !== undefined) {
      const isForAll = address !== undefined || field === "address" || field === "scope";
      const answers = await Promise.allSettled(this.#registrations(words, tags, isForAll));
      for (const answer of answers)
        if (answer.status === "rejected") problem = answer.reason;
        else for (const app of answer.value) this.#add(found, registeredRecord(app));
    }
    const list = [...found.values()].filter(fits);
    if (problem !== undefined && list.length === 0) throw problem;
    return list.map((app) => ({
      id: app.id,
      name: app.name,
      icon: app.icon,
      description: app.description || (app.manifest?.description ?? ""),
      tags: app.tags,
      status: this.appStatusById(app.id),
      address: app.address,
      installed: this.#apps.installed.has(app.id),
    }));
  }

  /** Nodes look for words in names and descriptions and for whole tags; people type a tag letter by letter. */
  #registrations(words: string, tags: readonly string[], isForAll: boolean): readonly Promise<readonly pMiniapp[]>[] {
    const { miniapps } = this.#app.sdk;
    if (isForAll) return [miniapps.getmany()];
    if (words === "") return [miniapps.getall({ tags })];
    return [miniapps.getall({ search: words, tags }), miniapps.getall({ tags: [words] }), miniapps.getmany(NEWEST)];
  }

  /** Hosts are compared as a whole: "shop.example.net" isn't "shop.example". */
  applicationsSearchOld(address: string): readonly InstalledApp[] {
    return [...this.#apps.installed.values()].filter((app) => this.#sites.has(this.#resources.scopeOf(app), address));
  }

  /** The app that opens links of this host without a question. */
  applicationExternalLink(scope: string): string | undefined {
    return this.#app.deviceStorage.getItem(keyOf(scope)) ?? undefined;
  }

  setExternalLink(scope: string, id: string): void {
    this.#app.deviceStorage.setItem(keyOf(scope), id);
  }

  appStatusById(id: string): ListedApp["status"] {
    return this.#developing.appStatusById(id);
  }

  forsearch(): readonly AppEntry[] {
    return this.#app.television ? [] : this.#entries("includeinsearch");
  }

  forminiapps(): readonly AppEntry[] {
    return this.#entries("includeminiapps");
  }

  isApplicationLink(link: string): ReturnType<AppsHost["isApplicationLink"]> {
    const { path: screen, parameters } = splitHref(this.#app.nav.ownLinks.inApp(link) ?? "");
    const { id, p } = parameters;
    if (screen !== "application" || !id) return undefined;
    const path = p ? hexDecode(p) : "";
    return { id, path, url: appHref(id, path) };
  }

  /**
   * What cards show of an own link that leads into an app. Only for installed ones: cards name our own site beside it, and anybody can register
   * any name.
   */
  async preview(link: string): Promise<{ meta: object; application: object; url: string } | undefined> {
    const own = this.isApplicationLink(link);
    const app = this.#apps.installed.get(own?.id ?? "");
    if (!own || !app?.manifest) return undefined;
    const page = await this.#app.sdk.remote
      .getnew(this.#sites.addressOf(this.#resources.scopeOf(app), own.path))
      .catch(() => null);
    const meta = { title: app.name, description: app.description, image: app.icon, ...page, path: own.path };
    return { meta, application: app, url: own.url };
  }

  #entries(flag: "includeinsearch" | "includeminiapps"): readonly AppEntry[] {
    return [...this.#apps.installed.values()]
      .filter((app) => app[flag])
      .map((app) => ({ icon: app.icon, name: app.name, url: appHref(app.id), type: "application" }));
  }

  /** What the chain says of an installed app counts only if it speaks of the same registration; of others with one id, the first counts. */
  #add(found: Map<string, KnownApp>, record: AppRecord): void {
    const { id, hash, name, description, tags } = record;
    const known = found.get(id);
    if (known?.installed && known.hash === hash) found.set(id, { ...known, name, description, tags });
    const isOwn = record.address === this.#app.user.address.value;
    if (!known && isAppId(id) && (isOwn || this.#sites.isPlace(record.scope))) found.set(id, this.#registered(record));
  }

  /** Whether its author has moved it to another host: the one that it was installed from may be a stranger's by now. */
  async #hasMoved({ id, hash, scope }: InstalledApp): Promise<boolean> {
    const { sdk, zsdk } = this.#app;
    // The chain doesn't know yet what its author has just changed
    if (!hash || zsdk.miniapp.actions((change) => change.hash === hash).length > 0) return false;
    const answer = sdk.miniapps.getall({ id }).catch(() => []);
    const registrations = (await Promise.race([answer, waitPromise(PATIENCE)])) ?? [];
    const present = registrations.find((one) => one.hash === hash);
    return present !== undefined && present.scope !== scope;
  }

  #forgetLinks(app: AppRecord): void {
    const scope = this.#resources.scopeOf(app);
    if (!this.#sites.isPlace(scope)) return;
    const key = keyOf(new URL(this.#sites.originOf(scope)).host);
    if (this.#app.deviceStorage.getItem(key) === app.id) this.#app.deviceStorage.removeItem(key);
  }

  #registered(record: AppRecord): RegisteredApp {
    // Authors try their own apps wherever those are
    if (record.address !== "" && record.address === this.#app.user.address.value) this.#sites.trust(record.tscope);
    return { ...record, installed: false, icon: this.#resources.iconOf(record) };
  }
}

function keyOf(scope: string): string {
  return `externalLinksStorageKey_${scope}`;
}

function valuesOf(app: KnownApp, field: Field): readonly string[] {
  if (field === "tags") return app.tags;
  return [app[field]];
}
