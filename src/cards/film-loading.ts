/** Gives the loader of films what this page has: its stores, its relays, and the other viewers as far as the person wants them. */
import type { Application } from "../frame/application";
import { DesktopTor } from "../net/desktop-tor";
import { torMode, type TorMode } from "../net/road";
import { checkConnection } from "../page/device";
import type { MakeSegmentLoading } from "../player";
import type { AssetsStorage, SegmentsStorage } from "../player/segment-store";
import { P2pHlsPlugin, PAGE_WORLD } from "../player/loader";
import { Engine } from "../player/loader/engine";
import { FilmCompany } from "./film-company";

type App = Pick<Application, "api" | "meta" | "playing" | "sdk" | "shell">;

interface Stores {
  readonly segments: SegmentsStorage;
  readonly assets: AssetsStorage;
}

let company: FilmCompany | undefined;

/** `bySelf`: nobody has pressed anything. */
export function filmLoading(app: App, { segments, assets }: Stores, bySelf: boolean): MakeSegmentLoading {
  company ??= companyOf(app);
  const own = company.for(bySelf);
  return (film, logger) =>
    new P2pHlsPlugin(
      film,
      {
        world: PAGE_WORLD,
        relays: app.meta.relays ?? [],
        isCellular: /^(?:cell|\dg)/i.test(checkConnection()),
        segmentsStorage: segments,
        assetsStorage: assets,
        log: (message) => logger.log(message),
      },
      own,
    );
}

function companyOf(app: App): FilmCompany {
  const own = new FilmCompany({ playing: app.playing, now: () => performance.now(), mayMeet: mayMeetOf(app) });
  // Others would wait half a minute for who has closed the page
  addEventListener("pagehide", () => own.leave());
  return own;
}

/** Tells whether other viewers may see this device, as things stand then. */
export function mayMeetOf(app: Pick<App, "api" | "sdk" | "shell">): () => boolean {
  const mode = torModeOf(app);
  return () => {
    const isHidden = mode() === "always" || mode() === "unknown";
    return Engine.isSupported() && !isHidden && app.sdk.usersettings.meta.videop2p.value === true;
  };
}

/** Milliseconds between two questions to the desktop's own Tor, which says how it is set only when it is asked for a road. */
const PACE = 2000;

/** Viewers meet by lines that can't go through Tor. */
function torModeOf({ api, shell }: Pick<App, "api" | "shell">): () => TorMode {
  const { channels, plugins } = shell;
  const desktop = channels && new DesktopTor(api, channels);
  const tor = plugins.tor ?? desktop;
  let [asked, mode] = [-Infinity, "never" as TorMode];
  return () => {
    if (desktop && performance.now() > asked + PACE) {
      asked = performance.now();
      void desktop.isUseWithTor(location.href).catch(() => {});
    }
    // While another proxy stands in for the desktop's own, that one's setting holds
    if (tor && (!desktop || api.get.current()?.direct)) mode = torMode(tor);
    return mode;
  };
}
