/** New notices at the page's edge. Each goes by itself after a while, but only while somebody looks at the page. */
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import { isTablet } from "../page/device";
import { rifticker } from "../page/ticker";
import { SwipeParallaxNew } from "../ui/gestures";
import { element, html, icon, type Template } from "../ui/html";
import "./pop-ups.css";

export interface PopUpsHost {
  readonly e: Translate;
  /** The touch layout is on. */
  touch(): boolean;
  /** The application has the person's attention. */
  focus(): boolean;
  /** Makes links open within the application. */
  links(el: HTMLElement, scope: Scope): void;
}

interface PopUp {
  readonly key: string;
  readonly scope: Scope;
  readonly draw: (close: () => void) => Template;
  /** Until its turn comes it has none. */
  el?: HTMLElement;
  timer?: ReturnType<typeof setTimeout>;
  isWhole: boolean;
}

/** Milliseconds. */
const USUAL = 5000;
const READING = 15_000;
const FADING = 200;
const LOOKING = 1000;
const PRESSED = 50;
/** So many wait for room at most. Older ones go: the person finds them in the list. */
const WAITING = 30;

export class PopUps {
  readonly #host: PopUpsHost;
  readonly #scope: Scope;
  /** In the page before the first notice comes: screen readers tell only of what is added to a place that they know. */
  readonly #place: HTMLElement;
  readonly #all: HTMLElement;
  /** The oldest first. */
  #shown: readonly PopUp[] = [];
  #isDue = false;

  constructor(host: PopUpsHost, scope: Scope) {
    const { e } = host;
    this.#host = host;
    this.#scope = scope;
    this.#place = element(
      html`<section class="pop-ups" aria-live="polite" aria-label="${e("notifications")}"></section>`,
    );
    this.#all = element(html`
      <button class="button button-small hide-all" hidden @click=${() => this.destroyMessages()}>
        ${e("hideallnotifications")}
      </button>
    `);
    this.#place.append(this.#all);
    document.body.append(this.#place);
    host.links(this.#place, scope);
    scope.own(() => {
      this.destroyMessages();
      this.#place.remove();
    });
  }

  /** `draw` gets a function that takes the notice away. Of many at once only those are drawn that have room. */
  fastMessage(key: string, draw: PopUp["draw"]): void {
    this.#shown = [...this.#shown, { key, draw, scope: this.#scope.child(), isWhole: false }];
    for (const old of this.#shown.slice(0, -WAITING)) this.#remove(old);
    if (this.#isDue) return;
    this.#isDue = true;
    rifticker.add(() => {
      this.#isDue = false;
      this.#arrange();
    });
  }

  #build(one: PopUp): HTMLElement {
    const close = () => this.#fade(one);
    const cross = (event: Event) => {
      event.stopPropagation();
      close();
    };
    const el = element(html`
      <article class="pop-up">
        ${one.draw(close)}
        <button class="icon-button" aria-label="${this.#host.e("close")}" @click=${cross}>${icon("x", "small")}</button>
      </article>
    `);
    one.el = el;
    const { scope } = one;
    scope.listen(el, "click", () => scope.timeout(() => this.#read(one), PRESSED));
    for (const type of ["pointerenter", "focusin"]) scope.listen(el, type, () => this.#stop(one));
    for (const type of ["pointerleave", "focusout"]) scope.listen(el, type, () => this.#count(one, USUAL));
    if (isTablet()) this.#swipe(one, el);
    const newer = this.#shown.slice(this.#shown.indexOf(one) + 1).find((other) => other.el);
    this.#place.insertBefore(el, newer?.el ?? null);
    this.#count(one, USUAL);
    return el;
  }

  /** All at once, without fading. */
  destroyMessages(): void {
    for (const one of this.#shown) this.#remove(one);
    this.#arrange();
  }

  /** Takes away those that have been read elsewhere: in the list, or in another tab. */
  drop(isRead: (key: string) => boolean): void {
    for (const one of this.#shown) if (isRead(one.key)) this.#fade(one);
  }

  /** Its time runs only while somebody can read it. */
  #count(one: PopUp, time: number): void {
    if (one.scope.closed || !one.el || one.el.matches(".leaving")) return;
    this.#stop(one);
    if (one.el.hidden) return;
    one.timer = this.#host.focus()
      ? setTimeout(() => this.#fade(one), time)
      : setTimeout(() => this.#count(one, time), LOOKING);
  }

  #stop({ timer, el }: PopUp): void {
    if (!el?.matches(".leaving")) clearTimeout(timer);
  }

  #fade(one: PopUp): void {
    if (!one.el) return this.#remove(one);
    if (one.el.matches(".leaving")) return;
    this.#stop(one);
    one.el.classList.add("leaving");
    one.timer = setTimeout(() => {
      this.#remove(one);
      this.#arrange();
    }, FADING);
  }

  #remove(one: PopUp): void {
    clearTimeout(one.timer);
    one.scope.close();
    one.el?.remove();
    this.#shown = this.#shown.filter((other) => other !== one);
  }

  /** The person reads this one, so the others stay longer, too. */
  #read(one: PopUp): void {
    one.isWhole = true;
    for (const other of this.#shown) this.#count(other, READING);
    this.#arrange();
  }

  #swipe(one: PopUp, el: HTMLElement): void {
    const clbk = () => {
      this.#remove(one);
      this.#arrange();
      // Whoever takes one away by hand does so with the others, too: none of them goes by itself
      for (const other of this.#shown) this.#stop(other);
    };
    const swipe = new SwipeParallaxNew({
      el,
      directions: { left: { trueshold: 15, distance: 60, clbk } },
    }).init();
    one.scope.own(() => swipe.destroy());
  }

  /** Only some have room, and those that were there first wait. */
  #arrange(): void {
    const most = this.#host.touch() ? 2 : 4;
    const count = this.#shown.length;
    this.#all.hidden = count < 2;
    for (const [place, one] of this.#shown.entries()) {
      const waits = place < count - most;
      if (waits && !one.el) continue;
      const el = one.el ?? this.#build(one);
      el.classList.toggle("compact", count >= most && !one.isWhole);
      el.classList.toggle("whole", one.isWhole);
      if (el.hidden === waits) continue;
      el.hidden = waits;
      if (waits) this.#stop(one);
      else this.#count(one, USUAL);
    }
  }
}
