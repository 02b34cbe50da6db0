/**
 * The frames that speak for apps. A message counts only if it comes from the window of such a frame, at the origin that the page has opened
 * it with: other tabs of that origin, frames in posts and frames inside an app have none of its rights, whatever they say of themselves.
 */
import { Scope } from "../base/scope";
import { focused } from "../ui/focus";
import { heedFullScreen } from "./full-screen";
import type { AppsHere } from "./host-contract";

export class AppFrame {
  readonly id: string;
  readonly element: HTMLIFrameElement;
  readonly origin: string;
  /** Closes when the frame leaves the page, the app is removed or another account's session begins. */
  readonly scope = new Scope();
  /** What the app wants back with each event; missing while it doesn't listen. */
  listener: unknown;
  readonly burden = new Burden();
  /** How often it has taken the focus since something covers it. */
  thefts = 0;
  /** The window over it has just gone, and nobody can press anything in it for a moment. */
  isResting = false;

  constructor(id: string, element: HTMLIFrameElement, address: string) {
    this.id = id;
    this.element = element;
    this.origin = new URL(address).origin;
  }

  /** Another window stands over the app. */
  get isCovered(): boolean {
    return this.element.closest("[inert]") !== null;
  }

  /** Fails when the message has something in it that can't travel. */
  post(message: object): void {
    if (!this.scope.closed) this.element.contentWindow?.postMessage(message, this.origin);
  }
}

/** Milliseconds: an app may keep the page busy for a tenth of the time, and so long at once. */
const MOST = 1000;
const PART = 0.1;
/** What each step with a message costs the page at least, with what comes before and after it. */
const LEAST = 0.1;

class Burden {
  #spent = 0;
  #until = performance.now();

  /** Answers whether it has become too much. */
  add(from: number, times: number): boolean {
    const now = performance.now();
    this.#spent = Math.max(0, this.#spent - (now - this.#until) * PART) + Math.max((now - from) * times, LEAST);
    this.#until = now;
    return this.#spent > MOST;
  }
}

/** Apps that don't know of the window above them may take the focus now and then. */
const MOST_THEFTS = 2;

type Hear = (frame: AppFrame, message: unknown) => void;

export class Frames {
  readonly #here: Pick<AppsHere, "tell">;
  readonly #hear: Hear;
  readonly #all = new Set<AppFrame>();

  constructor(here: Pick<AppsHere, "tell">, scope: Scope, hear: Hear) {
    this.#here = here;
    this.#hear = hear;
    scope.listen(window, "message", (event) => this.#receive(event));
    scope.own(() => this.#end([...this.#all]));
    this.#keepFocus(scope);
    heedFullScreen(this.#all, scope);
  }

  /** In the order in which they were opened. */
  get all(): ReadonlySet<AppFrame> {
    return this.#all;
  }

  attach(id: string, element: HTMLIFrameElement, address: string): () => void {
    this.#end([...this.#all].filter((other) => other.element === element));
    const frame = new AppFrame(id, element, address);
    this.#all.add(frame);
    return () => this.#end([frame]);
  }

  /** Ends the frames of an app that is removed. */
  forget(id: string): void {
    this.#end([...this.#all].filter((frame) => frame.id === id));
  }

  #end(frames: readonly AppFrame[]): void {
    for (const frame of frames) {
      this.#all.delete(frame);
      frame.scope.close();
    }
  }

  /** Does what an app has caused, as long as that leaves the page time for other things. `times`: how much of it can't be measured here. */
  work<Result>(frame: AppFrame, work: () => Result, times = 1): Result {
    const from = performance.now();
    try {
      return work();
    } finally {
      if (frame.burden.add(from, times)) this.#stop(frame);
    }
  }

  #stop(frame: AppFrame): void {
    if (frame.scope.closed) return;
    this.#end([frame]);
    this.#here.tell("overloaded", { application: frame.id, frame: frame.element });
  }

  #receive(event: MessageEvent): void {
    const frame = [...this.#all].find(
      ({ element, origin }) => event.source === element.contentWindow && event.origin === origin,
    );
    // To look at its data can take long, so that is done for apps alone
    if (frame && event.source) this.work(frame, () => this.#hear(frame, event.data));
  }

  /** Programs in a frame can take the focus although it rests below a window, and with it what is being typed there. */
  #keepFocus(scope: Scope): void {
    let last: HTMLElement | undefined;
    let isLost = false;
    scope.listen(document, "focusin", ({ target }) => {
      if (target instanceof HTMLElement && target.localName !== "iframe") last = target;
    });
    scope.listen(document, "focusout", () => {
      isLost = true;
      scope.timeout(() => (isLost = false), 0);
    });
    scope.listen(window, "blur", () => {
      const isTaken = isLost;
      scope.timeout(() => {
        const taker = focused();
        // In Firefox a covered frame that asks for the focus takes it from the field that has it, but doesn't get it
        const thief = [...this.#all].find(({ element, isCovered }) =>
          taker ? element === taker : isTaken && isCovered,
        );
        if (!thief) return;
        if (!thief.isCovered) return void (thief.thefts = 0);
        thief.element.blur();
        // The element that had the focus may be in a window that is closing
        if (thief.isResting || !last?.isConnected || last.closest("[inert]")) return;
        last.focus({ preventScroll: true });
        thief.thefts += 1;
        if (thief.thefts > MOST_THEFTS) this.#stop(thief);
      }, 0);
    });
  }
}
