/** A question over the page, and the base of what the touch layout shows in place of popovers. */
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { leave } from "./arrivals";
import { buttonClass } from "./button";
import { element, html, icon, nothing, type Content, type Template } from "./html";
import { draw } from "./insert";
import { openLayer } from "./layers";
import { showBackgrounds } from "./pictures";
import type { Dialog, DialogOptions, WidgetHost } from "./widgets";
import { isWorking, working } from "./working";

/** Dialogs that the person declined for good, by id. */
const DECLINED = "qu_rx";
/** Milliseconds: a press beside the panel only counts once the person has seen it. */
const SEEN = 500;

const open = new Set<WidgetDialog>();

/** Closes all questions without an answer. */
export function closeDialogs(): void {
  for (const dialog of open) dialog.destroy();
}

export interface DialogShape {
  /** The whole panel, instead of header, body and buttons. */
  readonly panel: Template;
  /** The accessible name. */
  readonly label: string;
}

export class WidgetDialog implements Dialog {
  el: HTMLElement | undefined;
  nomoreask: boolean;
  readonly #host: WidgetHost;
  readonly #options: DialogOptions;
  readonly #scope = new Scope();

  constructor(host: WidgetHost, options: DialogOptions, shape?: DialogShape) {
    this.#host = host;
    this.#options = options;
    this.nomoreask = options.nomoreask !== undefined;
    if (options.id === undefined || this.#declined()[options.id] !== true) this.#open(shape);
  }

  #open(shape: DialogShape | undefined): void {
    const { header, html: body, class: classes = "", poll, removescroll, clbk, render } = this.#options;
    const id = `d${makeid().slice(0, 8)}`;
    const title = header ? `${id}-title` : `${id}-text`;
    const label = shape?.label ?? (header || body ? undefined : this.#host.e("pollQuestion"));
    const el = element(html`
      <div
        class="dialog ${classes}"
        role="${shape || poll ? "dialog" : "alertdialog"}"
        aria-modal="true"
        aria-label="${label ?? nothing}"
        aria-labelledby="${label === undefined ? title : nothing}"
        aria-describedby="${header && body ? `${id}-text` : nothing}"
      >
        ${shape?.panel ?? this.#panel(id)}
      </div>
    `);
    this.el = el;
    document.body.append(el);
    open.add(this);
    this.#scope.own(() => open.delete(this));
    const focus = this.#firstChoice(el);
    const escape = () => void this.#answer(el, this.#options.close, true);
    this.#scope.own(openLayer(el, { modal: true, escape, focus }));
    this.#closeBeside(el);
    clbk?.(el, this);
    // A page that never scrolls needs no lock
    if (removescroll && !this.#scope.closed && !document.documentElement.classList.contains("nooverflow")) {
      this.#host.scroll.offScroll();
      this.#scope.own(() => this.#host.scroll.onScroll());
    }
    render?.(el);
    void showBackgrounds(el).catch(() => {});
  }

  /** What has the focus first. Enter takes the main button, unless that would destroy or spend something. */
  #firstChoice(el: HTMLElement): HTMLElement | undefined {
    const { poll, btn1kind = "strong" } = this.#options;
    const harmless = btn1kind === "danger" || btn1kind === "accent" ? ".btn2" : ".btn1";
    const find = (selector: string) => el.querySelector<HTMLElement>(selector);
    return (poll && find(".poll input")) || find(harmless) || find(".btn1") || find("[tabindex='-1']") || undefined;
  }

