/**
 * The servers beside the proxies. Each file in hosts/ is one, found by its name and declared there. They open before the world
 * is made, whose posts name their pictures.
 */
import type { ProjectConfig } from "../src/page/configuration";
import type { World } from "./contract";

/** Every file adds its own. */
export interface Hosts {}

export interface Host {
  listen(port?: number): Promise<void>;
  close(): Promise<void>;
  /** Its lines of the page's configuration, once it listens. */
  readonly configuration?: ProjectConfig;
}

/** What a file in hosts/ exports. */
export interface HostFile<Name extends keyof Hosts = keyof Hosts> {
  /**
   * How far its port lies behind the application's, 1 to 9; 2 is the first proxy's. It never
   * changes, since posts that people have written name it. Without a place the server takes any free port and says which in its lines of the
   * configuration.
   */
  readonly place?: number;
  open(surroundings: Surroundings): Hosts[Name];
}

export interface Surroundings {
  /** A folder of its own that lasts over restarts. */
  readonly memory: string | undefined;
  /** Only when somebody asks: the world is made after its hosts. */
  world(): World;
  hosts(): Hosts;
}

const files = import.meta.glob<HostFile>(["./hosts/*.ts", "!./hosts/*.test.ts"], { eager: true, import: "default" });

/** `port` answers the port for a place, `memory` the folder for a name. */
export async function openHosts(options: {
  readonly port: (place: number) => number;
  readonly memory: (name: string) => string | undefined;
  readonly world: () => World;
}): Promise<Hosts> {
  let all: Hosts | undefined;
  const others = () => {
    if (!all) throw new Error("The other servers aren't open yet");
    return all;
  };
  const hosts = Object.entries(files).map(async ([path, { place, open }]) => {
    const name = path.slice("./hosts/".length, -".ts".length);
    const host: Host = open({ memory: options.memory(name), world: options.world, hosts: others });
    await host.listen(place === undefined ? 0 : options.port(place));
    return [name, host] as const;
  });
  all = Object.fromEntries(await Promise.all(hosts)) as unknown as Hosts;
  return all;
}

export function allOf(hosts: Hosts): readonly Host[] {
  return Object.values(hosts) as readonly Host[];
}

/** Joins lines of the configuration; lists and plain values of the later ones hold. */
export function joined(configurations: readonly (object | undefined)[]): ProjectConfig {
  const all: Record<string, unknown> = {};
  for (const [name, value] of configurations.flatMap((one) => Object.entries(one ?? {})))
    all[name] = isRecord(all[name]) && isRecord(value) ? joined([all[name], value]) : value;
  return all;
}

function isRecord(value: unknown): value is object {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
