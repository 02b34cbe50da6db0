/** What a finger that pulls the page does: it brings a sign down, and far enough everything is loaded anew. Comes with the first page that can be pulled. */
import { easeOutQuint } from "../base/easing";
import { waitPromise } from "../base/wait";
import { rifticker } from "../page/ticker";
import { SwipeParallaxNew } from "../ui/gestures";
import type { RefreshHost } from "./pull-to-refresh";

/** Content with gestures of its own. */
const ELSEWHERE = '[class*="noswipepnt"], [class*="fullScreenVideo"]';
/** A restart of the platform that takes longer does not keep people from pulling again. */
const LONGEST_START = 30_000;

export class Pull {
  readonly #host: RefreshHost;
  readonly #parallax: SwipeParallaxNew;
  isReloading = false;

  constructor(host: RefreshHost) {
    this.#host = host;
    this.#parallax = new SwipeParallaxNew({
      el: host.el.content,
      directions: {
        down: {
          trueshold: 70,
          constraints: this.#allows,
          positionclbk: this.#showPull,
          clbk: () => void this.#reload().catch(reportError),
        },
      },
    }).init();
  }

  end(): void {
    this.#parallax.clear();
    this.#parallax.destroy();
  }

  readonly #allows = ({ target }: Event): boolean => {
    const { platform } = this.#host;
    if (!platform || platform.preparingUser || this.isReloading) return false;
    return this.#host.lastScrollTop() <= 0 && !(target instanceof Element && target.closest(ELSEWHERE));
  };

  readonly #showPull = (distance: number): void => {
    const { classList, style } = this.#host.el.topsmallpreloader;
    const pulled = distance >= 5;
    rifticker.add(() => {
      classList.toggle("show", pulled);
      style.transform = pulled ? `translate3d(0, ${100 * easeOutQuint(Math.min(distance / 200, 1))}%, 0)` : "";
    });
  };

  async #reload(): Promise<void> {
    const { zsdk, sdk, modules, widgets, platform } = this.#host;
    this.isReloading = true;
    try {
      this.#showPull(0);
      zsdk.clearStorageAndObjects();
      zsdk.clearIdCacheAll();
      quietly(sdk.recommendations.init());
      widgets.globalpreloader(true);
      await Promise.allSettled([sdk.ustate.me(), sdk.user.get(), sdk.usersettings.init()]);
      for (const module of modules.values()) module.willreload();
      await waitPromise(100);
      // The application's start had failed. `appstate` repeats it, which opens the screen, too
      if (platform?.loadingWithErrors) await Promise.race([platform.appstate(), waitPromise(LONGEST_START)]);
      else {
        quietly(this.#refreshAccount());
        quietly(this.#host.restart());
      }
      await waitPromise(200);
    } finally {
      widgets.globalpreloader(false);
      this.isReloading = false;
    }
  }

  async #refreshAccount(): Promise<void> {
    const { user, Actions, platform } = this.#host;
    if ((await user.isState()) === 0) return;
    const account = Actions.getCurrentAccount();
    quietly(account?.updateUnspents());
    account?.releaseCheckInAnotherSession();
    await platform?.ws.getMissed();
  }
}

/** Ignores a failure here, because whoever does the work reports it. */
function quietly(work: Promise<unknown> | undefined): void {
  work?.catch(() => {});
}
