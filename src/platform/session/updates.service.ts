/**
 * Newer releases of the phone's application, for installations that no store looks after. The start offers them, and people ask for them in
 * the menu of their account.
 */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import { compareReleases } from "../../base/release";
import type { Application } from "../../frame/application";
import { fileIn, latestRelease } from "./releases";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly updates: OnDemand<PhoneUpdates>;
  }
}

type App = Pick<Application, "localization" | "meta" | "shell" | "widgets">;

const STORE = "com.android.vending";

export default class PhoneUpdates {
  readonly #app: App;
  /** Address of the newer package. */
  #found = "";
  #installing: Promise<void> | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  /** Who has installed the application, or why the system doesn't say. */
  async needmanageinfo(): Promise<string> {
    return (await this.#app.shell.plugins.packages?.installer().catch(String)) ?? "";
  }

  /** Whether people get updates from the application itself. */
  async needmanagecheck(): Promise<boolean> {
    const installer = await this.#app.shell.plugins.packages?.installer().catch(() => undefined);
    return installer !== undefined && !installer.includes(STORE);
  }

  /** Nothing when this is the latest release, and when nobody can tell. */
  async hasupdatecheck(): Promise<{ readonly version: string } | undefined> {
    const { applications, version, withoutGoogle } = this.#app.meta;
    const feed = applications?.ui?.["android"]?.github;
    if (!feed) return undefined;
    const release = await latestRelease(feed.url).catch(() => undefined);
    if (!release || release.prerelease || compareReleases(release.name ?? "", version) <= 0) return undefined;
    const file = withoutGoogle ? feed.gfname : feed.name;
    const address = fileIn(release, (name) => name === file);
    if (!address) return undefined;
    this.#found = address;
    return { version: (release.tag_name ?? "").slice(1) };
  }

  /**
   * The system asks the person before it installs. Fails with "hasnotupdates" or "cantmanageupdate" where there is nothing to do. `progress` hears
   * 100 in any case, for bars have to end; `arrived` is told when the package is there.
   */
  downloadAndInstall(progress = this.#app.widgets.topPreloader2, arrived = () => {}): Promise<void> {
    return (this.#installing ??= this.#install(progress, arrived).finally(() => (this.#installing = undefined)));
  }

  async #install(progress: (percent: number, text?: string) => void, arrived: () => void): Promise<void> {
    const { localization, shell } = this.#app;
    const { packages } = shell.plugins;
    if (!this.#found) throw new CodedError("hasnotupdates");
    if (!packages || !(await this.needmanagecheck())) throw new CodedError("cantmanageupdate");
    const text = localization.e("downloadingUpdate");
    try {
      await packages.download(this.#found, (percent) => progress(percent, text));
    } finally {
      progress(100);
    }
    arrived();
    await packages.install();
  }
}
