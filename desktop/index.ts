/** The desktop's privileged process, as both shells start it: it answers what a page can't do by itself. */
import type { PageChannels } from "../src/page/desktop-channels";
import { answerPage } from "./bridge";
import { serveFetches } from "./fetching";
import { serveOwnProxy } from "./own-proxy";
import { serveSaved } from "./saved";
import { obeyPage, type ComputerHost } from "./shell-obeying";
import { serveTranscoding } from "./transcoding";
import { serveUpdates, type ReleaseHost } from "./updates";

/** What the shell knows and does on this computer. One for all pages. */
export interface DesktopHost extends ComputerHost, ReleaseHost {
  /** The process's own; nobody else may write there. Each part has a folder of its own in it. */
  readonly folder: string;
  /** Somebody has chosen this file on a page. Pages reach no other one outside `folder`. */
  isChosen(path: string): boolean;
  /** The address of another proxy, which plays the one of this computer. */
  readonly ownProxy?: string | undefined;
}

/** Answers a page until the returned function is called. */
export function servePage(channels: PageChannels, host: DesktopHost): () => void {
  // What else the process does for a page is one more row, which answers how it ends
  const parts = [
    answerPage(channels, new Map([["autoLaunchIsEnabled", () => host.startsAtLogin()]])),
    obeyPage(channels, host),
    serveOwnProxy(channels, host.ownProxy),
    serveSaved(channels, host),
    serveTranscoding(channels, host),
    serveFetches(channels),
    serveUpdates(channels, host),
  ];
  return () => {
    for (const end of parts) end();
  };
}
