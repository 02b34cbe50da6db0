/** What the start does only in the phone's shell, which has this file at hand. */
import { waitPromise } from "../base/wait";
import { torMode } from "../net/road";
import { isMobile, isTablet } from "../page/device";
import { getbaseorientation, ScreenOrientationLock } from "../page/phone/orientation";
import { SystemPictureInPicture } from "../page/phone/picture-in-picture";
import { SafeArea } from "../page/phone/safe-area";
import type { CorvellaApplication } from "./application";
import { quietMoment } from "../platform/session/quiet-moment";
import { shouldOffer } from "../platform/session/update-offer";
import { followKeyboard } from "./keyboard";

const UPDATE_DELAY = 10_000;

/** Before the first screen. */
export async function preparePhone(app: CorvellaApplication): Promise<void> {
  const { shell, mobile } = app;
  const orientation = getbaseorientation();
  await shell.ready;
  const { classList } = document.documentElement;
  classList.add("phone-shell");
  if (!isMobile()) classList.add("tablet");
  // Tablets turn as they like
  mobile.screen = new ScreenOrientationLock(shell, () => (isTablet() && !isMobile() ? undefined : orientation));
  mobile.screen.lock();
  shell.plugins.splash?.hide();
  await mobile.statusbar.initial();
  mobile.pip = new SystemPictureInPicture(shell, {
    changePip: () => app.platform.matrixchat.changePip(),
    restoreBars: () => mobile.statusbar.restore(),
  });
  mobile.pip.init();
  mobile.memory();
  void mobile.webviewchecker();
  const { tor } = shell.plugins;
  const joined = import("./worker-line").then(({ joinWorker }) => joinWorker(app, tor)).catch(reportError);
  if (torMode(tor) === "always") await joined;
  shell.plugins.keyboard?.disableScroll(false);
  const { background } = shell.plugins;
  background?.onActivate(() => background.keepWebViewRunning());
  followKeyboard(app);
  mobile.safeArea = new SafeArea(shell);
  mobile.safeArea.init();
}

/** Offers new versions to people whose application isn't from a store. */
export function offerUpdates(app: CorvellaApplication): void {
  if (!app.meta.fromStore && !app.shell.ios)
    app.scope.timeout(() => void offerUpdate(app).catch(reportError), UPDATE_DELAY);
}

async function offerUpdate({ nav, deviceStorage, sdk }: CorvellaApplication): Promise<void> {
  // The phone knows best whether a store has installed the application, whatever the build says
  if (!(await sdk.updates.needmanagecheck().catch(() => false))) return;
  const updateInfo = await sdk.updates.hasupdatecheck().catch(() => undefined);
  if (!updateInfo || !shouldOffer(updateInfo.version, deviceStorage)) return;
  // Not while a window is open: people aren't through with it
  for (await quietMoment(); nav.hasWindows; await quietMoment()) await waitPromise(UPDATE_DELAY);
  await nav.api.load({ id: "updatenotifier", essenseData: { updateInfo }, inWnd: true }).catch(() => {});
}
