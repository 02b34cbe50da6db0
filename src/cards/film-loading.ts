/** Gives the loader of films what this page has: its stores, its relays, and the other viewers as far as the person wants them. */
import type { Application } from "../frame/application";
import { DesktopTor } from "../net/desktop-tor";
import { torMode, type TorMode } from "../net/road";
import { checkConnection } from "../page/system";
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

/** `bySelf`: the film has started without a press. */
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
  // Other viewers would wait half a minute for a device whose page has closed
  addEventListener("pagehide", () => own.leave());
  return own;
}

/** Answers a function that tells whether other viewers may see this device right now. */
export function mayMeetOf(app: Pick<App, "api" | "sdk" | "shell">): () => boolean {
  const mode = torModeOf(app);
  return () => {
    const isHidden = mode() === "always" || mode() === "unknown";
    return Engine.isSupported() && !isHidden && app.sdk.usersettings.meta.videop2p.value === true;
  };
}

/** Milliseconds between two questions to the desktop's own Tor, which says how it is set only when it is asked for a road. */
const PACE = 2000;

/**
 * Answers a function that tells how the person uses Tor. Viewers connect to each other in ways that can't go through
 * it.
 */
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
    // While another proxy stands in for the desktop's own one, the last known setting of the own one holds
    if (tor && (!desktop || api.get.current()?.direct)) mode = torMode(tor);
    return mode;
  };
}
