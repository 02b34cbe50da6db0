/** Services whose code is loaded when somebody first calls them, so that the start weighs nothing more with each new one. */
import { CodedError } from "./coded-error";

/** All that others can call answers a promise. Only `clear`, which forgets what was kept, may answer nothing. */
export type Promising<Service> = {
  readonly [Name in keyof Service]: Name extends "clear"
    ? (level: never) => void
    : (...values: never[]) => Promise<unknown>;
};

/** Marks a service where it is declared. The compiler says there what in it doesn't answer a promise. */
export type OnDemand<Service extends Promising<Service>> = Pick<Service, keyof Service>;

/**
 * Stands for a service until the first call, and passes all calls on to it. The platform's services are found by their files' names, so
 * nobody else has to write this:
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
  const apply = (loaded: Service, name: string, values: readonly unknown[]) =>
    Reflect.apply(Reflect.get(loaded, name) as () => unknown, loaded, values);
  return new Proxy({} as Service, {
    get(_, name) {
      // An object with `then` would count as a promise itself
      if (name === "then" || typeof name === "symbol") return undefined;
      return (...values: readonly unknown[]) => {
        if (name !== "clear") return service().then((loaded) => apply(loaded, name, values));
        // All services are told to forget. One that isn't loaded has kept nothing, and some have no `clear`
        void loading?.then(
          (loaded) => name in loaded && apply(loaded, name, values),
          () => {},
        );
        return undefined;
      };
    },
  });
}

/** A service of which a small part, `first`, is there at once; whatever that doesn't have is passed on like the calls above. */
export function partlyOnDemand<First extends object, Rest extends Promising<Rest>>(
  first: First,
  load: () => Promise<Rest>,
): First & OnDemand<Rest> {
  const rest = onDemand(load);
  return new Proxy(first, {
    get(_, name) {
      if (!(name in first)) return Reflect.get(rest, name) as unknown;
      const value: unknown = Reflect.get(first, name);
      return typeof value === "function" ? (value.bind(first) as unknown) : value;
    },
    set: (_, name, value) => Reflect.set(first, name, value),
  }) as First & OnDemand<Rest>;
}
