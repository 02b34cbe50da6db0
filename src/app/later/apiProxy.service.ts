/** Asks the proxy that keeps the list of nodes for everybody, signed by whoever is signed in. */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly apiProxy: OnDemand<ApiProxy>;
  }
}

export default class ApiProxy {
  async ask(_action: `nodes.${"create" | "update" | "revoke"}`, _data: object): Promise<unknown> {
    throw new CodedError("notbuilt");
  }
}
