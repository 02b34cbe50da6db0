/** Puts the lock and its cover together, once for each page. */
import type { Application } from "../../../frame/application";
import { PinLockScreen } from "./cover";
import { PinLock, type PinLockHost } from "./pinlock";

export function openPinLock(app: Application & Omit<PinLockHost, "app">): PinLock {
  const { scope, playing } = app;
  const lock = new PinLock({ app, scope, playing, followOthers: () => app.followOthers() });
  const screen = new PinLockScreen(app, lock, playing, scope);
  lock.clbks.lock.set("screen", screen.show);
  lock.clbks.unlock.set("screen", screen.hide);
  lock.clbks.call.set("screen", screen.liftCall);
  lock.init();
  if (!lock.locked()) document.documentElement.classList.remove("pinlocked");
  return lock;
}
