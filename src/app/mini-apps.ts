/**
 * Stands in for the host of mini-apps, whose code is loaded when somebody first asks for it. Until then no app can be
 * open, so events go nowhere.
 */
import type { CorvellaApps } from "../apps/host";
import type { AppEvents } from "../frame/app-events";
import type { MiniAppsHost, MiniAppsService } from "../frame/services";
import type { CorvellaApplication } from "./application";

export class MiniApps implements MiniAppsService {
  readonly #app: CorvellaApplication;
  #loading: Promise<MiniAppsHost> | undefined;
  #host: CorvellaApps | undefined;
  /** The account that the host works for. */
  #address = "";
  #isFollowing = false;

  constructor(app: CorvellaApplication) {
    this.#app = app;
  }

  /** Called when a session begins. The same account keeps its host, as frames of its apps may be open. */
  init(): void {
    if (this.#address !== this.#app.user.address.value) this.destroy();
  }

  destroy(): void {
    this.#host?.destroy();
    this.#host = undefined;
    this.#loading = undefined;
  }

  emit<Key extends keyof AppEvents>(key: Key, data: AppEvents[Key], application?: string): void {
    this.#host?.telling.emit(key, data, application);
  }

  host(): Promise<MiniAppsHost> {
    const loading = (this.#loading ??= this.#load().catch((error: unknown) => {
      if (this.#loading === loading) this.#loading = undefined;
      throw error;
    }));
    return loading;
  }

  async #load(): Promise<MiniAppsHost> {
    const app = this.#app;
    const [{ CorvellaApps, followQueue }] = await Promise.all([import("../apps/host"), app.user.isState()]);
    // Another account has come meanwhile, and its own call was faster
    if (this.#host) return this.#host;
    this.#address = app.user.address.value;
    this.#host = new CorvellaApps(app);
    // The queue keeps its listeners for as long as the page lives
    if (!this.#isFollowing) followQueue(app, () => this.#host);
    this.#isFollowing = true;
    return this.#host;
  }
}
