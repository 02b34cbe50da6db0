/** The host of mini-apps, put together for the account that is signed in. Another account gets another one. */
import { hexEncodePath } from "../base/whole-hex-text";
import { Scope } from "../base/scope";
import type { AppEmitter } from "../frame/app-events";
import type { Application } from "../frame/application";
import type { Permission } from "./action";
import { Developing } from "./developing";
import type { AppRecord, AppsHost, Decision, HostEvents, InstalledApp, Manifest } from "./host-contract";
import { InstalledApps } from "./installed";
import { Messages } from "./messages";
import { permissions } from "./permissions-table";
import { Queries } from "./queries";
import { Resources } from "./resources";
import { Sites } from "./sites";

export class CorvellaApps implements AppsHost {
  readonly #app: Application;
  readonly #scope = new Scope();
  /** The account that it works for. */
  readonly address: string;
  readonly #sites: Sites;
  readonly #apps: InstalledApps;
  readonly #developing: Developing;
  readonly #messages: Messages;
  readonly ready: Promise<void>;
  readonly get: Queries;
  readonly set: AppsHost["set"];

  constructor(app: Application) {
    this.#app = app;
    this.address = app.user.address.value;
    this.#sites = new Sites(app);
    const resources = new Resources(this.#sites, app.deviceStorage, this.address);
    this.#apps = new InstalledApps(app, this.#sites, resources);
    this.#scope.own(() => this.#apps.destroy());
    this.#developing = new Developing(app, this.#apps, resources, this.#sites);
    const queries = (this.get = new Queries(app, this.#apps, resources, this.#sites, this.#developing));
    this.set = { applicationExternalLink: (scope, id) => queries.setExternalLink(scope, id) };
    this.#messages = new Messages(app, this.#apps, this.#scope);
    this.ready = this.#apps.refresh();
  }

  /** To be called when another account comes: nothing that was asked for in this one's name may run any more. */
  destroy(): void {
    this.#scope.close();
  }

  install(record: AppRecord): Promise<InstalledApp> {
    return this.#apps.install(record);
  }

  async remove(id: string): Promise<void> {
    this.#apps.remove(id);
  }

  on<Key extends keyof HostEvents>(key: Key, hear: (event: HostEvents[Key]) => void): void {
    this.#apps.on(key, hear);
  }

  off<Key extends keyof HostEvents>(key: Key, hear: (event: HostEvents[Key]) => void): void {
    this.#apps.off(key, hear);
  }

  info(): ReturnType<AppsHost["info"]> {
    return { permissions };
  }

  /** Without a frame no app is open that could be told anything. */
  get hasFrames(): boolean {
    return this.#messages.frames.all.size > 0;
  }

  /** Tells events to the apps that listen, or to one of them. */
  get telling(): AppEmitter {
    return this.#messages.telling;
  }

  attach(id: string, frame: HTMLIFrameElement, address: string): () => void {
    return this.#messages.frames.attach(id, frame, address);
  }

  addressOf(scope: string, path?: string): string {
    return this.#sites.addressOf(scope, path);
  }

  go(frame: HTMLIFrameElement, route: string): void {
    this.#messages.telling.go(frame, route);
  }

  allowOf(id: string): string {
    return this.#messages.permissions.allowOf(id);
  }

  checkPermission(id: string, permission: Permission, state?: Decision): boolean {
    return this.#messages.permissions.check(id, permission, state);
  }

  requestPermissions(
    ...[application, list, shown, settings]: Parameters<AppsHost["requestPermissions"]>
  ): Promise<void> {
    return this.#messages.permissions.request(application, list, { shown, ...settings });
  }

  givePermission(application: InstalledApp, permission: Permission): boolean {
    return this.#messages.permissions.set(application, permission, "granted");
  }

  removePermission(application: InstalledApp, permission: Permission): boolean {
    return this.#messages.permissions.set(application, permission, "forbid");
  }

  clearPermission(application: InstalledApp, permission: Permission): boolean {
    return this.#messages.permissions.set(application, permission, "cleared");
  }

  preview(link: string): ReturnType<AppsHost["preview"]> {
    return this.get.preview(link);
  }

  isApplicationLink(link: string): ReturnType<AppsHost["isApplicationLink"]> {
    return this.get.isApplicationLink(link);
  }

  async openInWndById(id: string, path = ""): Promise<void> {
    const { localization, nav, widgets } = this.#app;
    try {
      await this.get.applicationall(id);
      const essenseData = { application: id, path: hexEncodePath(path), inWnd: true };
      await nav.api.load({ id: "application", essenseData, inWnd: true, history: true });
    } catch {
      await localization.more("interface").catch(() => {});
      widgets.sitemessage(localization.e("application_notexist"));
    }
  }

  addAppToConfig(record: AppRecord): Promise<InstalledApp> {
    return this.#developing.addAppToConfig(record);
  }

  editAppInConfig(record: AppRecord): Promise<InstalledApp> {
    return this.#developing.editAppInConfig(record);
  }

  validateResources(record: AppRecord): Promise<Manifest> {
    return this.#developing.validateResources(record);
  }

  syncInstalledAppData(record: AppRecord, manifest?: Manifest): void {
    this.#apps.synchronize(record, manifest);
  }

  removeAppFromLocalhost(id: string): void {
    this.#developing.removeAppFromLocalhost(id);
  }

  deleteApp(app: { readonly id: string; readonly hash?: string }): Promise<void> {
    return this.#developing.deleteApp(app);
  }
}

/** Tells apps what the queue does for their person. `present` is the host of whoever is signed in then. */
export function followQueue(
  { Actions: queue, apps }: Pick<Application, "Actions" | "apps">,
  present: () => CorvellaApps | undefined,
): void {
  queue.on("change", () => {
    const host = present();
    const account = host?.hasFrames ? queue.getCurrentAccount() : undefined;
    if (host && account?.address === host.address) apps.emit("balance", account.actualBalance([account.address]));
  });
  // The queue also sends acts of this device's other accounts, which the app mustn't hear of
  queue.on("actionFiltered", ({ action, address }) => {
    const host = present();
    const application = action.settings?.application;
    if (host && application && address === host.address) apps.emit("action", action.export(), application);
  });
}
