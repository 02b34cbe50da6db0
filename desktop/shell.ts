/** What both shells do: one application for each port, with a folder of its own, served on this computer to their windows. */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { runInNewContext } from "node:vm";
import type { PageFlags, ProjectConfig } from "../src/page/configuration";
import { DataFolder } from "./data-folder";
import { Site } from "./site";

export interface ApplicationOptions {
  /** The built application. The scripts of the shells lie beside it. */
  readonly site: string;
  /** Keys and drafts belong to it: at another one people would be strangers. */
  readonly port: number;
  /** The application's data, for this port alone. */
  readonly folder: string;
  /** The site that knows the network, as `npm start` does; without it the application's own configuration holds. */
  readonly network?: string | undefined;
}

export interface ServedApplication {
  readonly origin: string;
  readonly address: string;
  readonly site: Site;
  readonly folder: DataFolder;
  /** What the page knows of the network and of releases. */
  configuration(): Promise<ProjectConfig>;
}

/** Started with this word, the application is on the test network. There people have other accounts: it gets a port and a folder of its own. */
export const isTest = process.argv.includes("--test");

/** Pages run only when `ready` has settled. Fails with the code "EADDRINUSE" when the port is taken, most likely by this application. */
export async function serveApplication(options: ApplicationOptions, ready?: Promise<void>): Promise<ServedApplication> {
  const { network } = options;
  const [announcement, built] = await Promise.all(
    [join(`${options.site}-desktop`, "page.js"), join(options.site, "config.js")].map((path) => readFile(path, "utf8")),
  );
  const known = async () => (network === undefined ? undefined : await folder.configurationOf(network));
  const site = await Site.read(options.site, async () => {
    await ready;
    const found = await known();
    const configuration = found ? `globalThis.project_config = ${JSON.stringify(found)};` : built;
    return `${isTest ? "globalThis.vuvuzivorarav = true;\n" : ""}${configuration}\n${announcement}`;
  });
  // Only whoever has the port may use the folder, so no other process is at work in it
  const origin = `http://corvella.localhost:${await site.listenAlone(options.port + Number(isTest))}`;
  const folder = await DataFolder.open(`${options.folder}${isTest ? "-test" : ""}`);
  const configuration = async () => {
    const flags: PageFlags = {};
    runInNewContext(built ?? "", flags);
    return (await known()) ?? flags.project_config ?? {};
  };
  return { origin, address: `${origin}/tessarine/`, site, folder, configuration };
}
