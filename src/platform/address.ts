/** Whether the chain knows an address. Addresses themselves are worked out with the person's keys. */
import type { Api } from "../net/api";

export class AddressService {
  readonly #api: Pick<Api, "rpc">;

  constructor(api: Pick<Api, "rpc">) {
    this.#api = api;
  }

  /** Somebody has registered an account with it. */
  async registration(address: string): Promise<boolean> {
    const [record] = await this.#api.rpc("getaddressregistration", [[address]]);
    return (record?.date ?? 0) > 0;
  }
}
