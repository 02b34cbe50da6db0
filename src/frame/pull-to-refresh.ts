/**
 * Pull to refresh: at the top of the page a finger pulls the content down, and what is on the screen is loaded anew. The
 * application offers it as `mobile.reload`; whoever covers the page or scrolls it takes the gesture away meanwhile.
 */
import { easeOutQuint } from "../base/easing";
import { waitPromise } from "../base/wait";
import { isTablet } from "../page/device";
import { rifticker } from "../page/ticker";
import type { SwipeParallaxNew } from "../ui/gestures";
import type { Application } from "./application";

type Services = "el" | "modules" | "widgets" | "zsdk" | "sdk" | "user" | "Actions";

export interface RefreshHost extends Pick<Application, Services> {
  /** Absent at the very start. */
  readonly platform: Application["platform"] | undefined;
  /** The page's last known scroll position. */
  lastScrollTop(): number;
  hasWindows(): boolean;
  /** Opens the current screen anew, if there is one. */
  restart(): Promise<unknown> | undefined;
}

/** Content with gestures of its own. */
const ELSEWHERE = '[class*="noswipepnt"], [class*="fullScreenVideo"]';
/** A restart of the platform that takes longer does not keep people from pulling again. */
const LONGEST_START = 30_000;

export class PullToRefresh {
  readonly #host: RefreshHost;
  #parallax: SwipeParallaxNew | undefined;
  #isWanted = false;
  #reloading = false;

  constructor(host: RefreshHost) {
    this.#host = host;
  }

  /** Only on touch devices, and not while a mini-app fills the page. */
  readonly initparallax = (): void => {
    if (!isTablet() || document.documentElement.classList.contains("allcontent_application")) return;
    if (this.#isWanted || this.#reloading) return;
    this.#isWanted = true;
    // The next one who asks tries again
    this.#follow().catch(() => (this.#isWanted = false));
  };

  /** Nobody pulls before there is something to read. */
  async #follow(): Promise<void> {
    const { SwipeParallaxNew: Parallax } = await import("../ui/gestures");
    if (!this.#isWanted || this.#parallax) return;
    this.#parallax = new Parallax({
      el: this.#host.el.content,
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

  readonly destroyparallax = (): void => {
    if (this.#reloading) return;
    this.#isWanted = false;
    this.#parallax?.clear();
    this.#parallax?.destroy();
    this.#parallax = undefined;
  };

  /** Looks by itself whether the page can be pulled. */
  readonly initdestroyparallaxAuto = (): void => {
    if (this.#host.lastScrollTop() <= 0 && !this.#host.hasWindows()) this.initparallax();
    else this.destroyparallax();
  };

  readonly #allows = ({ target }: Event): boolean => {
    const { platform } = this.#host;
    if (!platform || platform.preparingUser || this.#reloading) return false;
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
    this.#reloading = true;
    try {
      this.#showPull(0);
      zsdk.clearStorageAndObjects();
      zsdk.clearIdCacheAll();
      quietly(sdk.recommendations.init());
      widgets.globalpreloader(true);
      await Promise.allSettled([sdk.ustate.me(), sdk.user.get(), sdk.usersettings.init()]);
      for (const module of modules.values()) module.willreload();
      await waitPromise(100);
      // The restart opens the screen, too
      if (platform?.loadingWithErrors) await Promise.race([platform.appstate(), waitPromise(LONGEST_START)]);
      else {
        quietly(this.#refreshAccount());
        quietly(this.#host.restart());
      }
      await waitPromise(200);
    } finally {
      widgets.globalpreloader(false);
      this.#reloading = false;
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

/** Whoever does the work tells its failures. */
function quietly(work: Promise<unknown> | undefined): void {
  work?.catch(() => {});
}
