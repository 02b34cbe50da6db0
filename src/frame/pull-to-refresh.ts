/**
 * Pull to refresh: at the top of the page a finger pulls the content down, and what is on the screen is loaded anew. The
 * application offers it as `mobile.reload`; whoever covers the page or scrolls it takes the gesture away meanwhile.
 */
import { isTablet } from "../page/device";
import type { Application } from "./application";
import type { Pull } from "./pull";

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

export class PullToRefresh {
  readonly #host: RefreshHost;
  #pull: Pull | undefined;
  #isWanted = false;

  constructor(host: RefreshHost) {
    this.#host = host;
  }

  /** Only on touch devices, and not while a mini-app fills the page. */
  readonly initparallax = (): void => {
    if (!isTablet() || document.documentElement.classList.contains("allcontent_application")) return;
    if (this.#isWanted || this.#pull?.isReloading) return;
    this.#isWanted = true;
    // The gesture's code couldn't be loaded: the next call tries again
    this.#follow().catch(() => (this.#isWanted = false));
  };

  /** The gesture's code comes late, as nobody pulls before there is something to read. */
  async #follow(): Promise<void> {
    const late = await import("./pull");
    if (this.#isWanted && !this.#pull) this.#pull = new late.Pull(this.#host);
  }

  readonly destroyparallax = (): void => {
    if (this.#pull?.isReloading) return;
    this.#isWanted = false;
    this.#pull?.end();
    this.#pull = undefined;
  };

  /** Looks by itself whether the page can be pulled. */
  readonly initdestroyparallaxAuto = (): void => {
    if (this.#host.lastScrollTop() <= 0 && !this.#host.hasWindows()) this.initparallax();
    else this.destroyparallax();
  };
}
