/** `platform.effects`: stars, hearts and flames over the page. One plays at a time; who has switched animations off sees none. */
import type { Application } from "../../frame/application";
import type { Corner, EffectName, Look } from "../../ui/effects/particles";
import { play, type Burst } from "../../ui/effects/play";

type App = Pick<Application, "el" | "mobileview" | "sdk">;

/** In pixels of the page. */
interface Place {
  readonly top: number;
  readonly left: number;
  readonly width: number;
  readonly height: number;
}

const AMBER = [38, 100, 50] as const;
/** By how many stars somebody gave; more are amber. */
const STARS: Readonly<Record<number, Look["color"]>> = { 1: [352, 100, 50], 2: [8, 100, 50], 3: [0, 0, 80] };
const DONATION = [0, 85, 53] as const;
const SUBSCRIPTION = [14, 100, 50] as const;
/** The box over the star that was pressed. */
const OVER_STAR = { width: 200, height: 300, below: 15 };

export class Effects {
  readonly #app: App;
  #isPlaying = false;

  constructor(app: App) {
    this.#app = app;
  }

  /** Over the stars of a post that the person has just rated. Like the others it settles when it has ended, or didn't play. */
  async commentstars(post: Element, value: number): Promise<void> {
    const row = post.querySelector(".stars")?.getBoundingClientRect();
    if (!row) return;
    const { width, height, below } = OVER_STAR;
    const left = row.left + scrollX + (row.width * (value - 1)) / 5;
    const top = row.top + scrollY + below - height;
    const burst = { color: STARS[value] ?? AMBER, opacity: 0.8, scatter: 20, duration: 900 };
    await this.#make({ left, top, width, height }, "stars", burst);
  }

  /** Somebody has sent coins. */
  donatehearts(): Promise<void> {
    return this.#overAll("hearts", DONATION);
  }

  /** Somebody pays to read what the person writes. */
  paidsubscription(): Promise<void> {
    return this.#overAll("fire", SUBSCRIPTION);
  }

  #overAll(name: EffectName, color: Look["color"]): Promise<void> {
    const { mobileview } = this.#app;
    const from: Corner = mobileview ? { x: "center", y: "top" } : { x: "left", y: "bottom" };
    const to: Corner = mobileview ? { x: "right", y: "bottom" } : { x: "center", y: "center" };
    const window = { top: scrollY, left: scrollX, width: innerWidth, height: innerHeight };
    const duration = mobileview ? 1400 : 1800;
    return this.#make(window, name, { color, opacity: 0.9, scatter: 150, duration, size: 20, from, to });
  }

  async #make({ top, left, width, height }: Place, name: EffectName, burst: Burst): Promise<void> {
    const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
    if (this.#isPlaying || isCalm || !this.#app.sdk.usersettings.meta.useanimations.value) return;
    this.#isPlaying = true;
    const el = document.createElement("div");
    el.className = "effect";
    el.ariaHidden = "true";
    el.style.cssText = `position: absolute; pointer-events: none; z-index: 10000; overflow: hidden;
      top: ${top}px; left: ${left}px; width: ${width}px; height: ${height}px`;
    document.body.append(el);
    try {
      await play(el, name, burst);
    } finally {
      el.remove();
      this.#isPlaying = false;
    }
  }
}
