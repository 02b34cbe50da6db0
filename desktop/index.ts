/** The desktop's privileged process, as both shells start it: it answers what a page can't do by itself. */
import type { PageChannels } from "../src/page/desktop-channels";
import { answerPage } from "./bridge";

/** What the shell knows and does on this computer. */
export interface DesktopHost {
  /** The application starts when somebody logs in. */
  startsAtLogin(): Promise<boolean>;
}

/** Answers a page until the returned function is called. */
export function servePage(channels: PageChannels, host: DesktopHost): () => void {
  // What else the process does for a page is one more row, which answers how it ends
  const parts = [answerPage(channels, new Map([["autoLaunchIsEnabled", () => host.startsAtLogin()]]))];
  return () => {
    for (const end of parts) end();
  };
}
