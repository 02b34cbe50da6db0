/** The folder in which the desktop's process keeps what is its own: the profile, saved posts, and the few notes of this file. */
import { randomUUID } from "node:crypto";
import { chmod, mkdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { PageFlags, ProjectConfig } from "../src/page/configuration";

/** How `site.ts` writes the configuration into the site's config.js. */
const SAID = /^Object\.assign\(globalThis, (.*)\);\n$/;
/** Milliseconds for the network to say its configuration. */
const PATIENCE = 2000;

export class DataFolder {
  readonly path: string;

  private constructor(path: string) {
    this.path = path;
  }

  static async open(path: string): Promise<DataFolder> {
    await mkdir(path, { recursive: true, mode: 0o700 });
    // Keys lie in it
    await chmod(path, 0o700);
    return new DataFolder(path);
  }

  /**
   * The network's configuration: as the site at this address tells it, or has told it last when it doesn't answer now.
   * It is read as data and never run: while the site isn't running, any other program can take its port, and mustn't
   * put a script into the page.
   */
  async configurationOf(site: string): Promise<ProjectConfig | undefined> {
    try {
      const response = await fetch(new URL("config.js", site), {
        signal: AbortSignal.timeout(PATIENCE),
        redirect: "error",
      });
      const [, flags = ""] = SAID.exec(await response.text()) ?? [];
      const { project_config: configuration } = JSON.parse(flags) as PageFlags;
      if (!configuration) throw new TypeError("No configuration");
      await this.#write("network.json", JSON.stringify(configuration));
      return configuration;
    } catch {
      const last = this.#read("network.json").then((text = "") => JSON.parse(text) as ProjectConfig);
      return await last.catch(() => undefined);
    }
  }

  async startsAtLogin(): Promise<boolean> {
    return (await this.#read("start-at-login")) === "on";
  }

  async noteStartAtLogin(enable: boolean): Promise<void> {
    await this.#write("start-at-login", enable ? "on" : "off");
  }

  async #read(name: string): Promise<string | undefined> {
    return await readFile(join(this.path, name), "utf8").catch(() => undefined);
  }

  /** Writes a file whole or not at all. */
  async #write(name: string, text: string): Promise<void> {
    const part = join(this.path, `${name}.${randomUUID()}.part`);
    try {
      await writeFile(part, text);
      await rename(part, join(this.path, name));
    } catch (error) {
      await rm(part, { force: true });
      throw error;
    }
  }
}
