/** How the main feed is ordered: by what the network finds worth reading, or simply by time. */
import type { Application } from "../../frame/application";
import { tell } from "../../page/listeners";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly lentaMethod: LentaMethod;
  }
}

type App = Pick<Application, "deviceStorage" | "sdk">;

const METHODS = ["hierarchical", "historical"] as const;
export type FeedMethod = (typeof METHODS)[number];

const STORED = "lentaMethod";

export class LentaMethod {
  readonly #app: App;
  #isFollowing = false;

  constructor(app: App) {
    this.#app = app;
  }

  get(): FeedMethod {
    this.#follow();
    const stored = this.#app.deviceStorage.getItem(STORED);
    return METHODS.find((method) => method === stored) ?? "hierarchical";
  }

  /** Open feeds load again, as after another choice of topics. */
  set(method: FeedMethod): void {
    this.#app.deviceStorage.setItem(STORED, method);
    this.#tell();
  }

  #tell(): void {
    tell(this.#app.sdk.categories.clbks.selected);
  }

  /** Loads open feeds again when another tab has chosen, too. */
  #follow(): void {
    if (this.#isFollowing) return;
    this.#isFollowing = true;
    for (const change of ["create", "change"] as const)
      this.#app.sdk.syncStorage.on(change, STORED, () => this.#tell());
  }
}
