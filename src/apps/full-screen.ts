/** Apps may fill the screen without asking. Nothing of ours stands unseen below them, and what they uncover takes no press that was meant for them. */
import type { Scope } from "../base/scope";
import { holdPresses } from "../ui/deliberate";
import type { AppFrame } from "./frames";

export async function leaveFullScreen(): Promise<void> {
  if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
}

/** An app chooses the moments: it can take the screen while a window comes or stands, and let go of it under the finger. */
export function heedFullScreen(frames: ReadonlySet<AppFrame>, scope: Scope): void {
  /** Also where it is a frame inside the app: the page only knows of its own. */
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
