/** A question over the page, and the base of menus and of what the touch layout shows in place of popovers. */
import { makeid } from "../base/ids";
import { Scope } from "../base/scope";
import { buttonClass } from "./button";
import { element, html, icon, nothing, type Content, type Template } from "./html";
import { draw } from "./insert";
import { openLayer } from "./layers";
import { bgImagesCl } from "./pictures";
import type { Dialog, DialogOptions, WidgetHost } from "./widgets";

/** Dialogs that the person declined for good, by id. */
const DECLINED = "qu_rx";
/** Milliseconds: a press beside the panel only counts once the person has seen it. */
const SEEN = 500;

export interface DialogShape {
  /** The whole panel, instead of header, body and buttons. */
  readonly panel?: Template;
  readonly role?: "alertdialog" | "dialog";
  /** The accessible name of a panel without a header. */
  readonly label?: string;
}

export class WidgetDialog implements Dialog {
  el: HTMLElement | undefined;
  nomoreask: boolean;
  readonly #host: WidgetHost;
  readonly #options: DialogOptions;
  readonly #scope = new Scope();

  constructor(host: WidgetHost, options: DialogOptions, shape: DialogShape = {}) {
    this.#host = host;
    this.#options = options;
    this.nomoreask = options.nomoreask !== undefined;
    if (options.id !== undefined && this.#declined()[options.id] === true) return;
    this.el = this.#open(shape);
  }

  #open({ panel, role = "alertdialog", label }: DialogShape): HTMLElement {
    const { header, class: classes = "", removescroll, clbk, render } = this.#options;
    const title = `d${makeid().slice(0, 8)}`;
    const el = element(html`
      <div
        class="dialog ${classes}"
        role="${role}"
        aria-modal="true"
        aria-labelledby="${label === undefined ? title : nothing}"
        aria-label="${label ?? nothing}"
      >
        ${panel ?? this.#panel(title, header)}
      </div>
    `);
    document.body.append(el);
    this.#scope.own(openLayer(el, { modal: true, escape: () => this.#answer(this.#options.close, true) }));
    this.#closeBeside(el);
    clbk?.(el, this);
    // A page that never scrolls needs no lock
    if (removescroll && !document.documentElement.classList.contains("nooverflow")) {
      this.#host.scroll.offScroll();
      this.#scope.own(() => this.#host.scroll.onScroll());
    }
    render?.(el);
    void bgImagesCl(el);
    return el;
  }

  #panel(title: string, header: Content | undefined): Template {
    const { html: body, btn1text, btn2text, btn1kind = "strong", nomoreask, poll } = this.#options;
    const { success, fail, close } = this.#options;
    const { e } = this.#host;
    return html`
      <div class="dialog-panel" tabindex="-1">
        <button class="_close" aria-label="${e("close")}" @click=${() => this.#answer(close, true)}>
          ${icon("x")}
        </button>
        ${header ? html`<h2 class="header" id="${title}">${header}</h2>` : nothing} ${poll ? this.#poll() : nothing}
        ${body ? html`<div class="body" id="${header ? nothing : title}">${body}</div>` : nothing}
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
          <button class="btn2 button" @click=${() => this.#answer(fail, true)}>${btn2text ?? e("dcancel")}</button>
          <button class="btn1 ${buttonClass(btn1kind)}" @click=${() => this.#answer(success)}>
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
      const input = (currentTarget as Element).closest(".input")?.querySelector("input");
      if (input) input.value = "";
    };
    const field = (label: string, classes: string) => html`
      <span class="input ${classes}">
        <input aria-label="${label}" />
        <button class="icon-button" aria-label="${e("clearField")}" @click=${empty}>${icon("x", "small")}</button>
      </span>
    `;
    return html`
      <div class="poll stack">
        <p class="question description">${e("pollQuestion")}</p>
        ${field(e("pollQuestion"), "title")}
        <p class="options description">${e("pollOptions")}</p>
        ${[1, 2, 3, 4, 5].map(
          (number) =>
            html`<div class="poll-item" id="poll-item-${number}">${field(`${e("pollOptions")} ${number}`, "")}</div>`,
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

  #answer(callback: ((dialog: Dialog) => unknown) | undefined, declines = false): void {
    const { wrap, id } = this.#options;
    const result = callback?.(this);
    if (declines && id !== undefined) {
      this.#host.storage.setItem(DECLINED, JSON.stringify({ ...this.#declined(), [id]: true }));
    }
    if (!callback || !wrap || result) this.destroy();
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
    if (!this.el || this.#scope.closed) return;
    this.#options.destroy?.(this);
    this.#scope.close();
    this.el.remove();
    this.el = undefined;
    this.#options.onDestroy?.();
  }

  replacehtml(content: Content): void {
    const body = this.el?.querySelector(".body");
    if (body) draw(body, html`${content}`);
  }
}
