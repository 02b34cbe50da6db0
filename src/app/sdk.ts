/**
 * Puts the platform's services together. Those that cards ask at once are made by the files in `services/`. All others are a file
 * `NAME.service.ts` somewhere above the frame, which is loaded when the service is first called.
 */
import { onDemand } from "../base/on-demand";
import type { PlatformSdk } from "../frame/services";
import type { CorvellaApplication } from "./application";

type MakeServices = (app: CorvellaApplication) => Partial<PlatformSdk>;

const MAKERS = import.meta.glob<MakeServices>("./services/*.ts", { eager: true, import: "default" });

/** Services find each other through the application, which isn't complete yet: so none of them does anything here. */
export function createSdk(app: CorvellaApplication): PlatformSdk {
  const made: Record<string, unknown> = {};
  for (const make of Object.values(MAKERS)) Object.assign(made, make(app));
  return new Proxy(made, {
    get(services, name) {
      if (typeof name === "symbol" || name in services) return Reflect.get(services, name) as unknown;
      return (services[name] = onDemand(async () => (await import("./service-files")).loadService(name, app)));
    },
  }) as unknown as PlatformSdk;
}
