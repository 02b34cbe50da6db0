/**
 * Publishing one's own mini-app. The registration costs coins, so each app has one order, which stays beside what its
 * author has added on this device until the chain has the registration. Whatever is pressed again, in another tab or
 * after a reload, is that order.
 */
import { CodedError } from "../base/coded-error";
import { makeid } from "../base/ids";
import type { Application } from "../frame/application";
import { replaceItem } from "../page/device-storage";
import { exclusively } from "../page/taking-turns";
import type { pMiniapp } from "../payloads/shown-app";
import type { Outcome } from "../platform/money/orders.service";
import type { AppRecord, AppsHost } from "./host-contract";

export type Publication =
  /** Nothing was paid, or it was refused and may be pressed again. */
  | { readonly state: "none"; readonly refusal?: Extract<Outcome, { readonly status: "refused" }> }
  /** The coins are on their way, or may be. */
  | { readonly state: "waiting" }
  /** The chain has it. */
  | { readonly state: "done" };

type App = Pick<Application, "Actions" | "deviceStorage" | "platform" | "sdk">;
type Host = Pick<AppsHost, "get" | "install" | "removeAppFromLocalhost" | "syncInstalledAppData">;

export class Publishing {
  readonly #app: App;
  readonly #host: Host;

  constructor(app: App, host: Host) {
    this.#app = app;
    this.#host = host;
  }

  /** What has become of an app that its author has added here. Once it is done, nothing but the registration remains. */
  async look(record: AppRecord): Promise<Publication> {
    if (!this.#isDraft(record)) return { state: "done" };
    const order = this.#app.deviceStorage.getItem(keyOf(record));
    return order === null ? { state: "none" } : this.#settle(record, await this.#app.sdk.orders.find(order));
  }

  /** The same for an app that isn't on the screen. Never fails. */
  async settle(id: string): Promise<void> {
    try {
      await this.look((await this.#host.get.application(id)).application);
    } catch {
      // The next look tries again
    }
  }

  /** Fails when nothing was begun. */
  publish(record: AppRecord): Promise<Publication> {
    const { deviceStorage, platform, sdk } = this.#app;
    const key = keyOf(record);
    return exclusively(key, async () => {
      // Another tab was quicker
      if (!this.#isDraft(record)) return { state: "done" };
      const order = deviceStorage.getItem(key) ?? makeid();
      // Another device has published it, or this one long ago
      if (await this.#registration(record)) return this.#settle(record, await sdk.orders.find(order));
      // Without a note the next press would pay anew
      if (!replaceItem(deviceStorage, key, order)) throw new CodedError("actions_notsaved");
      const { id, address, name, scope, tscope, description, tags } = record;
      const registration = { id, hash: "", address, name, scope, tscope, description, tags };
      return this.#settle(record, await platform.api.actions.miniapp(registration, order));
    });
  }

  async #settle(record: AppRecord, outcome: Outcome | undefined): Promise<Publication> {
    const registration = await this.#registration(record).catch(() => undefined);
    // Nodes also tell of registrations that no block has yet. Those are done only when the act is
    const action = outcome?.actionId ? this.#app.Actions.getActionById(outcome.actionId) : undefined;
    const refusal = outcome?.status === "refused" ? outcome : undefined;
    if (!registration || (!refusal && action?.isLive))
      return outcome && !refusal ? { state: "waiting" } : { state: "none", ...(refusal && { refusal }) };
    const published = { ...record, hash: registration.hash, develop: true } as const;
    await this.#host.install(published).catch(() => this.#host.syncInstalledAppData(published));
    this.#host.removeAppFromLocalhost(record.id);
    this.#app.deviceStorage.removeItem(keyOf(record));
    return { state: "done" };
  }

  #isDraft({ id }: AppRecord): boolean {
    return this.#host.get.appStatusById(id) === "development";
  }

  async #registration({ id, address }: AppRecord): Promise<pMiniapp | undefined> {
    // Asked anew, as what was known before the press says nothing
    const found = await this.#app.sdk.miniapps.getall({ id }, { update: true });
    return found.find((app) => app.id === id && app.address === address);
  }
}

/** Keys that begin with "untold" stay when somebody clears the device: the coins may be out. */
function keyOf({ id, address }: AppRecord): string {
  return `untold miniapp ${address} ${id}`;
}
