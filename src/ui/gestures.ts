/**
 * Drags and swipes with a finger. `SwipeParallaxNew` lets an element follow the finger and acts when it went far enough:
 * sheets, notes, the page that is pulled to refresh. `swipedetect` only tells quick swipes.
 */
import { Scope } from "../base/scope";
import { isios } from "../page/system";
import { throttle } from "../page/pace";
import { rifticker } from "../page/ticker";

export type Way = "up" | "down" | "left" | "right";

export interface SwipeDirection {
  /** Pixels before the element begins to follow; 30 unless told otherwise. */
  readonly trueshold?: number;
  /** Pixels that a drag has to exceed to count. */
  readonly distance?: number;
  /** The action does not wait until the finger is lifted. */
  readonly endmove?: boolean;
  clbk(): void;
  /** How far the finger has gone, for whatever else moves along; 0 when the element is back in its place. */
  positionclbk?(distance: number, event?: TouchEvent): void;
  /** Answers false where the finger belongs to something else. Asked again all along the drag. */
  constraints?(event: TouchEvent): boolean;
  /** Where the element stands before the finger moves it, in pixels. */
  basevalue?(): number;
}

export interface SwipeOptions {
  /** Where fingers are watched. */
  readonly el: HTMLElement;
  /** What moves, if that is another element. */
  readonly transformel?: HTMLElement;
  readonly directions: Readonly<Partial<Record<Way, SwipeDirection>>>;
}

/** Before so many pixels a finger has no direction yet; browsers wait longer with their own scrolling. */
const AIM = 5;
/** Pixels that a finger has to go before it is lifted, unless the direction asks for less (`distance`). */
const SWIPE = 50;
/** Milliseconds from one step of the element to the next, except on iOS, where it takes every one at once. */
const STEP = 50;

interface Motion {
  readonly duration: number;
  readonly easing?: string;
}

/**
 * How the element returns once its action runs. A sheet that leaves has begun to move too, with the same calm motion of the
 * kit: so it goes on from under the finger and does not jump back first.
 */
const RETURN: Motion = { duration: 220, easing: "cubic-bezier(0.2, 0.8, 0.2, 1)" };

interface Finger {
  readonly id: number;
  readonly x: number;
  readonly y: number;
  readonly scope: Scope;
}

interface Drag {
  readonly way: Way;
  readonly rules: SwipeDirection;
  readonly releasePage: () => void;
  distance: number;
  event: TouchEvent;
}

export class SwipeParallaxNew {
  readonly #options: SwipeOptions;
  readonly #scope = new Scope();
  readonly #step: Motion;
  readonly #follow: () => void;
  #finger: Finger | undefined;
  #drag: Drag | undefined;
  /** Where the element was last sent. */
  #place = "";

  constructor(options: SwipeOptions) {
    this.#options = options;
    const ios = isios();
    this.#step = { duration: ios ? 0 : STEP };
    this.#follow = ios ? this.#advance : throttle(this.#advance, STEP, this.#scope);
  }

  init(): this {
    const { el } = this.#options;
    this.#scope.listen(el, "touchstart", this.#touch, { passive: true });
    // Not passive: the browser must not scroll with a finger that drags
    this.#scope.listen(el, "touchmove", this.#move, { passive: false });
    return this;
  }

  /** Puts the element back into its place. */
  clear(): void {
    this.#putBack(this.#step);
  }

  destroy(): void {
    this.#scope.close();
    this.#send("", RETURN);
  }

