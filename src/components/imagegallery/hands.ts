/**
 * What fingers, mouse and wheel do to the shown picture: they enlarge it, move it about, go on to the next one, or let
 * go of it all with a swipe upward or downward.
 */
import type { Scope } from "../../base/scope";
import type { Size } from "../../ui/picture-sizes";
import { HOME, isScale, partOf, scaled, within, type Place, type Point } from "./enlarging";

export interface HandsHost {
  /** The element around the picture. What doesn't fit into it can't be seen. */
  readonly frame: HTMLElement;
  /** The picture that is shown, once it has loaded. */
  picture(): HTMLElement | undefined;
  /** Shows the picture before (-1) or after (1). */
  step(by: -1 | 1): void;
  close(): void;
}

/** Pixels within which a finger only trembles. */
const TREMBLING = 10;
/** Pixels per millisecond: the speed of a swipe, over the last moment before the finger is lifted. */
const SWIPE = 0.3;
const MOMENT = 100;
const DOUBLE_TAP = 300;
/** Milliseconds after a pinch in which the finger that is lifted last must not move the picture. */
const AFTER_PINCH = 200;
/** How far a wheel has to turn for one step. A notch is more than that; a touchpad sends many small turns. */
const NOTCH = 40;
const ENLARGED = 3;

interface Sample extends Point {
  readonly time: number;
}

/** What the fingers on the picture do together, and where the picture was before. */
type Gesture =
  | { readonly is: "pan"; readonly from: Sample; readonly start: Place }
  | { readonly is: "pinch"; readonly apart: number; readonly about: Point; readonly start: Place };

export class Hands {
  readonly #host: HandsHost;
  readonly #fingers = new Map<number, Point>();
  #place = HOME;
  #gesture: Gesture | undefined;
  /** The last positions of a finger that moves the picture. */
  #trail: readonly Sample[] = [];
  #hasMoved = false;
  #pinched = -Infinity;
  #tapped: Sample | undefined;
  #turned = 0;

