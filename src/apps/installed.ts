/**
 * The apps of one account on this device. They are installed for as long as the device remembers them, whether their
 * servers answer or not. What other tabs install, remove, grant or forbid holds here, too.
 */
import { Shared } from "../base/async";
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import type { AppData, AppRecord, AppsHere, HostEvents, InstalledApp, Manifest } from "./host-contract";
import { LocalData, type KeptApp } from "./local-data";
import { configuredApps, isAppId } from "./records";
import type { Resources } from "./resources";
import type { Sites } from "./sites";

type App = Pick<Application, "deviceStorage" | "meta" | "sdk" | "shell" | "user">;
type Hear<Key extends keyof HostEvents> = (event: HostEvents[Key]) => void;

export class InstalledApps implements AppsHere {
  readonly #data: LocalData;
  readonly #sites: Sites;
  readonly #resources: Resources;
  readonly #address: string;
  readonly #scope = new Scope();
  readonly #configured: ReadonlyMap<string, AppRecord>;
  readonly #installing = new Shared<InstalledApp>();
  readonly #refreshing = new Shared<void>();
  readonly #listeners = new Map<keyof HostEvents, readonly Hear<never>[]>();
  /** The apps as the listeners in this tab know them. */
  #told: ReadonlyMap<string, KeptApp>;
  #shown: { readonly of: ReadonlyMap<string, KeptApp>; readonly apps: ReadonlyMap<string, InstalledApp> } | undefined;