  readonly #touch = (event: TouchEvent): void => {
    if (this.#drag) return;
    this.#forgetFinger();
    const [touch] = event.changedTouches;
    if (!touch) return;
    const scope = this.#scope.child();
    this.#finger = { id: touch.identifier, x: touch.clientX, y: touch.clientY, scope };
    // On the touched element itself: if it leaves the page meanwhile, nobody else hears of its touch
    scope.listen(touch.target, "touchend", this.#lift);
    scope.listen(touch.target, "touchcancel", this.#lift);
  };

  readonly #move = (event: TouchEvent): void => {
    // Two fingers zoom
    if (!this.#drag && event.touches.length > 1) this.#forgetFinger();
    const touch = this.#touchOf(event);
    if (!touch || !this.#finger) return;
    const x = touch.clientX - this.#finger.x;
    const y = touch.clientY - this.#finger.y;
    const sideways = Math.abs(x) > Math.abs(y);
    const way = sideways ? (x < 0 ? "left" : "right") : y < 0 ? "up" : "down";
    const distance = Math.abs(sideways ? x : y);

    if (this.#drag && this.#drag.way !== way) this.#end(false);
    this.#drag ??= this.#begin(way, distance, event);
    if (!this.#drag) return;
    prevent(event);
    event.stopPropagation();
    Object.assign(this.#drag, { distance, event });
    this.#follow();
  };

  readonly #lift = (event: Event): void => {
    const touchEvent = event as TouchEvent;
    if (!this.#touchOf(touchEvent)) return;
    this.#forgetFinger();
    this.#end(event.type === "touchend" && this.#drag !== undefined && this.#drag.distance >= SWIPE);
  };

  #begin(way: Way, distance: number, event: TouchEvent): Drag | undefined {
    const rules = this.#options.directions[way];
    // Once the browser scrolls with a finger, its moves can't be cancelled and the finger is not ours
    if (!rules || distance < AIM || !event.cancelable) return undefined;
    if (scrolls(event.target, this.#options.el, way) || rules.constraints?.(event) === false) return undefined;
    const releasePage = this.#scope.listen(document, "touchmove", prevent, { passive: false, capture: true });
    return { way, rules, releasePage, distance, event };
  }

  /** The element takes a step after the finger. */
  readonly #advance = (): void => {
    if (!this.#drag) return;
    const { way, rules, distance, event } = this.#drag;
    if (rules.constraints?.(event) === false) return this.#finish(false);
    // An element that follows the finger also follows it back, below the threshold
    if (this.#place === "" && distance <= threshold(rules)) return;
    rules.positionclbk?.(distance, event);
    const away = way === "left" || way === "up" ? -distance : distance;
    const shift = Math.round(away + (rules.basevalue?.() ?? 0));
    this.#send(isSideways(way) ? `translate3d(${shift}px, 0, 0)` : `translate3d(0, ${shift}px, 0)`, this.#step);
    if (!rules.endmove || !goesFar(rules, distance)) return;
    this.#forgetFinger();
    this.#finish(true);
  };

  #end(swiped: boolean): void {
    if (!this.#drag) return;
    const { rules, distance } = this.#drag;
    const counts = swiped || (rules.distance ?? SWIPE) < SWIPE;
    this.#finish(counts && goesFar(rules, distance));
  }

  #finish(acts: boolean): void {
    const drag = this.#drag;
    this.#drag = undefined;
    drag?.releasePage();
    try {
      if (acts) drag?.rules.clbk();
    } finally {
      this.#putBack(acts ? RETURN : this.#step);
    }
  }

  #putBack(motion: Motion): void {
    if (this.#place === "") return;
    this.#send("", motion);
    for (const rules of Object.values(this.#options.directions)) rules.positionclbk?.(0);
  }

  #send(place: string, motion: Motion): void {
    if (place === this.#place) return;
    const before = this.#place || "none";
    this.#place = place;
    const el = this.#options.transformel ?? this.#options.el;
    const still =
      motion.duration === 0 || (motion === RETURN && matchMedia("(prefers-reduced-motion: reduce)").matches);
    rifticker.add(() => {
      el.style.transform = place;
      // An animation leaves the element's own transitions alone
      if (!still) el.animate([{ transform: before, offset: 0 }], { ...motion });
    });
  }

  #touchOf(event: TouchEvent): Touch | undefined {
    return [...event.changedTouches].find(({ identifier }) => identifier === this.#finger?.id);
  }

  #forgetFinger(): void {
    this.#finger?.scope.close();
    this.#finger = undefined;
  }
}

/** Something under the finger can still be scrolled its way. */
function scrolls(target: EventTarget | null, el: Element, way: Way): boolean {
  for (let area = target instanceof Element ? target : null; area; area = area.parentElement) {
    if (roomFor(way, area) > 1) {
      const { overflowX, overflowY } = getComputedStyle(area);
      if (/auto|scroll/.test(isSideways(way) ? overflowX : overflowY)) return true;
    }
    if (area === el) break;
  }
  return false;
}

function roomFor(way: Way, area: Element): number {
  if (way === "down") return area.scrollTop;
  if (way === "right") return area.scrollLeft;
  if (way === "up") return area.scrollHeight - area.clientHeight - area.scrollTop;
  return area.scrollWidth - area.clientWidth - area.scrollLeft;
}

function isSideways(way: Way): boolean {
  return way === "left" || way === "right";
}

function threshold({ trueshold }: SwipeDirection): number {
  return trueshold || 30;
}

function goesFar(rules: SwipeDirection, distance: number): boolean {
  return distance > Math.max(threshold(rules), rules.distance ?? 0);
}

function prevent(event: Event): void {
  if (event.cancelable) event.preventDefault();
}

/** Tells at the end of every touch which way it swiped: "none" unless it was quick, long and straight. */
export function swipedetect(
  element: HTMLElement,
  callback: (way: Way | "none", x: number, y: number, milliseconds: number) => void,
): void {
  let start = { x: 0, y: 0, time: 0 };
  const passive = { passive: true };
  element.addEventListener("touchstart", (event) => (start = momentOf(event)), passive);
  element.addEventListener(
    "touchend",
    (event) => {
      const end = momentOf(event);
      const [x, y, milliseconds] = [end.x - start.x, end.y - start.y, end.time - start.time];
      callback(swipe(x, y, milliseconds), x, y, milliseconds);
    },
    passive,
  );
}

function momentOf({ changedTouches: [touch], timeStamp }: TouchEvent) {
  return { x: touch?.pageX ?? 0, y: touch?.pageY ?? 0, time: timeStamp };
}

function swipe(x: number, y: number, milliseconds: number): Way | "none" {
  if (milliseconds > 300) return "none";
  if (Math.abs(x) >= 150 && Math.abs(y) <= 100) return x < 0 ? "left" : "right";
  if (Math.abs(y) >= 150 && Math.abs(x) <= 100) return y < 0 ? "up" : "down";
  return "none";
}
