/**
 * The window in which screens open over the page: in the middle of a wide page, as a sheet under a thumb, or as a small
 * picture-in-picture window that stays while the person reads on.
 */
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { isMobile } from "../page/device";
import { rifticker } from "../page/ticker";
import { pullAway, retire, travelTime } from "./arrivals";
import { buttonClass } from "./button";
import { element, html, icon, nothing, templateOf } from "./html";
import { clear, draw } from "./insert";
import { focused } from "./focus";
import { FOCUSABLE, openLayer } from "./layers";
import type { CloseKey, WidgetHost, WindowButton, WindowDescriptor, Wnd } from "./widgets";
import { isWorking, working } from "./working";

/** Milliseconds: until the window begins to move, and from a sheet's arrival until it reports. */
const START = 20;
const SETTLED = 30;
/** And between two moves of the focus. */
const STEP = 50;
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
  readonly #classes: ReadonlySet<string>;
  readonly #id = `w${makeid().slice(0, 8)}`;
  readonly #scope = new Scope();
  #minimized = false;
  /**
   * What had the focus when the window opened, and gets it back. When a minimized window is shown again, the focus is
   * on its own bar, to which it can't return.
   */
  #opener: HTMLElement | undefined;
  /** Gives back what the shown window holds: the status bar and the keyboard. */
  #rest = () => {};

  constructor(host: WidgetHost, options: WindowDescriptor) {
    this.#host = host;
    this.#options = options;
    this.#classes = new Set((options.class ?? "").split(/\s+/).filter(Boolean));
    this.independent = options.pip === true;
    this.minimizeOnBgClick = options.minimizeOnBgClick === true;
    if (options.content === undefined) return;
    this.close = (byPerson = false, key) => this.#close(byPerson, key);
    this.el = this.#build();
    this.#takeName();
    if (this.#locks) this.#host.scroll.offScroll();
    rifticker.add(() => this.#show());
  }

  get #sheet(): boolean {
    return this.#classes.has("normalizedmobile");
  }

  get #fromTop(): boolean {
    return this.#classes.has("fromtop");
  }

  get #locks(): boolean {
    return !this.#options.pip && !this.#options.nooverflow;
  }

  #build(): HTMLElement {
    const { header, label, type = "", pip, leftbg, content, showbetter } = this.#options;
    const classes = ["wnd", !header && "noheader", pip && "pipmini", showbetter && "showbetter"]
      .filter(Boolean)
      .join(" ");
    const title = `${this.#id}-title`;
    const el = element(html`
      <div
        class="${classes}"
        role="dialog"
        tabindex="-1"
        aria-modal="${pip ? nothing : "true"}"
        aria-labelledby="${header ? title : nothing}"
        aria-label="${header ? nothing : (label ?? nothing)}"
      >
        <div class="wndback" id="${this.#id}"></div>
        <div class="wndinner ${type}" tabindex="-1">
          ${this.#controls()}${leftbg ?? nothing}
          ${header ? html`<h2 class="wndheader" id="${title}">${header}</h2>` : nothing}
          <div class="wndcontent customscroll content" role="document"></div>
          ${this.#buttonRow()}
        </div>
      </div>
    `);
    if (pip) el.setAttribute("position", this.#place());
    const area = el.querySelector<HTMLElement>(".wndcontent") ?? el;
    draw(area, templateOf(content));
    // Keys scroll what has the focus; where nothing else can have it, Tab leads back to it
    area.tabIndex = area.querySelector(FOCUSABLE) ? -1 : 0;
    this.#scope.listen(el, "keydown", (event) => event.target === el && leadIn(event, area));
    return el;
  }

  /** A screen that brings its own heading is called by it, also on the bar of the minimized window. */
  #takeName(): void {
    const { header, label } = this.#options;
    const [heading] = header || label ? [] : this.find(".wndcontent :is(h1, h2, h3)");
    if (heading) this.el?.setAttribute("aria-label", heading.textContent.trim());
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

  #buttonRow() {
    const { buttons: given = {}, noButtons, noCloseButton, pip } = this.#options;
    const close: WindowButton = { html: this.#host.e("close"), action: "close" };
    // The way out stands first, the main button last, where the thumb is
    const buttons = Object.entries(given["close"] || noCloseButton || pip ? given : { close, ...given });
    if (noButtons || this.#classes.has("withoutButtons") || buttons.length === 0) return nothing;
    return html`<div class="wndbuttons buttons windowmainbuttons">
      ${buttons.map(
        ([key, button]) =>
          html`<button
            class="${buttonClass(button.kind)} ${button.class ?? ""}"
            bi="${key}"
            ?deliberate=${button.kind === "strong"}
            @click=${({ currentTarget }: Event) => this.#press(button, currentTarget as Element)}
          >
            ${button.html ?? close.html}
          </button>`,
      )}
    </div>`;
  }

  /** Puts the window into the page and lets it arrive. Runs in an animation frame. */
  #show(): void {
    const { el } = this;
    if (!el || this.#scope.closed) return;
    const place = this.#area;
    place.insertBefore(el, place.querySelector(":scope > .hiddenState"));
    this.#tellNotes();
    el.classList.add("asette", ...this.#classes);
    if (!this.#minimized) this.#wake();
    const time = travelTime();
    this.#scope.timeout(() => rifticker.add(() => this.el?.classList.add("sette")), time && START);
    this.#scope.timeout(() => rifticker.add(() => this.el?.classList.remove("asette")), time);
    const { fastClbk } = this.#options;
    if (this.#sheet && !fastClbk) this.#scope.timeout(() => void this.#ready(el), time && time + SETTLED);
    else void this.#ready(el);
  }

  get #area(): HTMLElement {
    return this.#options.el ?? this.#host.windows;
  }

  /**
   * Marks an area with minimized windows, for which notes make way. A style sheet that looked for them by itself would
   * make browsers style the whole page anew with each change.
   */
  #tellNotes(): void {
    const area = this.#area;
    area.classList.toggle("has-minimized", area.querySelector(":scope > .hiddenState") !== null);
  }

  async #ready(el: HTMLElement): Promise<void> {
    this.#bind(el);
    await this.#options.postRender?.(el, this);
    if (!this.#scope.closed) this.#options.clbk?.(this, el);
  }

  #bind(el: HTMLElement): void {
    const { noCloseBack, parallaxselector, reversePrlx } = this.#options;
    const back = el.querySelector(".wndback");
    if (back && !noCloseBack) this.#scope.listen(back, "click", () => this.#pressBeside());
    const sheet = el.querySelector<HTMLElement>(".wndinner");
    const scroller = el.querySelector(".wndcontent");
    if (!sheet || !scroller || !this.#sheet || this.#fromTop) return;
    const area = (parallaxselector && el.querySelector<HTMLElement>(parallaxselector)) || sheet;
    const way = reversePrlx ? "up" : "down";
    pullAway({ sheet, area, scroller, way, close: () => this.#turnAway() }, this.#scope);
  }

  /** Some windows are only put aside then. */
  #pressBeside(): void {
    if (this.#options.allowHide && this.minimizeOnBgClick) this.hide();
    else this.#close(true);
  }

  /**
   * Somebody pulls it away or goes back. It is only put aside if something has begun to work in it: a form that a press
   * beside it would put aside from the beginning closes.
   */
  #turnAway(): void {
    if (this.#options.minimizeOnBgClick) this.#close(true);
    else this.#pressBeside();
  }

  /** Takes the status bar and the keyboard for as long as the window is shown. */
  #wake(): void {
    const { el } = this;
    if (!el || this.#options.pip) return;
    const layer = `sheet:${this.#id}`;
    const hasBars = this.#sheet && !this.#fromTop && this.#host.touch();
    if (hasBars) this.#host.bars.set(layer, "sheet");
    this.#opener ??= focused();
    const { hasPlace } = this.#options;
    const leave = openLayer(el, {
      modal: true,
      escape: () => this.#turnAway(),
      // The window itself gets the focus. From a control in it some screen readers would say nothing of the window
      // around
      focus: el,
      anchor: this.#opener,
      hasPlace,
    });
    this.#rest = () => {
      this.#rest = () => {};
      if (hasBars) this.#host.bars.set(layer, undefined);
      leave();
    };
  }

  #press(button: WindowButton, pressed: Element): void {
    const { el } = this;
    if (!el || isWorking(pressed)) return;
    if (button.fn) {
      const work = button.fn(el, this);
      if (work instanceof Promise) void working(pressed, work);
      return;
    }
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
    this.#takeName();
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
    this.#tellNotes();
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
    // Anew, also where scripts have changed what was drawn
    clear(area);
    draw(area, templateOf(content));
    this.#takeName();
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
    try {
      if (byPerson) closecross?.(el, this);
      close?.(el, this);
    } finally {
      // Whatever its screen does wrong, a closed window never leaves the page locked
      this.#leave(el, key);
      onclose?.();
    }
  }

  #leave(el: HTMLElement, key: CloseKey | undefined): void {
    this.#rest();
    retire(el);
    rifticker.add(() => {
      el.classList.add("asette");
      el.classList.remove("sette");
    });
    if (this.#locks && !this.#minimized) this.#host.scroll.onScroll();
    const time = travelTime();
    if (isMobile() && this.#sheet) setTimeout(() => this.#finish(key), time);
    else this.#finish(key);
    const remove = () => {
      el.remove();
      this.#tellNotes();
    };
    setTimeout(() => rifticker.add(remove), time);
  }

  #finish(key: CloseKey | undefined): void {
    const destroy = this.essenseDestroy;
    this.el = undefined;
    this.close = undefined;
    this.essenseDestroy = undefined;
    destroy?.(key);
  }
}

/**
 * The first key moves the focus from the window itself to its content, and Tab to the first control there. Control alone
 * moves nothing: with it people silence their screen reader.
 */
function leadIn(event: KeyboardEvent, area: HTMLElement): void {
  const { key, shiftKey } = event;
  if (key === "Control") return;
  area.focus({ preventScroll: true });
  const stops = [...area.querySelectorAll<HTMLElement>(FOCUSABLE)].filter((stop) => stop.checkVisibility());
  const chosen = `[type="radio"][name="${stops[0]?.getAttribute("name")}"]:checked`;
  // Among radio buttons Tab leads to the chosen one
  const first = stops.find((stop) => stop.matches(chosen)) ?? stops[0];
  if (key !== "Tab" || shiftKey || !first) return;
  event.preventDefault();
  // Some screen readers don't say the control if the focus gets there at once
  setTimeout(() => focused() === area && first.focus(), STEP);
}
