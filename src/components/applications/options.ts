/** What the page of downloads is opened with. */
import type { Build, BuildGroup } from "../../platform/session/builds";

declare module "../../frame/load-record" {
  interface ScreenData {
    applications: {
      /** The application, unless somebody wants the node. */
      readonly key?: BuildGroup;
      readonly filter?: (build: Build) => boolean;
      /** Without pictures and what else there is. */
      readonly minimize?: boolean;
    };
  }
}
