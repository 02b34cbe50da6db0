/** A finger on a page opened with `touch`: real touches, so that the browser scrolls, zooms and taps as it does on phones. */
import type { CDPSession, Page } from "playwright-core";

export class Finger {
  readonly #page: Page;
  #session: CDPSession | undefined;
  #x = 0;
  #y = 0;

  constructor(page: Page) {
    this.#page = page;
  }

  /** Touches an element in its middle, or so many pixels beside it. */
  async press(selector: string, beside: { x?: number; y?: number } = {}): Promise<void> {
    const box = await this.#page.locator(selector).boundingBox();
    if (!box) throw new Error(`${selector} is not to be seen`);
    this.#x = box.x + box.width / 2 + (beside.x ?? 0);
    this.#y = box.y + box.height / 2 + (beside.y ?? 0);
    await this.#send("touchStart");
  }

  /** Moves on by so many pixels, in steps of a frame each. */
  async move(x: number, y: number, steps = 4): Promise<void> {
    for (let step = 0; step < steps; step++) {
      this.#x += x / steps;
      this.#y += y / steps;
      await this.#send("touchMove");
      await this.#page.evaluate(() => new Promise(requestAnimationFrame));
    }
  }

  async lift(): Promise<void> {
    await this.#send("touchEnd");
  }

  /** The system takes the touch away, as for a call. */
  async lose(): Promise<void> {
    await this.#send("touchCancel");
  }

  async #send(type: "touchStart" | "touchMove" | "touchEnd" | "touchCancel"): Promise<void> {
    this.#session ??= await this.#page.context().newCDPSession(this.#page);
    const touchPoints = type === "touchStart" || type === "touchMove" ? [{ x: this.#x, y: this.#y }] : [];
    await this.#session.send("Input.dispatchTouchEvent", { type, touchPoints });
  }
}
