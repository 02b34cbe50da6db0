/**
 * Newer releases of the phone's application, for installations that no store looks after. The start offers them, and people ask for them in
 * the menu of their account.
 */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import { compareReleases } from "../../base/release";
import type { Application } from "../../frame/application";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly updates: OnDemand<PhoneUpdates>;
  }
}

type App = Pick<Application, "localization" | "meta" | "shell" | "widgets">;

/** The latest one, as the page of all releases tells it. */
interface Release {
  readonly prerelease?: boolean;
  readonly name?: string;
  /** A letter and the release's number. */
  readonly tag_name?: string;
  readonly assets?: readonly { readonly name?: string; readonly browser_download_url?: string }[];
}

const STORE = "com.android.vending";
const PATIENCE = 15_000;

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
    const release = await latestIn(feed.url).catch(() => undefined);
    if (!release || release.prerelease || compareReleases(release.name ?? "", version) <= 0) return undefined;
    const file = withoutGoogle ? feed.gfname : feed.name;
    const address = release.assets?.find(({ name }) => name === file)?.browser_download_url;
    if (!address?.startsWith("https://")) return undefined;
    this.#found = address;
    return { version: (release.tag_name ?? "").slice(1) };
  }

  /** The system asks the person before it installs. Fails with "hasnotupdates" or "cantmanageupdate" where there is nothing to do. */
  downloadAndInstall(progress = this.#app.widgets.topPreloader2): Promise<void> {
    return (this.#installing ??= this.#install(progress).finally(() => (this.#installing = undefined)));
  }

  async #install(progress: (percent: number, text?: string) => void): Promise<void> {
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
    await packages.install();
  }
}

async function latestIn(url: string): Promise<Release> {
  const answer = await fetch(url, { signal: AbortSignal.timeout(PATIENCE) });
  return (await answer.json()) as Release;
}
