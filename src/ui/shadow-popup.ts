/**
 * A small window with styles of its own: neither the page's reach it nor do its own reach the page. For invitations and other things that
 * a deployment lays over the application:
 *
 *     new ShadowPopup({
 *       title: e("desktopPopupTitle"),
 *       buttons: { later: { text: e("desktopPopupDisagree"), actions: { click: ({ instance }) => instance.hide() } } },
 *       appear: () => isTime(),
 *     });
 *
 * Building takes a moment, above all when parts of it lie at an address. What can't be had is never shown.
 */
import type { SafeHtml } from "../base/safe-html";
import { fetchFile } from "../page/requests";
import { html, render, type Content } from "./html";
import { cleanOptions, cleanTemplate } from "./shadow-popup-cleaning";
import defaultStyles from "./shadow-popup-styles.css?inline";

export interface ShadowPopupOptions {
  /** Address of a record that holds all other options. Such a popup shows itself only when somebody calls `show`. */
  readonly url?: string;
  /** The element that the popup lives in; without one it makes its own. */
  readonly shadowParent?: HTMLElement;
  readonly shadowMode?: ShadowRootMode;
  /** In place of the usual build. Tags such as "{%heading%}" stand for what `variables` give. */
  readonly template?: SafeHtml | { readonly url: string };
  readonly variables?: Readonly<Record<string, () => Content>>;
  /** Addresses that end in ".css", and styles as they are. */
  readonly stylesheets?: readonly string[];
  /** Addresses of style sheets with fonts; those can only be loaded by the page itself. */
  readonly fonts?: readonly string[];
  readonly title?: Content;
  readonly content?: Content;
  readonly buttons?: Readonly<Record<string, ShadowPopupButton>>;
  onTransitionStart?(instance: ShadowPopup): void;
  onTransitionEnd?(instance: ShadowPopup): void;
  /** Asked once it is built: whether it comes up at once. */
  appear?(instance: ShadowPopup): boolean | undefined;
}

export interface ShadowPopupButton {
  /** "button" without it; "a" for a link. */
  readonly type?: string;
  readonly text: Content;
  /** Without an `id` among them the button's key is its id. */
  readonly attributes?: Readonly<Record<string, string>>;
  readonly actions?: Readonly<Record<string, (pressed: ShadowPopupPress) => void>>;
}

export interface ShadowPopupPress {
  readonly button: HTMLElement;
  readonly event: Event;
  readonly instance: ShadowPopup;
}

const USUAL = html`<div class="popup" role="dialog" aria-labelledby="heading">
  <div class="holder">
    <div class="header" id="heading">{%heading%}</div>
    <div class="content">{%content%}</div>
    <div class="buttons">{%buttons%}</div>
  </div>
</div>`;
let popups = 0;

export class ShadowPopup {
  options: ShadowPopupOptions;
  /** Once it is built. */
  popup: HTMLElement | undefined;
  /** Once it was shown. */
  holder: ShadowRoot | undefined;
  readonly stylesheets = document.createElement("style");
  #parent: HTMLElement | undefined;
  #ending: ReturnType<typeof setTimeout> | undefined;

  constructor(options: ShadowPopupOptions) {
    this.options = options;
    // If it can't be built, nobody misses it
    this.#build().catch(() => {});
  }

  /** Asked for before it is built, it does nothing. */
  show(): void {
    const { popup } = this;
    if (!popup) return;
    this.#parent ??= this.#makeParent();
    if (!this.holder) {
      this.holder = this.#parent.attachShadow({ mode: this.options.shadowMode ?? "open" });
      popup.classList.add("loading");
      this.holder.append(this.stylesheets, popup);
      setTimeout(() => this.transition("", "", () => popup.classList.remove("loading")), 10);
    }
    if (!this.#parent.isConnected) document.body.append(this.#parent);
    this.transition("visible", "hidden");
  }

  /** It stays in the page and can be shown again. */
  hide(): void {
    this.transition("hidden", "visible");
  }

  /** Changes classes and waits as long as the popup's styles say. A later one takes the place of an earlier one, `done` included. */
  transition(add = "", remove = "", done?: () => void): void {
    const { popup, options } = this;
    if (!popup) return;
    const seconds = Number.parseFloat(getComputedStyle(popup).transitionDuration) || 0;
    popup.classList.add(...names(add), "transition");
    popup.classList.remove(...names(remove));
    options.onTransitionStart?.(this);
    clearTimeout(this.#ending);
    this.#ending = setTimeout(() => {
      popup.classList.remove("transition");
      done?.();
      options.onTransitionEnd?.(this);
    }, seconds * 1000);
  }

  async #build(): Promise<void> {
    const { url } = this.options;
    if (url) this.options = cleanOptions(JSON.parse(await (await fetchFile(url)).text()));
    const { stylesheets = [], fonts = [], appear } = this.options;
    const pageStyles = document.createElement("style");
    pageStyles.textContent = fonts.map(imported).join("\n");
    document.head.append(pageStyles);
    const sheets = stylesheets.length > 0 ? stylesheets : [defaultStyles];
    this.stylesheets.textContent = sheets.map((sheet) => (sheet.endsWith(".css") ? imported(sheet) : sheet)).join("\n");
    this.popup = this.#fill(await this.#draw());
    if (appear?.(this)) this.show();
  }

  async #draw(): Promise<HTMLElement> {
    const { template } = this.options;
    const markup =
      template && "url" in template ? cleanTemplate(await (await fetchFile(template.url)).text()) : template;
    const popup = drawn(markup ?? USUAL).firstElementChild;
    if (!(popup instanceof HTMLElement)) throw new TypeError("The template holds no element");
    return popup;
  }

  #fill(popup: HTMLElement): HTMLElement {
    const { title = "", content = "", variables } = this.options;
    const values: Readonly<Record<string, () => Content>> = {
      "{%heading%}": () => title,
      "{%content%}": () => content,
      "{%buttons%}": () => this.#drawButtons(),
      ...variables,
    };
    const texts: Text[] = [];
    const walker = document.createTreeWalker(popup, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) texts.push(walker.currentNode as Text);
    for (const [tag, value] of Object.entries(values))
      for (const text of texts)
        // A text with several tags belongs to the first of them, and is gone for the others
        if (popup.contains(text) && text.data.includes(tag)) text.replaceWith(...drawn(value()).childNodes);
    return popup;
  }

  #drawButtons(): Content {
    return Object.entries(this.options.buttons ?? {}).map(
      ([key, { type = "button", text, attributes, actions = {} }]) => {
        const button = document.createElement(type);
        const { class: classes = "", ...others } = { id: key, ...attributes };
        button.classList.add("button", ...names(classes));
        for (const [name, value] of Object.entries(others)) button.setAttribute(name, value);
        for (const [name, action] of Object.entries(actions))
          button.addEventListener(name, (event) => action({ button, event, instance: this }));
        button.append(...drawn(text).childNodes);
        return button;
      },
    );
  }

  #makeParent(): HTMLElement {
    const { shadowParent } = this.options;
    if (shadowParent) return shadowParent;
    const parent = document.createElement("div");
    parent.className = `shadow-popup-${++popups}`;
    return parent;
  }
}

function drawn(content: Content): HTMLElement {
  const place = document.createElement("div");
  render(html`${content}`, place);
  return place;
}

function names(classes: string): readonly string[] {
  return classes.split(/\s+/).filter(Boolean);
}

/** The time makes browsers ask for the sheet as it is now. Reading the address escapes whatever could end the rule. */
function imported(address: string): string {
  return `@import url("${new URL(address, document.baseURI).href}?t=${Math.round(Date.now() / 1000)}");`;
}
