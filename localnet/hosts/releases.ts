/** The makers' code host: lists the latest release of the application, the node and the chat, and gives out their files. */
import { readFileSync } from "node:fs";
import type { ProjectConfig } from "../../src/page/configuration";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly releases: ReleaseHost;
  }
}

const FILES = {
  app: ["corvella.apk", "corvella-free.apk", "corvella.exe", "corvella-7.exe", "corvella.dmg", "corvella.AppImage"],
  node: ["node.exe", "node.deb"],
  chat: ["chat.apk"],
} as const;
type List = keyof typeof FILES;

export class ReleaseHost extends LocalServer {
  readonly faults = new Faults<List>();
  /** Of the latest release. A higher one is offered to phones. */
  version = (JSON.parse(readFileSync("package.json", "utf8")) as { readonly version: string }).version;

  get configuration(): ProjectConfig {
    const at = (path: string) => `http://localhost:${this.port}/${path}`;
    const file = (list: List, name: string) => ({ url: at(list), name, page: at("") });
    return {
      applications: {
        ui: {
          android: { href: at("store"), github: { ...file("app", "corvella.apk"), gfname: "corvella-free.apk" } },
          ios: { href: "corvella_iphone" },
          windows: {
            github: file("app", "corvella.exe"),
            githubalt: { ...file("app", "corvella-7.exe"), label: "windows7" },
          },
          macos: { github: file("app", "corvella.dmg") },
          linux: { github: file("app", "corvella.AppImage") },
        },
        node: { windows: { github: file("node", "node.exe") }, linux: { github: file("node", "node.deb") } },
      },
      chatRelease: { url: at("chat"), page: at("") },
    };
  }

  protected answer({ path }: Question): Reply {
    if (path === "" || path === "store")
      return { status: 200, body: `<!doctype html><title>Releases</title><h1>Release ${this.version}</h1>` };
    const files = FILES[path as List];
    if (files) {
      const assets = files.map((name) => ({
        name,
        browser_download_url: `http://localhost:${this.port}/files/${name}`,
      }));
      const { version } = this;
      return { status: 200, body: { name: version, tag_name: `v${version}`, prerelease: false, assets } };
    }
    const name = path.replace(/^files\//, "");
    if (!(Object.values(FILES).flat() as readonly string[]).includes(name)) return { status: 404 };
    return {
      status: 200,
      headers: { "content-disposition": `attachment; filename="${name}"` },
      body: Buffer.from(`${name} ${this.version}`),
    };
  }

  protected refuse(message: number | string): Reply {
    return { status: 403, body: { message } };
  }
}

export default { open: () => new ReleaseHost() } satisfies HostFile<"releases">;
