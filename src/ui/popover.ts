/** A small page at an element: a profile, a list. In the touch layout it comes as a sheet. */
import { Scope } from "../base/scope";
import { WidgetDialog } from "./dialog";
import { element, html, icon, type Content } from "./html";
import { openLayer } from "./layers";
import { keepAt } from "./placement";
import type { Dialog, Popover, PopoverOptions, WidgetHost } from "./widgets";

/** Milliseconds until it opens, and for the pointer to travel into it. */
const CLICK_DELAY = 100;
const HOVER_DELAY = 400;

const attached = new WeakMap<HTMLElement, WidgetPopover>();
/** Only one is open at a time. */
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
    const { el, event = "click", open } = options;
    if (open) {
      this.#open();
      return;
    }
    attached.set(el, this);
    el.setAttribute("aria-haspopup", "dialog");
    el.addEventListener("click", () => (this.#scope ? this.close() : this.#soon(() => this.#open(), CLICK_DELAY)));
    if (event !== "mouseenter") return;
    const stay = () => this.#soon(() => this.#open(), HOVER_DELAY);
    for (const type of ["mouseenter", "focusin"]) el.addEventListener(type, stay);
    for (const type of ["mouseleave", "focusout"]) el.addEventListener(type, () => this.#leaveSoon());
  }

  #soon(action: () => void, milliseconds: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(action, milliseconds);
  }

  #leaveSoon(): void {
    this.#soon(() => this.close(), HOVER_DELAY);
  }

  #open(): void {
    const { el: anchor, content, event, position } = this.#options;
    if (this.#scope || !anchor.isConnected) return;
    closeShown?.();
    closeShown = () => this.close();
    const scope = new Scope();
    this.#scope = scope;
    const label = anchor.getAttribute("aria-label") ?? anchor.textContent.trim();
    if (this.#host.touch()) {
      const clbk = (el: HTMLElement) => this.#shown(el);
      const sheet = tooltipMobileDialog(this.#host, { html: content, label, clbk, closed: () => this.close() });
      scope.own(() => sheet.destroy());
      return;
    }
    const el = element(html`<div class="popover" role="dialog" tabindex="-1" aria-label="${label}">${content}</div>`);
    document.body.append(el);
    scope.own(() => el.remove());
    keepAt(el, anchor, scope, position);
    if (event === "mouseenter") {
      scope.listen(el, "mouseenter", () => clearTimeout(this.#timer));
      scope.listen(el, "mouseleave", () => this.#leaveSoon());
      scope.listen(document, "keydown", ({ key }) => key === "Escape" && this.close());
    } else {
      scope.own(openLayer(el, { modal: false, escape: () => this.close(), focus: el }));
      const beside = ({ target }: Event) => {
        if (target instanceof Node && !el.contains(target) && !anchor.contains(target)) this.close();
      };
      scope.listen(document, "pointerdown", beside, { capture: true });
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
    clearTimeout(this.#timer);
    const scope = this.#scope;
    if (!scope) return;
    this.#scope = undefined;
    this.#el = undefined;
    closeShown = undefined;
    scope.close();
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
  { html: content, label = "", clbk, closed }: SheetOptions,
): Dialog {
  const layer = `dialog:${crypto.randomUUID()}`;
  const panel = html`
    <div class="dialog-panel sheet-panel" tabindex="-1">
      <div class="mobiledialogcontent customscroll">${content}</div>
      <button class="closeButton button button-wide" data-close>${icon("x", "small")}${host.e("close")}</button>
    </div>
  `;
  return new WidgetDialog(
    host,
    {
      class: "tooltipMobileDialog",
      clbk: (el, made) => el.querySelector("[data-close]")?.addEventListener("click", () => made.destroy()),
      render: (el) => {
        host.bars.set(layer, "gallery");
        clbk?.(el.querySelector<HTMLElement>(".mobiledialogcontent") ?? el);
      },
      onDestroy: () => {
        host.bars.set(layer, undefined);
        closed?.();
      },
    },
    { panel, role: "dialog", label },
  );
}
