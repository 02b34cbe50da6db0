/** What the page of downloads is opened with. */
import type { Build, BuildGroup } from "../../platform/session/builds";

declare module "../../frame/load-record" {
  interface ScreenData {
    applications: {
      /** What is offered: the application if this is missing, or the node. */
      readonly key?: BuildGroup;
      readonly filter?: (build: Build) => boolean;
      /** Without pictures and other explanations. */
      readonly minimize?: boolean;
    };
  }
}
