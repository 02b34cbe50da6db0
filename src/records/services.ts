/** Makes the record store and the queue known to everybody who gets them as services. */
import type { Queue } from "../queue/queue";
import type { zSDK } from "./record-store";

declare module "../frame/services" {
  interface Services {
    /** The queue that turns acts into transactions. */
    readonly Actions: Queue;
    /** Records of the chain, with a cache. */
    readonly zsdk: zSDK;
  }
}
