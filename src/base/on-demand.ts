/** Services whose code is loaded when somebody first calls them, so that the start weighs nothing more with each new one. */
import { CodedError } from "./coded-error";

/** All that others can call answers a promise. Only `clear`, which forgets what was kept, may answer nothing. */
export type Promising<Service> = {
  readonly [Name in keyof Service]: Name extends "clear"
    ? (level: never) => void
    : (...values: never[]) => Promise<unknown>;
};

/**
 * Stands for a service until the first call, and passes all calls on to it.
 *
 *     const tags = onDemand(async () => new (await import("../platform/tags")).TagsService(app));
 *     await tags.find("bread");
 */
export function onDemand<Service extends Promising<Service>>(load: () => Promise<Service>): Service {
  let loading: Promise<Service> | undefined;
  const service = () =>
    (loading ??= load().catch((error: unknown) => {
      // The next call tries again
      loading = undefined;
      throw new CodedError("notloaded", { cause: error });
    }));
  const call = (name: PropertyKey, values: readonly unknown[]) =>
    service().then((loaded) => {
      const operation: unknown = Reflect.get(loaded, name);
      return Reflect.apply(operation as () => unknown, loaded, values);
    });
  return new Proxy({} as Service, {
    get(_, name) {
      // An object with `then` would count as a promise itself
      if (name === "then" || typeof name === "symbol") return undefined;
      return (...values: readonly unknown[]) => {
        if (name !== "clear") return call(name, values);
        // Where nothing is loaded nothing is kept
        if (loading) void call(name, values);
        return undefined;
      };
    },
  });
}
