/** What the start does only in the phone's shell, which has this file at hand. */
import { waitPromise } from "../base/wait";
import { torMode } from "../net/road";
import { isMobile } from "../page/device";
import { SystemPictureInPicture } from "../page/phone/picture-in-picture";
import type { CorvellaApplication } from "./application";
import { quietMoment } from "../platform/session/quiet-moment";
import { shouldOffer } from "../platform/session/update-offer";
import { registerWorker } from "./request-worker";

const UPDATE_DELAY = 10_000;

/** Before the first screen. */
export async function preparePhone(app: CorvellaApplication): Promise<void> {
  const { shell, mobile } = app;
  await shell.ready;
  const { classList } = document.documentElement;
  classList.add("phone-shell");
  if (!isMobile()) classList.add("tablet");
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
  void import("./worker-line").then(({ joinWorker }) => joinWorker(app, shell.plugins.tor), reportError);
  // Without the worker pictures would go past Tor
  if (torMode(shell.plugins.tor) === "always") await registerWorker(app);
  shell.plugins.keyboard?.disableScroll(false);
  const { background } = shell.plugins;
  background?.onActivate(() => background.keepWebViewRunning());
}

/** Outside the stores nobody else does. */
export function offerUpdates(app: CorvellaApplication): void {
  if (!app.meta.fromStore && !app.shell.ios)
    app.scope.timeout(() => void offerUpdate(app).catch(reportError), UPDATE_DELAY);
}

async function offerUpdate({ nav, deviceStorage, sdk }: CorvellaApplication): Promise<void> {
  // A store may look after it, whatever the build says
  if (!(await sdk.updates.needmanagecheck().catch(() => false))) return;
  const updateInfo = await sdk.updates.hasupdatecheck().catch(() => undefined);
  if (!updateInfo || !shouldOffer(updateInfo.version, deviceStorage)) return;
  // Whoever has opened something isn't through with it
  for (await quietMoment(); nav.hasWindows; await quietMoment()) await waitPromise(UPDATE_DELAY);
  await nav.api.load({ id: "updatenotifier", essenseData: { updateInfo }, inWnd: true }).catch(() => {});
}