  constructor(host: HandsHost, scope: Scope) {
    this.#host = host;
    const { frame } = host;
    scope.listen(frame, "pointerdown", (event) => this.#press(event));
    // On the whole page: the finger may leave the picture, or the picture may go from under the finger
    scope.listen(window, "pointermove", (event) => this.#move(event));
    scope.listen(window, "pointerup", (event) => this.#lift(event, true));
    scope.listen(window, "pointercancel", (event) => this.#lift(event, false));
    scope.listen(frame, "wheel", (event) => this.#turn(event), { passive: false });
    scope.listen(frame, "dragstart", (event) => event.preventDefault());
    // The end of a drag is no press
    scope.listen(frame, "click", (event) => this.#hasMoved && event.stopImmediatePropagation(), { capture: true });
  }

  /** Another picture is shown; it begins as a whole. */
  reset(): void {
    this.#gesture = undefined;
    this.#show(HOME);
  }

  /** Keeps the picture in its frame, also when that has got another size. */
  settle(): void {
    this.#show(this.#held(this.#place));
  }

  /** Enlarges the picture by a step or makes it smaller, about its middle unless told otherwise. */
  enlarge(by: -1 | 1, about: Point = { x: 0, y: 0 }): void {
    const z = this.#place.z + by;
    if (isScale(z)) this.#show(this.#held(scaled(this.#place, z, about, this.#size)));
  }

  get #size(): Size {
    const picture = this.#host.picture();
    return { width: picture?.offsetWidth ?? 0, height: picture?.offsetHeight ?? 0 };
  }

  get #room(): Size {
    const { clientWidth: width, clientHeight: height } = this.#host.frame;
    return { width, height };
  }

  #held(place: Place): Place {
    return within(place, this.#size, this.#room);
  }

  // ---------- Fingers and mouse ----------

  #press(event: PointerEvent): void {
    if (event.button !== 0 || (event.target as Element).closest("button")) return;
    this.#fingers.set(event.pointerId, at(event));
    if (this.#fingers.size === 1) this.#hasMoved = false;
    this.#begin(event.timeStamp);
  }

  /** The number of fingers has changed: what they do now starts from where the picture is. */
  #begin(time: number): void {
    const [first, second] = this.#fingers.values();
    const picture = this.#host.picture();
    this.#trail = [];
    if (first && second && picture) {
      const about = partOf(picture.getBoundingClientRect(), middle(first, second));
      this.#gesture = { is: "pinch", apart: distance(first, second), about, start: this.#place };
      this.#hasMoved = true;
    } else this.#gesture = first && { is: "pan", from: { ...first, time }, start: this.#place };
  }

  #move(event: PointerEvent): void {
    if (!this.#fingers.has(event.pointerId)) return;
    this.#fingers.set(event.pointerId, at(event));
    const gesture = this.#gesture;
    const time = event.timeStamp;
    if (gesture?.is === "pinch") this.#pinch(gesture);
    else if (time - this.#pinched < AFTER_PINCH) this.#begin(time);
    else if (gesture) this.#pan(gesture, { ...at(event), time });
  }

  #pinch({ apart, about, start }: Gesture & { is: "pinch" }): void {
    const [first, second] = this.#fingers.values();
    if (!first || !second || apart === 0) return;
    const z = (start.z * distance(first, second)) / apart;
    if (isScale(z)) this.#show(this.#held(scaled(start, z, about, this.#size)), true);
  }

  #pan({ from, start }: Gesture & { is: "pan" }, now: Sample): void {
    this.#trail = [...this.#trail.filter(({ time }) => now.time - time < MOMENT), now];
    if (distance(from, now) > TREMBLING) this.#hasMoved = true;
    this.#show({ x: start.x + now.x - from.x, y: start.y + now.y - from.y, z: start.z }, true);
  }

  #lift(event: PointerEvent, isMeant: boolean): void {
    if (!this.#fingers.delete(event.pointerId)) return;
    const gesture = this.#gesture;
    const trail = this.#trail;
    if (gesture?.is === "pinch") this.#pinched = event.timeStamp;
    this.#begin(event.timeStamp);
    if (gesture?.is !== "pan") return;
    const now = { ...at(event), time: event.timeStamp };
    const fits = this.#fits;
    this.settle();
    if (!isMeant) return;
    if (this.#hasMoved) this.#swipe(gesture.from, trail[0] ?? gesture.from, now, fits);
    else if (event.pointerType !== "mouse" || event.target === this.#host.picture()) this.#tap(now);
  }

  /**
   * Whether the picture fits into its frame, in width and in height. Only then a swipe that way doesn't move the
   * picture.
   */
  get #fits(): { readonly across: boolean; readonly along: boolean } {
    const { width, height } = this.#size;
    const room = this.#room;
    const { z } = this.#place;
    return { across: width * z <= room.width + 1, along: height * z <= room.height + 1 };
  }

  #swipe(start: Point, before: Sample, now: Sample, fits: { across: boolean; along: boolean }): void {
    const [x, y] = [now.x - start.x, now.y - start.y];
    const isAcross = Math.abs(x) > Math.abs(y);
    const gone = isAcross ? x : y;
    const speed = (isAcross ? now.x - before.x : now.y - before.y) / Math.max(1, now.time - before.time);
    const room = isAcross ? this.#room.width : this.#room.height;
    // A swipe is quick, or slow but far. One that goes back at the end doesn't count
    const isSwipe = Math.abs(speed) > SWIPE ? speed * gone > 0 : Math.abs(gone) > room / 3;
    if (!isSwipe) return;
    if (isAcross && fits.across) this.#host.step(gone < 0 ? 1 : -1);
    if (!isAcross && fits.along) this.#host.close();
  }

  #tap(now: Sample): void {
    const before = this.#tapped;
    const isDouble = before && now.time - before.time < DOUBLE_TAP && distance(before, now) < 3 * TREMBLING;
    this.#tapped = isDouble ? undefined : now;
    const picture = this.#host.picture();
    if (!isDouble || !picture) return;
    const about = partOf(picture.getBoundingClientRect(), now);
    const z = this.#place.z > 1 ? 1 : ENLARGED;
    this.#show(this.#held(scaled(this.#place, z, about, this.#size)));
  }

  // ---------- Wheel ----------

  #turn(event: WheelEvent): void {
    // Otherwise the browser would enlarge the whole page
    event.preventDefault();
    const picture = this.#host.picture();
    if (!picture || event.target !== picture) return;
    const turned = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? event.deltaY : Math.sign(event.deltaY) * NOTCH;
    this.#turned = turned * this.#turned < 0 ? turned : this.#turned + turned;
    if (Math.abs(this.#turned) < NOTCH) return;
    this.#turned = 0;
    this.enlarge(turned > 0 ? -1 : 1, partOf(picture.getBoundingClientRect(), at(event)));
  }

  // ---------- The picture ----------

  /**
   * Puts the picture in its place. While a finger holds it, it follows at once, otherwise it glides. Its neighbours
   * come along if it fits.
   */
  #show(place: Place, isHeld = false): void {
    this.#place = place;
    const { frame } = this.#host;
    const picture = this.#host.picture();
    const isFree = this.#fits.across;
    frame.classList.toggle("gallery-held", isHeld);
    frame.style.setProperty("--along", `${isFree ? place.x : 0}px`);
    if (picture) picture.style.transform = `translate(${isFree ? 0 : place.x}px, ${place.y}px) scale(${place.z})`;
  }
}

function at({ clientX: x, clientY: y }: MouseEvent): Point {
  return { x, y };
}

function middle(a: Point, b: Point): Point {
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 };
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}
