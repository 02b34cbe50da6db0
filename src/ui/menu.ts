/** A list of actions: at its button on wide pages, a sheet under a thumb. */
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { leave, pullAway } from "./arrivals";
import { element, html, icon, nothing } from "./html";
import { openLayer } from "./layers";
import { keepAt } from "./placement";
import type { Menu, MenuItem, MenuOptions, WidgetHost } from "./widgets";
import { isWorking, working } from "./working";

/** Milliseconds within which typed letters belong together. */
const TYPING = 500;

export class WidgetMenu implements Menu {
  el: HTMLElement | undefined;
  readonly #scope = new Scope();
  #typed = "";
  #typedAt = 0;

  constructor(host: WidgetHost, { header, items, anchor }: MenuOptions) {
    const title = `m${makeid().slice(0, 8)}`;
    const item = (entry: MenuItem, index: number) => html`
      <button
        class="menu-item item ${entry.class ?? ""}"
        role="menuitem"
        item="${index}"
        aria-current="${entry.present ? "true" : nothing}"
        tabindex="-1"
        @click=${(event: Event) => this.#choose(entry, event.currentTarget as Element)}
        @dragover=${entry.drop ? markDropPlace : nothing}
        @dragleave=${entry.drop ? markDropPlace : nothing}
        @drop=${entry.drop ? (event: DragEvent) => this.#drop(entry, event) : nothing}
      >
        ${entry.icon ? icon(entry.icon) : nothing}<span>${entry.text}</span>${entry.present ? icon("check") : nothing}
      </button>
    `;
    const menu = html`
      <div
        class="menu menudialog customscroll"
        role="menu"
        aria-label="${header ? nothing : host.e("menu")}"
        aria-labelledby="${header ? title : nothing}"
      >
        ${header ? html`<p class="menu-title" id="${title}" aria-hidden="true">${header}</p>` : nothing}
        ${items.map(item)}
        <button class="menu-item itemclose touch-only" role="menuitem" tabindex="-1" @click=${() => this.destroy()}>
          ${icon("x")}<span>${host.e("close")}</span>
        </button>
      </div>
    `;
    // The ground takes the press beside the menu and carries the veil of the touch layout
    const el = element(html`<div class="menu-ground">${menu}</div>`);
    this.el = el;
    document.body.append(el);
    const list = el.querySelector<HTMLElement>(".menu") ?? el;
    const close = () => this.destroy();
    if (anchor) keepAt(list, { anchor, lost: close }, this.#scope);
    else el.classList.add("centred");
    const button = anchor instanceof HTMLElement ? anchor : undefined;
    this.#scope.own(openLayer(el, { modal: true, escape: close, focus: this.#items[0], anchor: button }));
    this.#scope.listen(el, "click", ({ target }) => {
      if (target === el) close();
    });
    this.#scope.listen(el, "keydown", (event) => this.#key(event));
    // Browsers open a file that misses its item in place of the page
    if (items.some((entry) => entry.drop))
      for (const type of ["dragover", "drop"] as const) this.#scope.listen(el, type, (event) => event.preventDefault());
    // A menu that is as wide as the page is a sheet. Others can't be pulled away
    if (list.offsetWidth < el.clientWidth) return;
    pullAway({ sheet: list, scroller: list, close }, this.#scope);
    host.scroll.offScroll();
    this.#scope.own(() => host.scroll.onScroll());
  }

  get #items(): HTMLElement[] {
    const items = [...(this.el?.querySelectorAll<HTMLElement>(".menu-item") ?? [])];
    return items.filter((item) => item.checkVisibility());
  }

  #choose(entry: MenuItem, button: Element): void {
    if (!entry.action) return this.destroy();
    if (isWorking(button)) return;
    const work = entry.action(() => this.destroy());
    if (work instanceof Promise) void working(button, work);
  }

  #drop(entry: MenuItem, { dataTransfer }: DragEvent): void {
    const files = [...(dataTransfer?.files ?? [])];
    this.destroy();
    if (files.length > 0) entry.drop?.(files);
  }

  #key(event: KeyboardEvent): void {
    const items = this.#items;
    const present = items.findIndex((item) => item === document.activeElement);
    const steps: Readonly<Record<string, number>> = {
      ArrowDown: present + 1,
      ArrowUp: present < 0 ? -1 : present - 1,
      Home: 0,
      End: -1,
    };
    const wanted = steps[event.key];
    if (event.key === "Tab") return this.destroy();
    if (wanted !== undefined) {
      event.preventDefault();
      items.at(wanted % items.length)?.focus();
    } else if (event.key.length === 1 && event.key !== " " && !event.ctrlKey && !event.metaKey) {
      this.#type(event.key, items, present);
    }
  }

  /** Goes to the next item that begins with the typed letters. */
  #type(letter: string, items: readonly HTMLElement[], present: number): void {
    const now = performance.now();
    this.#typed = (now - this.#typedAt < TYPING ? this.#typed : "") + letter.toLocaleLowerCase();
    this.#typedAt = now;
    const from = this.#typed.length > 1 ? present : present + 1;
    const order = [...items.slice(Math.max(from, 0)), ...items.slice(0, Math.max(from, 0))];
    order.find((item) => item.textContent.trim().toLocaleLowerCase().startsWith(this.#typed))?.focus();
  }

  destroy(): void {
    const { el } = this;
    if (!el) return;
    this.#scope.close();
    leave(el);
    this.el = undefined;
  }
}

/** Marks an item while a file is over it: nothing is hovered then. */
function markDropPlace({ type, currentTarget }: DragEvent): void {
  (currentTarget as Element).classList.toggle("over", type === "dragover");
}
