/** Looks for a newer release of the application when somebody asks for one. The page offers it, and people install it themselves. */
import { CodedError } from "../src/base/coded-error";
import { compareReleases } from "../src/base/release";
import type { ProjectConfig } from "../src/page/configuration";
import type { PageChannels } from "../src/page/desktop-channels";
import type { Release } from "../src/platform/session/releases";

export interface ReleaseHost {
  /** That of the page. */
  configuration(): Promise<ProjectConfig>;
}

/** Milliseconds for the list of what belongs to the latest release. */
const PATIENCE = 15_000;
/** As the configuration names them. */
const SYSTEMS: Readonly<Partial<Record<string, string>>> = { win32: "windows", darwin: "macos", linux: "linux" };

export function serveUpdates(channels: PageChannels, host: ReleaseHost): () => void {
  return channels.listen("electron-checkForUpdates", () => {
    void hasNewer(host).then(
      (isThere) => {
        if (!isThere) return channels.send("updater-message", { type: "info", msg: "update-not-available" });
        const isLinux = process.platform === "linux";
        // The page knows how to install by hand on Linux and on macOS, and believes that other systems do it by
        // themselves. None does, so Windows counts as macOS
        channels.send("updater-message", { type: "info", msg: "update-available", linux: isLinux, macos: !isLinux });
      },
      () => channels.send("updater-message", { type: "error" }),
    );
  });
}

async function hasNewer({ configuration }: ReleaseHost): Promise<boolean> {
  const { applications } = await configuration();
  const feed = applications?.ui?.[SYSTEMS[process.platform] ?? ""]?.github;
  if (!feed) throw new CodedError("notfound");
  const answer = await fetch(feed.url, { signal: AbortSignal.timeout(PATIENCE) });
  if (!answer.ok) throw new CodedError(answer.status);
  const { name = "", prerelease, assets } = (await answer.json()) as Release;
  const isComplete = Array.isArray(assets) && assets.some((file) => (file as { name?: unknown }).name === feed.name);
  return isComplete && !prerelease && compareReleases(name, __VERSION__) > 0;
}
