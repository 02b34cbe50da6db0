/** Apps may fill the screen without asking. Nothing of ours stands unseen below them, and what they uncover takes no press that was meant for them. */
import type { Scope } from "../base/scope";
import { holdPresses } from "../ui/deliberate";
import type { AppFrame } from "./frames";

export async function leaveFullScreen(): Promise<void> {
  if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
}

/**
 * Ends an app's full screen when a window covers the app, and ignores hasty presses after each full screen. Otherwise
 * an app could hide our windows, or let one appear under the finger.
 */
export function heedFullScreen(frames: ReadonlySet<AppFrame>, scope: Scope): void {
  /** The app that fills the screen, also when a frame inside it does: the page only sees the app's own frame. */
  let filling: AppFrame | undefined;
  const giveWay = () => {
    if (filling?.isCovered && !filling.isResting) void leaveFullScreen();
  };
  const covers = new MutationObserver(giveWay);
  scope.own(() => covers.disconnect());
  scope.listen(document, "fullscreenchange", () => {
    if (filling) holdPresses();
    filling = [...frames].find(({ element }) => element === document.fullscreenElement);
    if (filling) covers.observe(document, { subtree: true, attributeFilter: ["inert"] });
    else covers.disconnect();
    giveWay();
  });
}
