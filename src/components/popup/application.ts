/** Invites people who use the site on a computer to download the application. */
import type { ApplicationDownload } from "../../page/configuration";
import { os } from "../../page/device";
import type { Screen } from "../../frame/screen";
import { download } from "../../platform/session/releases";
import { html, icon } from "../../ui/html";
import type { Popup } from ".";
import { lastShowing, neverAgain, rememberShowing } from "./remembered";

const PAUSE = 10 * 24 * 60 * 60 * 1000;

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
  if (release)
    return void download(screen, release, (name) => name === release.name).then(
      (isLoading) => isLoading && neverAgain(screen, "application"),
    );
  neverAgain(screen, "application");
  void screen.nav.api.load({ href: "applications", history: true });
}
