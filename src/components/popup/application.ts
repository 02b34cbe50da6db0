/** Invites people who use the site on a computer to download the application. */
import { os } from "../../page/device";
import type { Screen } from "../../frame/screen";
import { html, icon } from "../../ui/html";
import type { Popup } from ".";
import { lastShowing, neverAgain, rememberShowing } from "./remembered";

const PAUSE = 10 * 24 * 60 * 60 * 1000;

export const application: Popup = {
  allowed: (screen) =>
    screen.app.shell.kind !== "desktop" &&
    !screen.app.mobileview &&
    lastShowing(screen, "application") + PAUSE <= Date.now(),

  template: ({ e, app }) => html`
    <div class="empty">
      ${icon("monitor")}
      <h2>${e("popupApplicationTitle")}</h2>
      <p>${e("popupApplicationText")}</p>
      <button class="button button-strong gotoapplications">
        ${e("popupApplicationDownload", app.meta.displayName)}
      </button>
    </div>
  `,

  shown(screen, { el, scope }) {
    rememberShowing(screen, "application");
    const control = el.querySelector<HTMLElement>(".gotoapplications");
    if (!control) return;
    scope.listen(control, "click", () => {
      neverAgain(screen, "application");
      screen.close();
      const release = releaseFor(screen);
      if (release) void download(screen, release);
      else void screen.nav.api.load({ href: "applications", history: true });
    });
  },
};

interface Release {
  readonly url: string;
  readonly name: string;
}

function releaseFor({ app }: Screen<"popup">): Release | undefined {
  const release = app.meta.applications?.ui?.[os() ?? ""]?.github;
  return release?.url && release.name ? release : undefined;
}

/** Looks the package up in the list of releases and lets the browser load it. */
async function download({ widgets, platform }: Screen<"popup">, release: Release): Promise<void> {
  widgets.globalpreloader(true);
  try {
    const answer = await fetch(release.url);
    const { assets } = (await answer.json()) as { assets?: { name?: string; browser_download_url?: string }[] };
    const address = assets?.find(({ name }) => name === release.name)?.browser_download_url;
    if (!address?.startsWith("https://")) return;
    const link = document.createElement("a");
    link.href = address;
    link.download = release.name;
    link.click();
  } catch {
    platform.errorHandler("network", true);
  } finally {
    widgets.globalpreloader(false);
  }
}
