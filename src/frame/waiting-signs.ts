/** What people see while navigation brings them a screen. Each sign stands until the answered function is called. */
import { Scope } from "../base/scope";
import { rifticker } from "../page/ticker";
import type { Widgets } from "../ui/widgets";

/** Milliseconds within which a window comes without a sign. */
const PATIENCE = 400;

/** Windows that take long show that something is on its way. */
export function showBusy(widgets: Pick<Widgets, "globalpreloader">): () => void {
  const waiting = new Scope();
  waiting.timeout(() => {
    widgets.globalpreloader(true);
    waiting.own(() => widgets.globalpreloader(false));
  }, PATIENCE);
  return () => waiting.close();
}

/** Dims the page that is about to go. */
export function dim(element: HTMLElement | undefined): () => void {
  const set = (isFading: boolean) => rifticker.add(() => element?.classList.toggle("fading", isFading));
  set(true);
  return () => set(false);
}
