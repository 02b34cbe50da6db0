/**
 * The way to the host of mini-apps. Its code comes when somebody first asks for it; until then no app can be open, and nothing of what
 * happens is prepared for one.
 */
import type { CorvellaApps } from "../apps/host";
import type { AppEvents } from "../frame/app-events";
import type { MiniAppsHost, MiniAppsService } from "../frame/services";
import type { AppPreviews } from "../platform/posts/link-previews";
import type { CorvellaApplication } from "./application";

export class MiniApps implements MiniAppsService {
  readonly #app: CorvellaApplication;
  #loading: Promise<MiniAppsHost> | undefined;
  #host: CorvellaApps | undefined;
  /** Whom the host works for. */
  #address = "";
  #isFollowing = false;

  constructor(app: CorvellaApplication) {
    this.#app = app;
  }

  /** With each session: the same account keeps its host, for frames of it may be open. */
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
    const [{ CorvellaApps }] = await Promise.all([import("../apps/host"), app.user.isState()]);
    // Somebody else has come meanwhile, and has asked already
    if (this.#host) return this.#host;
    this.#address = app.user.address.value;
    this.#host = new CorvellaApps(app);
    this.#follow();
    return this.#host;
  }

  /** The queue keeps its listeners for as long as the page lives. */
  #follow(): void {
    if (this.#isFollowing) return;
    this.#isFollowing = true;
    const { Actions } = this.#app;
    Actions.on("change", () => {
      const account = this.#host?.hasFrames ? Actions.getCurrentAccount() : undefined;
      if (account?.address === this.#address) this.emit("balance", account.actualBalance([account.address]));
    });
    // The queue also sends what others on this device have left behind
    Actions.on("actionFiltered", ({ action, address }) => {
      const application = action.settings?.application;
      if (application && address === this.#address) this.emit("action", action.export(), application);
    });
  }
}

/** For links to our own site that lead into an app; no proxy could read that page. */
export function appPreviews(app: CorvellaApplication): AppPreviews {
  return {
    async find(link) {
      if (!app.ownLinks.inApp(link)?.startsWith("application?")) return undefined;
      await app.appfilled;
      return (await app.apps.host()).preview(link);
    },
  };
}
