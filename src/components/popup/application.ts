/** Invites people who use the site on a computer to download the application. */
import { CodedError } from "../../base/coded-error";
import type { ApplicationDownload } from "../../page/configuration";
import { os } from "../../page/device";
import type { Screen } from "../../frame/screen";
import { html, icon } from "../../ui/html";
import type { Popup } from ".";
import { lastShowing, neverAgain, rememberShowing } from "./remembered";

const PAUSE = 10 * 24 * 60 * 60 * 1000;
const PATIENCE = 10_000;

export const application: Popup = {
  allowed: (screen) =>
    screen.app.shell.kind !== "desktop" &&
    !screen.app.mobileview &&
    lastShowing(screen, "application") + PAUSE <= Date.now(),

  template: ({ e, app, screen }) => html`
    <div class="empty">
      ${icon("monitor")}
      <h2>${e("popupApplicationTitle")}</h2>
      <p>${e("popupApplicationText")}</p>
      <button class="button button-strong" @click=${() => get(screen)}>
        ${e("popupApplicationDownload", app.meta.displayName)}
      </button>
    </div>
  `,

  shown: (screen) => rememberShowing(screen, "application"),
};

type Release = NonNullable<ApplicationDownload["github"]>;

function releaseFor({ app }: Screen<"popup">): Release | undefined {
  const release = app.meta.applications?.ui?.[os() ?? ""]?.github;
  return release?.url && release.name ? release : undefined;
}

function get(screen: Screen<"popup">): void {
  screen.close();
  const release = releaseFor(screen);
  if (release) return void download(screen, release);
  neverAgain(screen, "application");
  void screen.nav.api.load({ href: "applications", history: true });
}

/** Looks the package up in the list of releases and lets the browser load it. */
async function download(screen: Screen<"popup">, release: Release): Promise<void> {
  const { widgets, platform, e } = screen;
  widgets.globalpreloader(true);
  try {
    const answer = await fetch(release.url, { signal: AbortSignal.timeout(PATIENCE) });
    const { assets } = (await answer.json()) as { assets?: { name?: string; browser_download_url?: string }[] };
    const address = assets?.find(({ name }) => name === release.name)?.browser_download_url;
    if (!address?.startsWith("https://")) throw new CodedError("notfound");
    const link = document.createElement("a");
    link.href = address;
    link.download = release.name;
    link.click();
    neverAgain(screen, "application");
  } catch {
    const { page } = release;
    if (!page) return platform.errorHandler("network");
    const action = { text: e("popupApplicationPage"), do: () => window.open(page, "_blank", "noopener") };
    widgets.sitemessage(e("popupApplicationFailed"), { action });
  } finally {
    widgets.globalpreloader(false);
  }
}
