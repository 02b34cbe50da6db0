/** What the node's screen is opened with. */
import type { Proxy16 } from "../../net/proxy";

declare module "../../frame/load-record" {
  interface ScreenData {
    nodecontrol: {
      /** Whose node it is. Without it the one of this computer, if the desktop's application shows the screen. */
      readonly proxy?: Proxy16;
    };
  }
}
