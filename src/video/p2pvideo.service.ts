/** Offers saved videos to other viewers. Nothing in the application asks for that by itself. */
import type { OnDemand } from "../base/on-demand";
import type { P2Pvideo } from "./seeding";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly p2pvideo: OnDemand<P2Pvideo>;
  }
}

export { P2Pvideo as default } from "./seeding";