  #panel(id: string): Template {
    const { header, html: body, btn1text, btn2text, btn1kind = "strong", nomoreask, poll } = this.#options;
    const { success, fail, close, class: classes = "" } = this.#options;
    const { e } = this.#host;
    const answer =
      (callback: DialogOptions["success"], declines?: boolean) =>
      ({ currentTarget }: Event) =>
        void this.#answer(currentTarget as Element, callback, declines);
    // Class `one`: there is nothing to decline
    const second = /(^|\s)one(\s|$)/.test(classes)
      ? nothing
      : html`<button class="btn2 button" @click=${answer(fail, true)}>${btn2text ?? e("dcancel")}</button>`;
    return html`
      <div class="dialog-panel" tabindex="-1">
        <button class="_close" aria-label="${e("close")}" @click=${answer(close, true)}>${icon("x")}</button>
        ${header ? html`<h2 class="header" id="${id}-title">${header}</h2>` : nothing} ${poll ? this.#poll() : nothing}
        ${body ? html`<div class="body" id="${id}-text">${body}</div>` : nothing}
        ${
          nomoreask
            ? html`<label class="choice nomoreaskWrapper">
                <input
                  class="check"
                  type="checkbox"
                  checked
                  @change=${({ target }: Event) => (this.nomoreask = (target as HTMLInputElement).checked)}
                />
                <span>${nomoreask}</span>
              </label>`
            : nothing
        }
        <div class="dialog-buttons buttons">
          ${second}
          <button class="btn1 ${buttonClass(btn1kind)}" ?deliberate=${second !== nothing} @click=${answer(success)}>
            ${btn1text ?? e("daccept")}
          </button>
        </div>
      </div>
    `;
  }

  /** The post composer's questions with up to five answers; it reads the fields by itself. */
  #poll(): Template {
    const { e } = this.#host;
    const empty = ({ currentTarget }: Event) => {
      const input = (currentTarget as Element).parentElement?.querySelector("input");
      if (!input) return;
      input.value = "";
      input.focus();
    };
    const field = (label: string) => html`
      <span class="input">
        <input aria-label="${label}" />
        <button
          class="icon-button"
          aria-label="${e("labelled", { label: e("clearField"), value: label })}"
          @click=${empty}
        >
          ${icon("x", "small")}
        </button>
      </span>
    `;
    return html`
      <div class="poll stack">
        <p class="question description">${e("pollQuestion")}</p>
        <div class="title">${field(e("pollQuestion"))}</div>
        <p class="options description">${e("pollOptions")}</p>
        ${[1, 2, 3, 4, 5].map(
          (number) =>
            html`<div class="poll-item" id="poll-item-${number}">${field(`${e("pollOptions")} ${number}`)}</div>`,
        )}
      </div>
    `;
  }

  /** A press that begins and ends beside the panel closes without an answer. */
  #closeBeside(el: HTMLElement): void {
    let began = false;
    this.#scope.timeout(() => {
      this.#scope.listen(el, "pointerdown", ({ target }) => (began = target === el));
      this.#scope.listen(el, "click", ({ target }) => {
        if (began && target === el) this.destroy();
      });
    }, SEEN);
  }

  async #answer(pressed: Element, callback: DialogOptions["success"], declines = false): Promise<void> {
    if (isWorking(pressed)) return;
    const { wrap, id } = this.#options;
    const result = callback?.(this);
    if (declines && id !== undefined) {
      this.#host.storage.setItem(DECLINED, JSON.stringify({ ...this.#declined(), [id]: true }));
    }
    const ends = !callback || !wrap || (result instanceof Promise ? await working(pressed, result) : result);
    if (ends) this.destroy();
  }

  #declined(): Readonly<Record<string, unknown>> {
    try {
      const stored: unknown = JSON.parse(this.#host.storage.getItem(DECLINED) ?? "{}");
      return typeof stored === "object" && stored !== null ? (stored as Record<string, unknown>) : {};
    } catch {
      return {};
    }
  }

  destroy(): void {
    const { el } = this;
    if (!el || this.#scope.closed) return;
    this.#scope.close();
    try {
      this.#options.destroy?.(this);
    } finally {
      leave(el);
      this.el = undefined;
      this.#options.onDestroy?.();
    }
  }

  replacehtml(content: Content): void {
    const body = this.el?.querySelector(".body");
    if (body) draw(body, html`${content}`);
  }
}
