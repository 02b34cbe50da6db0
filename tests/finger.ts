/** A finger on a page opened with `touch`: real touches, so that the browser scrolls, zooms and taps as it does on phones. */
import type { CDPSession, Locator, Page } from "playwright-core";

/** Milliseconds of a finger's step: a frame. */
const STEP = 16;

/** The next frame, also in a page whose clock stands still. */
async function frame(): Promise<void> {
  await document.documentElement.animate(null, 1).ready;
}

/** So many pixels from an element's middle. */
interface Beside {
  readonly x?: number;
  readonly y?: number;
}

export class Finger {
  readonly #page: Page;
  #session: CDPSession | undefined;
  #x = 0;
  #y = 0;
  /** When the page is told that a touch happened. A slow machine doesn't make the finger slow. */
  #time = 0;

  constructor(page: Page) {
    this.#page = page;
  }

  /** Touches an element in its middle, or beside it. Once this, a move or a lift has settled, the page has heard of it. */
  async press(selector: string, beside: Beside = {}): Promise<void> {
    await this.#aim(selector, beside);
    await this.#send("touchStart");
  }

  /** In one go: the browser takes a finger for resting by its own clock. */
  async tapTwice(selector: string, beside: Beside = {}): Promise<void> {
    await this.#aim(selector, beside);
    const touches = ["touchStart", "touchEnd", "touchStart", "touchEnd"] as const;
    await Promise.all(touches.map((touch) => this.#send(touch)));
  }

  /** Taps five times a second, and has done so since that time of the clock: the page hears of it late, as on a slow machine. */
  async drum(target: Locator, since: number, times = 8): Promise<void> {
    const box = await target.boundingBox();
    if (!box) throw new Error(`${target.toString()} is not to be seen`);
    [this.#x, this.#y] = [box.x + box.width / 2, box.y + box.height / 2];
    for (let tap = 0; tap < times; tap++) {
      this.#time = since + tap * 200;
      await this.#send("touchStart");
      await this.lift();
    }
  }

  /** Moves on by so many pixels, in steps of a frame each. */
  async move(x: number, y: number, steps = 4): Promise<void> {
    for (let step = 0; step < steps; step++) {
      this.#x += x / steps;
      this.#y += y / steps;
      await this.#send("touchMove");
    }
  }

  /**
   * The same where the browser scrolls by itself. It passes over what seems to have happened long before the frame that it draws, so this finger
   * is as slow as the machine.
   */
  async scroll(x: number, y: number, steps = 12): Promise<void> {
    for (let step = 0; step < steps; step++) {
      this.#time = Math.max(this.#time, Date.now());
      await this.move(x / steps, y / steps, 1);
    }
  }

  /** Stays where it is for so many milliseconds. */
  rest(milliseconds: number): void {
    this.#time += milliseconds;
  }

  async lift(): Promise<void> {
    await this.#send("touchEnd");
  }

  /** The system takes the touch away, as for a call. */
  async lose(): Promise<void> {
    await this.#send("touchCancel");
  }

  async #aim(selector: string, { x = 0, y = 0 }: Beside): Promise<void> {
    this.#session ??= await this.#page.context().newCDPSession(this.#page);
    const box = await this.#page.locator(selector).boundingBox();
    if (!box) throw new Error(`${selector} is not to be seen`);
    this.#x = box.x + box.width / 2 + x;
    this.#y = box.y + box.height / 2 + y;
    this.#time = Date.now();
  }

  async #send(type: "touchStart" | "touchMove" | "touchEnd" | "touchCancel"): Promise<void> {
    this.#session ??= await this.#page.context().newCDPSession(this.#page);
    const touchPoints = type === "touchStart" || type === "touchMove" ? [{ x: this.#x, y: this.#y }] : [];
    const timestamp = this.#time / 1000;
    this.#time += STEP;
    await this.#session.send("Input.dispatchTouchEvent", { type, touchPoints, timestamp });
    await this.#page.evaluate(frame);
  }
}
