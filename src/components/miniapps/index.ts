/** Installed apps that the deployment wants always at hand, below the links at the left side of wide pages. */
import type { AppEntry } from "../../apps/host-contract";
import type { Scope } from "../../base/scope";
import { waitPromise } from "../../base/wait";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { record } from "../../payloads/reading";
import { appIcon } from "../../ui/app-icon";
import { html, nothing } from "../../ui/html";
import "../../ui/kit/side-blocks.css";
import "./index.css";

interface Data {
  readonly apps: readonly AppEntry[];
}

/** Milliseconds for the servers of installed apps. */
const PATIENCE = 15_000;

export default nModule("miniapps", { create: (screen) => new AppDock(screen), index });

class AppDock {
  readonly #screen: Screen<"miniapps">;
  #apps: readonly AppEntry[] = [];
  #draw: (data: Data) => void = () => {};

  constructor(screen: Screen<"miniapps">) {
    this.#screen = screen;
  }

  getdata(): Data {
    this.#apps = [];
    return { apps: [] };
  }

  init({ draw, scope }: Started<"miniapps", Data>): void {
    const { app } = this.#screen;
    this.#draw = draw;
    // Nobody else can put apps here, and without any the host needn't be loaded
    const hasApps = (app.meta.developapps ?? []).some((entry) => record(entry)["includeminiapps"] === true);
    if (hasApps && !app.mobileview) void this.#follow(scope).catch(() => {});
  }

  async #follow(scope: Scope): Promise<void> {
    const { app, localization } = this.#screen;
    const [host] = await Promise.all([app.apps.host(), localization.more("interface")]);
    if (scope.closed) return;
    const look = () => {
      this.#apps = host.get.forminiapps();
      this.#show();
    };
    for (const key of ["installed", "removed", "loaded"] as const) {
      host.on(key, look);
      scope.own(() => host.off(key, look));
    }
    await Promise.race([host.ready, waitPromise(PATIENCE)]);
    if (scope.closed) return;
    look();
    const pages = new MutationObserver(() => this.#show());
    pages.observe(app.el.content, { childList: true });
    scope.own(() => {
      pages.disconnect();
      app.el.content.classList.remove("docked");
    });
  }

  /** Only beside pages that have links at their left side, and leave room below them. */
  #show(): void {
    const { content } = this.#screen.app.el;
    const hasRoom = this.#apps.length > 0 && content.querySelector(":scope > .columns > .column-left") !== null;
    content.classList.toggle("docked", hasRoom);
    this.#draw({ apps: hasRoom ? this.#apps : [] });
  }
}

/** The same columns as the page's, so that it stands below the left one. */
function index({ apps, e }: TemplateData<Data, "miniapps">) {
  if (apps.length === 0) return html`${nothing}`;
  return html`
    <div class="columns dock">
      <nav class="side-block" aria-labelledby="dock-title">
        <h2 class="side-title" id="dock-title">${e("miniapps")}</h2>
        <ul class="app-dock">
          ${apps.map(
            ({ icon, name, url }) => html`
              <li>
                <a class="app-dock-link" href="${url}" title="${name}"
                  >${appIcon(icon)}<span class="clamp" style="--lines: 2">${name}</span></a
                >
              </li>
            `,
          )}
        </ul>
      </nav>
    </div>
  `;
}
