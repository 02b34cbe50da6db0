/**
 * The sites of mini-apps. One server plays them all and tells them apart by name: `http://toolbox.localhost:PORT` shows what lies in
 * `apps/toolbox/`, as any web server would show three files. Each is an origin of its own.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { ProjectConfig } from "../../src/page/configuration";
import type { Act, World } from "../contract";
import type { HostFile } from "../hosts";
import { leaflet } from "../leaflet";
import { Chance } from "../people/chance";
import { Chronicle } from "../people/chronicle";
import { crowdOfApps, miniapps, register, siteAt, type About, type ScopeOf } from "../people/miniapps";
import { Faults } from "../proxy/faults";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly apps: AppSites;
  }
}

const SITES = join(import.meta.dirname, "../apps");
const PICTURES = join(import.meta.dirname, "../pictures");
const EXPLORER = "blocks";
const TYPES: Readonly<Record<string, string>> = {
  "b_manifest.json": "application/json",
  "b_icon.png": "image/png",
};

type Files = ReadonlyMap<string, string | Buffer>;

export class AppSites extends LocalServer {
  readonly faults = new Faults<string>();
  /** By the first word of their address. Tests add their own, or take one away. */
  readonly sites = new Map<string, Files>();
  readonly #world: () => World;

  constructor(world: () => World) {
    super();
    this.#world = world;
    for (const { site, icon } of miniapps)
      if (icon) this.sites.set(site, new Map([["b_icon.png", readFileSync(join(PICTURES, `${icon}.svg`))]]));
    for (const name of readdirSync(SITES)) {
      const folder = join(SITES, name);
      this.sites.set(name, new Map(readdirSync(folder).map((file) => [file, readFileSync(join(folder, file))])));
    }
  }

  /** As registrations name it. */
  get scopeOf(): ScopeOf {
    return siteAt(this.port);
  }

  get configuration(): ProjectConfig {
    const manifest = JSON.parse(String(this.sites.get(EXPLORER)?.get("b_manifest.json"))) as Manifest;
    const { id, name, author: address, description } = manifest;
    const flags = { install: true, includeminiapps: true, includeinsearch: true };
    const explorer = { id, name, address, description, scope: this.scopeOf(EXPLORER), tscope: "", tags: [], ...flags };
    return { localApps: `localhost:${this.port}`, developapps: [explorer] };
  }

  /** Fills the registry with so many more apps. Their sites are gone. */
  fill(count: number): void {
    this.#file(crowdOfApps(this.#world(), count, this.scopeOf));
  }

  /** Says of an app whatever somebody likes, as nodes allow it. Answers the registration's id. */
  register(by: string, id: string, about: About): string {
    const { people, clock } = this.#world();
    const author = people.find(({ name }) => name === by);
    if (!author) throw new Error(`Nobody here is called ${by}`);
    const chronicle = new Chronicle(clock(), new Chance(`${by} ${id} ${JSON.stringify(about)}`));
    const hash = register(chronicle, author, { id, about, time: clock() });
    this.#file(chronicle.acts);
    return hash;
  }

  #file(acts: readonly Act[]): void {
    const { chain, records } = this.#world();
    for (const act of acts) records.file(act, chain.height);
    // Tests that share the world hear that it isn't the same any more
    chain.mine();
  }

  protected answer({ path, query, headers }: Question): Reply {
    // Sends on whoever comes here. The client may have allowed a request to this address, but not to the next one
    if (path === "away") return { status: 302, headers: { location: query.get("to") ?? "/" } };
    const site = headers.host?.split(".")[0] ?? "";
    const files = this.sites.get(site);
    // An app's own paths all show its page
    const name = files?.has(path) || path in TYPES ? path : "index.html";
    const body = files?.get(name) ?? (files && this.#plain(site, name));
    if (body === undefined) return this.refuse("Nothing here");
    const type = String(body).startsWith("<svg") ? "image/svg+xml" : (TYPES[name] ?? "text/html; charset=utf-8");
    return { status: 200, headers: { "content-type": type, "cache-control": "no-cache" }, body };
  }

  /** The page or manifest of an app that people of this world have made, and that has no files in `apps/`. */
  #plain(site: string, file: string): string | undefined {
    const app = miniapps.find((one) => one.site === site);
    if (!app || file === "b_icon.png") return undefined;
    const { id, name, about: description, by } = app;
    if (file === "index.html") return leaflet(name, description);
    const author = this.#world().people.find((person) => person.name === by)?.address;
    return JSON.stringify({ id, name, version: "1.0.0", description, author, permissions: [] });
  }

  protected refuse(error: number | string): Reply {
    return { status: 404, body: String(error) };
  }
}

interface Manifest {
  readonly id: string;
  readonly name: string;
  readonly author: string;
  readonly description: string;
}

export default {
  place: 9,
  open: ({ world }) => new AppSites(world),
} satisfies HostFile<"apps">;
