/** The bar of a video's download, below its post: on the post's own screen and in feeds. */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { pShare } from "../../payloads/shown-post";
import { html, icon } from "../../ui/html";
import { draw } from "../../ui/insert";
import { LoadingBar } from "../../ui/loading-bar";
import { saveVideo } from "./saving-posts";
import "./saving-bar.css";

/** Milliseconds between two looks at a download. */
const LOOK = 500;

/** How much of a video has been saved. A press stops it where it can go on later. */
export function showSaving(
  { app, e, sdk }: Pick<Screen, "app" | "e" | "sdk">,
  post: pShare,
  place: HTMLElement,
  scope: Scope,
): void {
  const { localshares: saved } = sdk;
  const { txid } = post;
  const button = document.createElement("button");
  button.className = "loading-bar";
  const bar = new LoadingBar(button, scope);
  bar.listenStateChange(({ stopped }) => {
    void (stopped ? saved.pause(txid) : saveVideo(app, post)).catch(reportError);
  });
  const look = async () => {
    const [state, done, canPause] = await Promise.all([
      saved.status(txid),
      saved.videoDlProgress(txid),
      saved.canPause(),
      // Whoever comes by the post's address may be here before its words
      app.localization.more("interface").catch(() => {}),
    ]);
    if (scope.closed) return;
    button.ariaLabel = e("downloadingVideo");
    const isRunning = state === "saving";
    if (isRunning) bar.setLoading();
    if (done !== undefined) bar.setValue(done * 100);
    if (!isRunning) bar.setPaused();
    button.disabled = !canPause;
    const sign = icon(!canPause ? "download-simple" : isRunning ? "pause" : "play", "small");
    const shown = html`<div class="card post-saving">
      <p class="row note">${sign}${e("downloadingVideo")}</p>
      ${button}
    </div>`;
    draw(place, isRunning || state === "paused" ? shown : html``);
  };
  scope.hear(saved.changed, (changed) => {
    if (changed === txid) void look().catch(reportError);
  });
  scope.interval(() => {
    if (button.isConnected && !bar.stopped) void look().catch(reportError);
  }, LOOK);
  void look().catch(() => {});
}
