/** Apps that their author has added on this device: each has a copy of its record, for as long as it isn't published. */
import { CodedError } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { Application } from "../frame/application";
import { Remove } from "../payloads/account";
import { parsed, record as fieldsOf } from "../payloads/reading";
import type { AppRecord, InstalledApp, ListedApp, Manifest } from "./host-contract";
import type { InstalledApps } from "./installed";
import { readRecord } from "./records";
import type { Resources } from "./resources";
import { settled } from "./settled";
import type { Sites } from "./sites";

type App = Pick<Application, "deviceStorage" | "sdk" | "user" | "zsdk">;

export class Developing {
  readonly #app: App;
  readonly #apps: InstalledApps;
  readonly #resources: Resources;
  readonly #sites: Sites;

  constructor(app: App, apps: InstalledApps, resources: Resources, sites: Sites) {
    this.#app = app;
    this.#apps = apps;
    this.#resources = resources;
    this.#sites = sites;
    for (const id of apps.installed.keys()) {
      const copy = this.#copy(id);
      if (copy) this.#trust(copy);
    }
  }

  async addAppToConfig(record: AppRecord): Promise<InstalledApp> {
    if (this.#copy(record.id)) throw new CodedError("conflict:id_already_exists");
    const app = await this.#apps.install(this.#trust({ ...record, develop: true }));
    this.#keep(app);
    return app;
  }

  async editAppInConfig(record: AppRecord): Promise<InstalledApp> {
    const copy = this.#copy(record.id);
    if (!copy) throw new CodedError("not_found:app_id");
    const app = await this.#apps.renew(this.#trust({ ...copy, ...record, develop: true }));
    this.#keep(app);
    return app;
  }

  /** Looks at its files afresh each time. */
  validateResources(record: AppRecord): Promise<Manifest> {
    // An app of the person's own without a registration is one that they are working on
    const isDraft = !record.hash && record.address === this.#app.user.address.value;
    return this.#resources.load({ ...(isDraft ? this.#trust(record) : record), develop: true });
  }

  removeAppFromLocalhost(id: string): void {
    this.#app.deviceStorage.removeItem(keyOf(id));
  }

  /** With a registration, that is taken back first: as long as it stands, the app does. */
  async deleteApp({ id, hash }: { readonly id: string; readonly hash?: string }): Promise<void> {
    if (hash) {
      const removal = new Remove();
      removal.txidEdit.set(hash);
      const { sdk, user, zsdk } = this.#app;
      const order = { id: makeid(), payload: removal, author: user.address.value, application: id };
      const outcome = await settled(sdk, order.id, await sdk.orders.pay({ ...order, ifNotNow: "refuse" }));
      if (outcome.status === "refused") throw new CodedError(outcome.code);
      zsdk.miniapp.outdate();
    } else if (!this.#copy(id)) throw new CodedError("not_found:app_id");
    this.removeAppFromLocalhost(id);
    this.#apps.remove(id);
  }

  appStatusById(id: string): ListedApp["status"] {
    return this.#copy(id) ? "development" : "";
  }

  #copy(id: string): AppRecord | undefined {
    const fields = fieldsOf(parsed(this.#app.deviceStorage.getItem(keyOf(id))));
    return fields["id"] === id ? readRecord(fields) : undefined;
  }

  #keep(app: AppRecord): void {
    this.#app.deviceStorage.setItem(keyOf(app.id), JSON.stringify({ ...readRecord(app), install: true }));
  }

  /** Lets an app run wherever its author works on it, also on this computer. */
  #trust<Record extends AppRecord>(record: Record): Record {
    this.#sites.trust(record.scope);
    this.#sites.trust(record.tscope);
    return record;
  }
}

function keyOf(id: string): string {
  return `app_${id}`;
}
