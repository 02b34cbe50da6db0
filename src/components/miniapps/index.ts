/**
 * Apps that the deployment wants always at hand, below the links at the left side of wide pages. It installs them for
 * everybody and says all that is shown of them, so readers don't load the host of mini-apps for it.
 */
import type { AppEntry } from "../../apps/host-contract";
import { configuredApps, scopeOf } from "../../apps/records";
import { Sites } from "../../apps/sites";
import type { Scope } from "../../base/scope";
import { appHref } from "../../frame/app-links";
import type { Application } from "../../frame/application";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { appIcon } from "../../ui/app-icon";
import { html, nothing } from "../../ui/html";
import "../../ui/kit/side-blocks.css";
import "./index.css";

type Docked = Pick<AppEntry, "icon" | "name" | "url">;

interface Data {
  readonly apps: readonly Docked[];
}

export default nModule("miniapps", { create: (screen) => new AppDock(screen), index });

class AppDock {
  readonly #screen: Screen<"miniapps">;
  #apps: readonly Docked[] = [];
  #draw: (data: Data) => void = () => {};

  constructor(screen: Screen<"miniapps">) {
    this.#screen = screen;
  }

  getdata(): Data {
    this.#apps = [];
    return { apps: [] };
  }

  init({ draw, scope }: Started<"miniapps", Data>): void {
    this.#draw = draw;
    if (!this.#screen.app.mobileview) void this.#follow(scope).catch(() => {});
  }

  async #follow(scope: Scope): Promise<void> {
    const { app, localization } = this.#screen;
    // Some apps are only for some people, so the account has to be known
    await app.user.isState();
    const apps = dockedApps(app);
    if (apps.length === 0) return;
    await localization.more("interface");
    if (scope.closed) return;
    this.#apps = apps;
    this.#show();
    const pages = new MutationObserver(() => this.#show());
    pages.observe(app.el.content, { childList: true });
    scope.own(() => {
      pages.disconnect();
      app.el.content.classList.remove("docked");
    });
  }

  /** Shows the apps only beside pages with links at their left side, which leave room below them. */
  #show(): void {
    const { content } = this.#screen.app.el;
    const hasRoom = this.#apps.length > 0 && content.querySelector(":scope > .columns > .column-left") !== null;
    content.classList.toggle("docked", hasRoom);
    this.#draw({ apps: hasRoom ? this.#apps : [] });
  }
}

function dockedApps(app: Application): readonly Docked[] {
  const sites = new Sites(app);
  return configuredApps(app)
    .filter(({ includeminiapps }) => includeminiapps)
    .map((record) => {
      const scope = scopeOf(record, app.user.address.value);
      const icon = sites.isPlace(scope) ? `${sites.originOf(scope)}/b_icon.png` : "";
      return { icon, name: record.name || record.id, url: appHref(record.id) };
    });
}

/** The apps stand in columns like the page's, below the left one. */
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
