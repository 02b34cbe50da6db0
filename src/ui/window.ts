/**
 * The window in which screens open over the page: in the middle of a wide page, as a sheet under a thumb, or as a small
 * picture-in-picture window that stays while the person reads on.
 */
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { isMobile, isTablet } from "../page/device";
import { throttle } from "../page/pace";
import { rifticker } from "../page/ticker";
import { buttonClass } from "./button";
import { SwipeParallaxNew } from "./gestures";
import { element, html, icon, nothing } from "./html";
import { draw } from "./insert";
import { FOCUSABLE, openLayer } from "./layers";
import type { CloseKey, WidgetHost, WindowButton, WindowDescriptor, Wnd } from "./widgets";

/** Milliseconds: when the window begins to arrive, has arrived, and reports as a sheet. */
const START = 20;
const ARRIVED = 220;
const SETTLED = 30;
const PLACES = ["default", "bottom"] as const;
const PLACE_KEY = "pipposition";

export class WidgetWindow implements Wnd {
  el: HTMLElement | undefined;
  close: Wnd["close"];
  readonly independent: boolean;
  minimizeOnBgClick: boolean;
  essenseDestroy: Wnd["essenseDestroy"];
  readonly #host: WidgetHost;
  readonly #options: WindowDescriptor;
  readonly #id = `w${makeid().slice(0, 8)}`;
  readonly #scope = new Scope();
  readonly #buttons: Readonly<Record<string, WindowButton>>;
  #swipe: SwipeParallaxNew | undefined;
  #minimized = false;
  /** Gives back what the shown window holds: the page's scrolling, the status bar, the keyboard. */
  #rest = () => {};

  constructor(host: WidgetHost, options: WindowDescriptor) {
    this.#host = host;
    this.#options = options;
    this.independent = options.pip === true;
    this.minimizeOnBgClick = options.minimizeOnBgClick === true;
    this.#buttons = {
      ...options.buttons,
      ...(!options.buttons?.["close"] &&
        !options.noCloseButton && { close: { html: host.e("close"), action: "close" } }),
    };
    if (options.content === undefined) return;
    this.close = (byPerson = false, key) => this.#close(byPerson, key);
    this.el = this.#build();
    if (this.#locks) this.#host.scroll.offScroll();
    rifticker.add(() => this.#show());
  }

  get #sheet(): boolean {
    return /\bnormalizedmobile\b/.test(this.#options.class ?? "");
  }

  get #fromTop(): boolean {
    return /\bfromtop\b/.test(this.#options.class ?? "");
  }

  get #locks(): boolean {
    return !this.#options.pip && !this.#options.nooverflow;
  }