  constructor(app: App, sites: Sites, resources: Resources) {
    this.#sites = sites;
    this.#resources = resources;
    this.#address = app.user.address.value;
    this.#data = new LocalData(this.#address, app.deviceStorage);
    this.#configured = new Map(configuredApps(app).map((record) => [record.id, record]));
    for (const record of this.#configured.values())
      this.#data.synchronize(record, undefined, record.grantedPermissions);
    this.#told = this.#data.apps;
    const { syncStorage } = app.sdk;
    for (const change of ["create", "change", "delete"] as const) {
      syncStorage.on(change, this.#data.key, () => this.#follow());
      this.#scope.own(() => syncStorage.off(change, this.#data.key));
    }
  }

  /** Asks the servers of those whose manifest is missing or old. Never fails. */
  async refresh(): Promise<void> {
    await Promise.all([...this.installed.keys()].map((id) => this.refreshOne(id)));
  }

  async refreshOne(id: string): Promise<void> {
    const app = this.installed.get(id);
    if (!app || (app.manifest && this.#resources.isFresh(id))) return;
    await this.#refreshing.run(`${id} ${this.#resources.scopeOf(app)}`, () => this.#refresh(app));
  }

  async #refresh(app: InstalledApp): Promise<void> {
    const { id } = app;
    try {
      const manifest = await this.#resources.manifest(app);
      if (!this.#isStill(app)) return;
      this.#data.setManifest(id, manifest);
      this.#resources.stamp(id);
    } catch (error) {
      // With "discrepancy:…" the site is another author's by now. If it only doesn't answer, what was known stays
      const isForeign = error instanceof CodedError && String(error.code).startsWith("discrepancy:");
      if (!isForeign || !this.#isStill(app)) return;
      this.#data.setManifest(id, undefined);
      // The app may be open already: nobody has to wait for this check
      if (app.manifest) this.tell("lost", { application: app });
    }
  }

  get installed(): ReadonlyMap<string, InstalledApp> {
    const { apps } = this.#data;
    if (this.#shown?.of !== apps)
      this.#shown = { of: apps, apps: new Map([...apps].map(([id, kept]) => [id, this.#show(kept)])) };
    return this.#shown.apps;
  }

  data(id: string): AppData | undefined {
    return this.#data.apps.get(id);
  }

  setPermissions(id: string, permissions: AppData["permissions"]): void {
    this.#change((data) => data.setPermissions(id, permissions));
  }

  /** Installs an app, or renews what its record says. Equal calls share one installation. */
  install(record: AppRecord): Promise<InstalledApp> {
    const present = this.installed.get(record.id);
    const isSameSite = present && this.#resources.scopeOf(present) === this.#resources.scopeOf(record);
    if (present?.manifest && isSameSite && present.hash === record.hash) {
      this.synchronize(record);
      return Promise.resolve(this.installed.get(record.id) ?? present);
    }
    return this.renew(record);
  }

  /** Reads its files anew, also those of an installed app: its author has changed something. */
  renew(record: AppRecord): Promise<InstalledApp> {
    return this.#installing.run(record.id, () => this.#install(record));
  }

  /** The installation that is under way, if there is one. */
  installing(id: string): Promise<InstalledApp> | undefined {
    return this.#installing.get(id);
  }

  remove(id: string): void {
    const application = this.installed.get(id);
    if (!application) return;
    if (application.cantdelete) throw new CodedError("cantdelete");
    this.#change((data) => data.remove(id));
    this.tell("removed", { application });
  }

  synchronize(record: AppRecord, manifest?: Manifest): void {
    this.#change((data) => data.synchronize(record, manifest));
    if (manifest) this.#resources.stamp(record.id);
  }

  on<Key extends keyof HostEvents>(key: Key, hear: Hear<Key>): void {
    this.#listeners.set(key, [...(this.#listeners.get(key) ?? []), hear]);
  }

  off<Key extends keyof HostEvents>(key: Key, hear: Hear<Key>): void {
    this.#listeners.set(
      key,
      (this.#listeners.get(key) ?? []).filter((one) => one !== hear),
    );
  }

  tell<Key extends keyof HostEvents>(key: Key, event: HostEvents[Key]): void {
    for (const hear of this.#listeners.get(key) ?? []) (hear as Hear<Key>)(event);
  }

  destroy(): void {
    this.#scope.close();
    this.#listeners.clear();
  }

  async #install(record: AppRecord): Promise<InstalledApp> {
    if (!isAppId(record.id)) throw new CodedError("missing:id");
    const manifest = await this.#resources.load(record);
    // Another account is signed in by now
    if (this.#scope.closed) throw new CodedError("cancel");
    this.synchronize(record, manifest);
    const app = this.installed.get(record.id);
    if (!app) throw new CodedError("missing:application");
    this.tell("installed", { application: record });
    return app;
  }

  #isStill({ id, scope, hash }: InstalledApp): boolean {
    const present = this.#data.apps.get(id)?.data;
    return !this.#scope.closed && present?.scope === scope && present.hash === hash;
  }

  #show({ data, manifest }: KeptApp): InstalledApp {
    let path = "";
    // Authors try their own apps wherever those are
    if (data.address !== "" && data.address === this.#address) this.#sites.trust(data.tscope);
    try {
      path = this.#sites.originOf(this.#resources.scopeOf(data));
    } catch {
      // No app may run at that address any more. It is still listed, so that people can remove it
    }
    return {
      ...data,
      ...this.#configured.get(data.id),
      ...(manifest && { manifest }),
      name: data.name || manifest?.name || data.id,
      installed: true,
      path,
      icon: path && `${path}/b_icon.png`,
    };
  }

  #change(change: (data: LocalData) => void): void {
    // First tells what other tabs have done. Afterwards that would count as told
    this.#follow();
    change(this.#data);
    this.#told = this.#data.apps;
  }

  /** Tells listeners what another tab has changed. */
  #follow(): void {
    const before = this.#told;
    const present = (this.#told = this.#data.apps);
    if (before === present) return;
    for (const [id, kept] of before) if (!present.has(id)) this.tell("removed", { application: this.#show(kept) });
    for (const [id, { data, permissions }] of present) {
      const old = before.get(id);
      if (!old) this.tell("installed", { application: data });
      const states = new Map(permissions.map((one) => [one.id, one.state]));
      const oldStates = new Map(old?.permissions.map((one) => [one.id, one.state]));
      for (const permission of new Set([...states.keys(), ...oldStates.keys()])) {
        const state = states.get(permission);
        if (old && state !== oldStates.get(permission))
          this.tell("permissions:changed", { application: id, permission, state: state ?? "cleared" });
      }
    }
  }
}
