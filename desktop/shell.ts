/** What both shells do: one application for each port, with a folder of its own, served on this computer to their windows. */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { DataFolder } from "./data-folder";
import { Site } from "./site";

export interface ApplicationOptions {
  /** The built application. The scripts of the shells lie beside it. */
  readonly site: string;
  /** Keys and drafts belong to it: at another one people would be strangers. */
  readonly port: number;
  /** Of this port alone. */
  readonly folder: string;
  /** The site that knows the network, as `npm start` does; without it the application's own configuration holds. */
  readonly network?: string | undefined;
}

export interface ServedApplication {
  readonly origin: string;
  readonly address: string;
  readonly site: Site;
  readonly folder: DataFolder;
}

/** Pages run only when `ready` has settled. Fails with the code "EADDRINUSE" when the port is taken, most likely by this application. */
export async function serveApplication(options: ApplicationOptions, ready?: Promise<void>): Promise<ServedApplication> {
  const { network } = options;
  const [announcement, built] = await Promise.all(
    [join(`${options.site}-desktop`, "page.js"), join(options.site, "config.js")].map((path) => readFile(path, "utf8")),
  );
  const site = await Site.read(options.site, async () => {
    await ready;
    const known = network === undefined ? undefined : await folder.configurationOf(network);
    const configuration = known ? `globalThis.project_config = ${JSON.stringify(known)};` : built;
    return `${configuration}\n${announcement}`;
  });
  // Whoever has the port may use the folder
  const origin = `http://corvella.localhost:${await site.listenAlone(options.port)}`;
  const folder = await DataFolder.open(options.folder);
  return { origin, address: `${origin}/tessarine/`, site, folder };
}
