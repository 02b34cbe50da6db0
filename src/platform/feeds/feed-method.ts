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

  constructor(app: App) {
    this.#app = app;
  }

  get(): FeedMethod {
    const stored = this.#app.deviceStorage.getItem(STORED);
    return METHODS.find((method) => method === stored) ?? "hierarchical";
  }

  /** Open feeds load again, as after another choice of topics. */
  set(method: FeedMethod): void {
    this.#app.deviceStorage.setItem(STORED, method);
    tell(this.#app.sdk.categories.clbks.selected);
  }
}
