/** Who has given a post how many stars. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { ScoreRecord } from "../../net/wire/records";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly postscores: OnDemand<Ratings>;
  }
}

export default class Ratings {
  readonly #app: Pick<Application, "zsdk">;

  constructor(app: Pick<Application, "zsdk">) {
    this.#app = app;
  }

  get(txid: string): Promise<readonly ScoreRecord[]> {
    return this.#app.zsdk.postScores.load(txid);
  }
}
