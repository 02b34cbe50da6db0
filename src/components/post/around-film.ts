/** What belongs to a video's post alone: how many watch a live stream, and further videos below the window in which one was opened. */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import { otherVideos } from "../../platform/posts/other-videos";

const MINUTE = 60_000;
/** Milliseconds in which the video itself has the line. */
const FIRST = 1000;

/** Asks each minute until the stream ends; `changed` then gets nothing. */
export function countViewers(
  { sdk }: Pick<Screen, "sdk">,
  { url }: pShare,
  scope: Scope,
  changed: (viewers: number | undefined) => void,
): void {
  const life = scope.child();
  const look = async () => {
    if (document.hidden) return;
    await sdk.videos.info([url], true).catch(() => {});
    if (life.closed) return;
    const { isLive = false, viewers = 0 } = sdk.videos.storage.get(url)?.data ?? {};
    if (!isLive) life.close();
    changed(isLive ? viewers : undefined);
  };
  life.interval(() => void look(), MINUTE);
  void look();
}

export function showOthers(
  screen: Pick<Screen<"post">, "app" | "embed">,
  post: pShare,
  place: HTMLElement,
  scope: Scope,
  open: (txid: string) => void,
): void {
  const container = place.closest<HTMLElement>(".wndcontent");
  const options = otherVideos(screen.app, post, { open, startload: true, ...(container && { container }) });
  scope.timeout(() => void screen.embed("recommendations", place, options).catch(() => {}), FIRST);
}
