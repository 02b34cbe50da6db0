/** What people keep on their computer, for the page: it saves posts there, reads them and plays their films. */
import type { PageChannels } from "../src/page/desktop-channels";
import type { DesktopHost } from "./index";
import { initFsFetchBridge } from "./saved-film-reading";
import { VideoDownload } from "./saved-posts";

/** One for all pages of a shell: two of them may want the same post. */
const stores = new WeakMap<object, VideoDownload>();

export function serveSaved(channels: PageChannels, host: Pick<DesktopHost, "folder">): () => void {
  const store = stores.get(host) ?? new VideoDownload(host.folder);
  stores.set(host, store);
  const ends = [store.initHandlers(channels), initFsFetchBridge(channels, host.folder)];
  return () => {
    for (const end of ends) end();
  };
}