  #build(): HTMLElement {
    const { header, label, type = "", pip, leftbg, content, noButtons, showbetter } = this.#options;
    const { e } = this.#host;
    const classes = ["wnd", !header && "noheader", pip && "pipmini", showbetter && "showbetter"]
      .filter(Boolean)
      .join(" ");
    const el = element(html`
      <div
        class="${classes}"
        role="dialog"
        aria-modal="${pip ? nothing : "true"}"
        aria-labelledby="${header ? `${this.#id}-title` : nothing}"
        aria-label="${header ? nothing : (label ?? nothing)}"
      >
        <div class="wndback" id="${this.#id}"></div>
        <div class="wndinner ${type}" tabindex="-1">
          ${this.#controls()}${leftbg ?? nothing}
          ${header ? html`<h2 class="wndheader" id="${this.#id}-title">${header}</h2>` : nothing}
          <div class="wndcontent customscroll content"></div>
          ${
            noButtons || pip || Object.keys(this.#buttons).length === 0
              ? nothing
              : html`<div class="wndbuttons buttons windowmainbuttons">
                  ${Object.entries(this.#buttons).map(
                    ([key, button]) =>
                      html`<button
                        class="${buttonClass(button.kind)} ${button.class ?? ""}"
                        bi="${key}"
                        @click=${() => this.#press(button)}
                      >
                        ${button.html ?? e("close")}
                      </button>`,
                  )}
                </div>`
          }
        </div>
      </div>
    `);
    if (pip) el.setAttribute("position", this.#place());
    const area = el.querySelector<HTMLElement>(".wndcontent") ?? el;
    draw(area, html`${content}`);
    // Who only has a keyboard scrolls it by its focus
    if (!area.querySelector(FOCUSABLE)) area.tabIndex = 0;
    return el;
  }

  #controls() {
    const { e } = this.#host;
    const { allowHide, pip } = this.#options;
    const control = (name: string, text: string, shape: Parameters<typeof icon>[0], action: () => void) =>
      html`<button class="${name}" aria-label="${text}" @click=${action}>${icon(shape)}</button>`;
    const cross = (name: string) => control(name, e("close"), "x", () => this.#close(true));
    if (pip)
      return html`<div class="pip-buttons">
        ${control("icon-button _expand", e("wndExpand"), "corners-out", () => this.#expand())}
        ${control("icon-button _changeplace", e("wndPlace"), "picture-in-picture", () => this.#changePlace())}
        ${cross("icon-button push")}
      </div>`;
    if (!allowHide) return cross("_close");
    return html`<div class="changeStateButtons">
      ${control("icon-button hideButton", e("wndHide"), "minus", () => this.hide())}
      ${control("icon-button expandButton", e("wndShow"), "caret-up", () => this.show())}
      ${cross("icon-button closeButton")}
    </div>`;
  }

  /** Puts the window into the page and lets it arrive. Runs in an animation frame. */
  #show(): void {
    const { el } = this;
    if (!el || this.#scope.closed) return;
    const place = this.#options.el ?? this.#host.windows;
    place.insertBefore(el, place.querySelector(":scope > .hiddenState"));
    if (this.#options.class) el.classList.add(...this.#options.class.split(/\s+/).filter(Boolean));
    el.classList.add("asette");
    this.#wake();
    this.#scope.timeout(() => rifticker.add(() => this.el?.classList.add("sette")), START);
    this.#scope.timeout(() => rifticker.add(() => this.el?.classList.remove("asette")), ARRIVED);
    const { fastClbk } = this.#options;
    if (this.#sheet && !fastClbk) this.#scope.timeout(() => void this.#ready(el), ARRIVED + SETTLED);
    else void this.#ready(el);
  }

  async #ready(el: HTMLElement): Promise<void> {
    this.#bind(el);
    await this.#options.postRender?.(el, this);
    if (!this.#scope.closed) this.#options.clbk?.(this, el);
  }

  #bind(el: HTMLElement): void {
    const { noCloseBack, allowHide } = this.#options;
    const back = el.querySelector(".wndback");
    if (back && !noCloseBack) {
      const press = () => (allowHide && this.minimizeOnBgClick ? this.hide() : this.#close(true));
      this.#scope.listen(back, "click", press, { once: true });
    }
    if (!isTablet() || !this.#sheet || this.#fromTop) return;
    this.#armSwipe(el);
    // Ordinary scrolling inside a sheet never passes through the gesture
    const content = el.querySelector(".wndcontent");
    if (!content) return;
    const watch = throttle(() => (content.scrollTop <= 1 ? this.#armSwipe(el) : this.#disarmSwipe()), 50, this.#scope);
    this.#scope.listen(content, "scroll", watch, { passive: true });
  }

  #armSwipe(el: HTMLElement): void {
    const inner = el.querySelector<HTMLElement>(".wndinner");
    if (this.#swipe || !inner) return;
    const { parallaxselector, reversePrlx } = this.#options;
    const away = { trueshold: 20, distance: 100, clbk: () => this.#close(true), constraints: atTop };
    this.#swipe = new SwipeParallaxNew({
      el: (parallaxselector && el.querySelector<HTMLElement>(parallaxselector)) || inner,
      transformel: inner,
      directions: reversePrlx ? { up: away } : { down: away },
    }).init();
  }

  #disarmSwipe(): void {
    this.#swipe?.destroy();
    this.#swipe = undefined;
  }

  /** Takes the status bar and the keyboard for as long as the window is shown. */
  #wake(): void {
    const { el } = this;
    if (!el || this.#options.pip) return;
    const layer = `sheet:${this.#id}`;
    const hasBars = this.#sheet && !this.#fromTop && this.#host.touch();
    if (hasBars) this.#host.bars.set(layer, "sheet");
    const focus = el.querySelector<HTMLElement>(".wndinner [autofocus], .wndinner") ?? undefined;
    const leave = openLayer(el, { modal: true, escape: () => this.#close(true), focus });
    this.#rest = () => {
      this.#rest = () => {};
      if (hasBars) this.#host.bars.set(layer, undefined);
      leave();
    };
  }

  #press(button: WindowButton): void {
    const { el } = this;
    if (!el) return;
    if (button.fn) return button.fn(el, this);
    const actions = {
      close: () => this.#close(true),
      hide: () => this.hide(),
      show: () => this.show(),
      expand: () => this.#expand(),
    };
    actions[button.action ?? "close"]();
  }

  #place(): (typeof PLACES)[number] {
    return PLACES.find((place) => place === this.#host.storage.getItem(PLACE_KEY)) ?? "default";
  }

  #changePlace(): void {
    const next = this.#place() === "default" ? "bottom" : "default";
    this.#host.storage.setItem(PLACE_KEY, next);
    this.el?.setAttribute("position", next);
  }

  #expand(): void {
    const { expand } = this.#options;
    this.#close(false);
    if (expand) setTimeout(expand, 200);
  }

  find<Found extends Element = HTMLElement>(selector: string): Found[] {
    return [...(this.el?.querySelectorAll<Found>(selector) ?? [])];
  }

  hide(): void {
    if (!this.el || this.#minimized) return;
    this.#minimized = true;
    this.#mark(true);
    this.#rest();
    if (this.#locks) this.#host.scroll.onScroll();
  }

  show(): void {
    if (!this.el || !this.#minimized) return;
    this.#minimized = false;
    this.#mark(false);
    this.#wake();
    if (this.#locks) this.#host.scroll.offScroll();
  }

  #mark(minimized: boolean): void {
    this.el?.classList.toggle("hiddenState", minimized);
    this.el?.setAttribute("aria-modal", String(!minimized));
    for (const row of this.find(".buttons")) row.classList.toggle("hidden", minimized);
    for (const child of this.find(".wndcontent > *")) child.classList.toggle("rolledUp", minimized);
  }

  redraw(): void {
    const { el } = this;
    const { content, scrollers, success } = this.#options;
    const area = el?.querySelector(".wndcontent");
    if (!el || !area) return;
    const scrolled = scrollers ? this.find(scrollers).map(({ scrollTop }) => scrollTop) : [];
    draw(area, html`${content}`);
    if (scrollers) this.find(scrollers).forEach((scroller, index) => (scroller.scrollTop = scrolled[index] ?? 0));
    success?.(el, this);
  }

  buttonState(key: string, enabled: boolean | (() => boolean)): void {
    const on = typeof enabled === "function" ? enabled() : enabled;
    const [button] = this.find<HTMLButtonElement>(`.windowmainbuttons > [bi="${CSS.escape(key)}"]`);
    if (!button) return;
    button.classList.toggle("disabled", !on);
    button.disabled = !on;
  }

  #close(byPerson: boolean, key?: CloseKey): void {
    const { el } = this;
    if (!el || this.#scope.closed) return;
    const { closecross, close, onclose } = this.#options;
    this.#scope.close();
    if (byPerson) closecross?.(el, this);
    close?.(el, this);
    this.#rest();
    // A closing window takes no more clicks and is nobody's place for the focus
    el.inert = true;
    rifticker.add(() => {
      el.classList.add("asette");
      el.classList.remove("sette");
      this.#disarmSwipe();
    });
    if (this.#locks && !this.#minimized) this.#host.scroll.onScroll();
    if (isMobile() && this.#sheet) setTimeout(() => this.#finish(key), ARRIVED);
    else this.#finish(key);
    setTimeout(() => rifticker.add(() => el.remove()), ARRIVED);
    onclose?.();
  }

  #finish(key: CloseKey | undefined): void {
    const destroy = this.essenseDestroy;
    this.el = undefined;
    this.close = undefined;
    this.essenseDestroy = undefined;
    destroy?.(key);
  }
}

/** Inside a part that is scrolled, a finger scrolls back first. */
function atTop({ target }: TouchEvent): boolean {
  const area = target instanceof Element ? target.closest(".customscroll") : null;
  return !area || area.scrollTop <= 1;
}
