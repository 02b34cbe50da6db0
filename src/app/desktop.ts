/** What the web page and the desktop application tell each other. */
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import { DesktopTor } from "../net/desktop-tor";
import type { DesktopChannels } from "../page/desktop-channels";
import { isTablet } from "../page/device";
import { UiScale } from "../platform/settings/ui-scale";
import type { CorvellaApplication } from "./application";

declare module "../page/desktop-channels" {
  interface Channels {
    /** Whether this window has the focus: then the desktop needn't show notices beside it. */
    "electron-focus": { told: boolean };
    "electron-toggle-proxy": { told: { readonly torMode: string | undefined; readonly direct: boolean | undefined } };
  }
}

const HANDED = "electron_hrefs";

/**
 * Called first of all: the worker may have questions before a proxy is found. Settles when the first screen may load.
 */
export async function joinDesktop(app: CorvellaApplication): Promise<void> {
  const { channels } = app.shell;
  const uiScale = new UiScale(app);
  Object.assign(app.sdk, { uiScale });
  uiScale.load();
  uiScale.listenScalingEvents(app.scope);
  if (channels) tellFocus(channels, app.scope);
  const tor = channels && new DesktopTor(app.api, channels);
  void app.api.initIf().then(() => reportTorMode(app));
  await (await import("./worker-line")).joinWorker(app, tor);
}

function tellFocus(channels: DesktopChannels, scope: Scope): void {
  const tell = () => channels.send("electron-focus", document.hasFocus());
  scope.listen(window, "focus", tell);
  scope.listen(window, "blur", tell);
  tell();
}

/** Tells the desktop's own process at its next report how requests go out: through Tor, or by the proxy on this computer. */
function reportTorMode({ api, shell }: Pick<Application, "api" | "shell">): void {
  const ticks = api.get.direct()?.clbks.tick;
  if (!ticks || !shell.channels) return;
  const { channels } = shell;
  const key = "toggleTorElectronProxy";
  ticks.set(key, () => {
    const proxy = api.get.current();
    void proxy?.get.info().then(
      ({ info }) => {
        channels.send("electron-toggle-proxy", { torMode: info?.tor?.enabled3, direct: proxy.direct });
        ticks.delete(key);
      },
      () => {
        // The next report tries again
      },
    );
  });
}

/** Opens the page in the desktop application, once for each href, where the person has it and did not decline. */
export function handOverToDesktop(app: Application): void {
  const protocol = app.meta.electron?.protocol;
  const declined = app.sdk.usersettings.meta.openlinksinelectron.value;
  const { current } = app.nav;
  if (!protocol || !current || declined || app.shell.kind !== "web" || isTablet()) return;
  if (navigator.userAgent.includes("Firefox")) return;
  const { electronDontOpen } = current.map;
  const stays = typeof electronDontOpen === "function" ? electronDontOpen() : electronDontOpen;
  if (stays && !new URLSearchParams(location.search).has("ext")) return;
  const href = app.nav.get.href();
  const handed = readHanded(app);
  if (handed.includes(href)) return;
  app.deviceStorage.setItem(HANDED, JSON.stringify([...handed, href].slice(-100)));
  location.href = `${protocol}://electron/${href}`;
}

function readHanded({ deviceStorage }: Application): readonly string[] {
  try {
    const stored: unknown = JSON.parse(deviceStorage.getItem(HANDED) ?? "[]");
    return Array.isArray(stored) ? stored.filter((href) => typeof href === "string") : [];
  } catch {
    return [];
  }
}
