/** What another site asks for, as it was read from its link. */
import type { ExternalRequest } from "../../platform/money/outside-requests";

declare module "../../frame/load-record" {
  interface ScreenData {
    external: { readonly request: ExternalRequest };
  }
}
