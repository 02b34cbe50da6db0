/** What another site asks for, as it was read from its link. */
import type { ExternalRequest } from "../../platform/money/outside-requests";

declare module "../../frame/load-record" {
  interface ScreenData {
    external: {
      readonly request: ExternalRequest;
      /** Which payment of several for the same is looked at. */
      readonly time?: number | undefined;
    };
  }
}
