/** A small page at an element: a profile, a list. In the touch layout it comes as a sheet. */
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { leave, pullAway } from "./arrivals";
import { WidgetDialog } from "./dialog";
import { element, html, icon, templateOf, type Content } from "./html";
import { draw } from "./insert";
import { openLayer } from "./layers";
import { keepAt } from "./placement";
import type { Dialog, Popover, PopoverOptions, WidgetHost } from "./widgets";

/** Milliseconds until it opens, and for the pointer to travel into it. */
const CLICK_DELAY = 100;
const HOVER_DELAY = 400;

const attached = new WeakMap<HTMLElement, WidgetPopover>();
/** Closes the popover that is open. There is only one at a time. */
let closeShown: (() => void) | undefined;

export class WidgetPopover implements Popover {
  readonly #host: WidgetHost;
  readonly #options: PopoverOptions;
  #scope: Scope | undefined;
  #el: HTMLElement | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** An element has one popover; asking again answers the one that it has. */
  static at(host: WidgetHost, options: PopoverOptions): WidgetPopover {
    const known = options.open ? undefined : attached.get(options.el);
    return known ?? new WidgetPopover(host, options);
  }

  private constructor(host: WidgetHost, options: PopoverOptions) {
    this.#host = host;
    this.#options = options;
    const { el, open } = options;
    if (open) {
      this.#open();
      return;
    }
    attached.set(el, this);
    el.setAttribute("aria-haspopup", "dialog");
    el.addEventListener("click", (event) => this.#click(event));
    if (!this.#hovers) return;
    const soon = () => this.#soon(() => this.#open(), HOVER_DELAY);
    el.addEventListener("pointerenter", ({ pointerType }) => pointerType !== "touch" && soon());
    el.addEventListener("focusin", () => el.matches(":focus-visible") && soon());
    for (const type of ["pointerleave", "focusout"]) el.addEventListener(type, () => this.#leaveSoon());
  }

  get #hovers(): boolean {
    return this.#options.event === "mouseenter";
  }

  #click(event: MouseEvent): void {
    // A double click opens it and leaves it open
    if (event.detail > 1) return;
    // A mouse opens it without a click, and a link leads on: then a click only closes it. Fingers and keys can do
    // nothing but press
    const hovered = this.#hovers && (event as PointerEvent).pointerType === "mouse";
    if (this.#scope || hovered || (this.#hovers && this.#options.el.matches("a[href]"))) this.close();
    else this.#soon(() => this.#open(), CLICK_DELAY);
  }

  #soon(action: () => void, milliseconds: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(action, milliseconds);
  }

  #leaveSoon(): void {
    // Firefox before 121 would throw on ":has"
    const isHeld = (el: HTMLElement | undefined) =>
      el?.matches(":hover, :focus-visible") || Boolean(el?.querySelector(":focus-visible"));
    this.#soon(() => {
      if (!isHeld(this.#options.el) && !isHeld(this.#el)) this.close();
    }, HOVER_DELAY);
  }

  #open(): void {
    const { el: anchor, content, position, open } = this.#options;
    if (this.#scope || !anchor.isConnected) return;
    closeShown?.();
    closeShown = () => this.close();
    const scope = new Scope();
    this.#scope = scope;
    const label = anchor.getAttribute("aria-label") ?? (anchor.title || anchor.textContent.trim());
    if (this.#host.touch()) {
      const clbk = (el: HTMLElement) => this.#shown(el);
      const sheet = tooltipMobileDialog(this.#host, { html: content, label, clbk, closed: () => this.close() });
      scope.own(() => sheet.destroy());
      return;
    }
    const el = element(html`<div class="popover" role="dialog" tabindex="-1" aria-label="${label}"></div>`);
    draw(el, templateOf(content));
    document.body.append(el);
    scope.own(() => leave(el));
    const close = () => this.close();
    if (open) {
      // A press on its button closes the popover. The button's own listener would open it again at once
      const again = (event: MouseEvent) => {
        event.preventDefault();
        event.stopImmediatePropagation();
        if (event.detail < 2) close();
      };
      scope.listen(anchor, "click", again, { capture: true });
    }
    keepAt(el, { anchor, side: position, lost: close }, scope);
    scope.own(openLayer(el, { modal: false, escape: close, focus: this.#hovers ? false : el, anchor }));
    if (this.#hovers) {
      for (const target of [el, anchor])
        for (const type of ["pointerleave", "focusout"]) scope.listen(target, type, () => this.#leaveSoon());
    }
    this.#shown(el);
  }

  #shown(el: HTMLElement): void {
    this.#el = el;
    this.#options.clbk?.({ el });
  }

  el(): HTMLElement | undefined {
    return this.#el;
  }

  close(): void {
    const scope = this.#scope;
    this.#scope = undefined;
    scope?.close();
    // This comes last: the focus has come back to the button, which would open the popover again
    clearTimeout(this.#timer);
    if (!scope) return;
    this.#el = undefined;
    closeShown = undefined;
    this.#options.destroy?.();
  }
}

interface SheetOptions {
  readonly html: Content;
  /** The accessible name. */
  readonly label?: string;
  clbk?(element: HTMLElement): void;
  closed?(): void;
}

export function tooltipMobileDialog(
  host: WidgetHost,
  { html: content, label = host.e("menu"), clbk, closed }: SheetOptions,
): Dialog {
  const layer = `dialog:${makeid()}`;
  const scope = new Scope();
  const area = element(html`<div class="mobiledialogcontent customscroll" tabindex="-1"></div>`);
  draw(area, templateOf(content));
  const panel = html`
    <div class="dialog-panel">
      ${area}
      <div class="closeButton">
        <button class="button button-wide">${icon("x", "small")}${host.e("close")}</button>
      </div>
    </div>
  `;
  return new WidgetDialog(
    host,
    {
      class: "tooltipMobileDialog",
      removescroll: true,
      clbk(el, dialog) {
        const close = () => dialog.destroy();
        const sheet = el.querySelector<HTMLElement>(".dialog-panel") ?? el;
        const button = el.querySelector<HTMLElement>(".closeButton > button");
        if (button) scope.listen(button, "click", close);
        pullAway({ sheet, scroller: area, close }, scope);
        host.bars.set(layer, "gallery");
        scope.own(() => host.bars.set(layer, undefined));
        clbk?.(area);
      },
      onDestroy() {
        scope.close();
        closed?.();
      },
    },
    { panel, label },
  );
}
