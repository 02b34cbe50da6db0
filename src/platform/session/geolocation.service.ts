/** Asks the device once where it is; the person may refuse. */
import type { OnDemand } from "../../base/on-demand";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly geolocation: OnDemand<Geolocation>;
  }
}

export default class Geolocation {
  get(): Promise<GeolocationPosition> {
    return new Promise((resolve, reject) => {
      // Old web views have no such service
      const service = navigator.geolocation as Navigator["geolocation"] | undefined;
      if (service) service.getCurrentPosition(resolve, reject);
      else reject(new Error("No location service"));
    });
  }
}
