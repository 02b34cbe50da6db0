/** Whether the chain knows an address. Addresses themselves are worked out with the person's keys. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { listOf } from "../../payloads/reading";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly address: OnDemand<AddressService>;
  }
}

export default class AddressService {
  readonly #app: Pick<Application, "api">;

  constructor(app: Pick<Application, "api">) {
    this.#app = app;
  }

  /** Somebody has registered an account with it. */
  async registration(address: string): Promise<boolean> {
    const [record] = listOf(await this.#app.api.rpc("getaddressregistration", [[address]]));
    return (record?.date ?? 0) > 0;
  }
}
