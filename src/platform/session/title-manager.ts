/** Names the page: in the window's title, which blinks with a short notice until the person is back, and in the bar of phones. */
import { decodeEntities } from "../../base/html-preview";
import type { SafeHtml } from "../../base/safe-html";
import type { Content } from "../../ui/html";

const PERIOD = 700;

export class TitleManager {
  /** Run when the page may have another name. */
  readonly clbks = new Map<string, () => void>();
  readonly #productName: string;
  #name = "";
  /** Names of the windows over the page. */
  readonly #over = new Map<symbol, string>();
  #kind: Content | undefined;
  #title: string | undefined;
  #blinking: ReturnType<typeof setInterval> | undefined;

  constructor(productName: string) {
    this.#productName = productName;
  }

  /** Short enough for a bar: what kind of page it is where all of its kind are called the same, else its name. */
  get heading(): Content {
    return this.#kind || this.#name;
  }

  /** Another page stands. Its `kind` is what stands over it when it is a window. */
  opened(name?: string, kind?: Content): void {
    this.#kind = kind;
    this.page(name || (typeof kind === "string" ? kind : ""));
    this.#tell();
  }

  /** A page without a name of its own has the product's. */
  page(name = ""): void {
    if (name !== this.#name) {
      this.#name = name;
      this.#tell();
    }
    this.#write();
  }

  /** A window stands over the page, with a name of its own. Answers what to call when it has gone. */
  window(name: string): () => void {
    const window = Symbol(name);
    this.#over.set(window, name);
    this.#write();
    return () => {
      this.#over.delete(window);
      this.#write();
    };
  }

  #write(): void {
    const name = [...this.#over.values()].at(-1) ?? this.#name;
    const title = name ? `${name} · ${this.#productName}` : this.#productName;
    if (this.#title === undefined) document.title = title;
    else this.#title = title;
  }

  /** Of markup only the words are shown. `isOver` ends it where nobody calls `clear`. */
  add(text: string | SafeHtml, isOver = () => false): void {
    const notice = decodeEntities(text);
    clearInterval(this.#blinking);
    this.#title ??= document.title || this.#productName;
    let isNotice = false;
    this.#blinking = setInterval(() => {
      if (isOver()) return this.clear();
      isNotice = !isNotice;
      document.title = isNotice ? notice : (this.#title ?? this.#productName);
    }, PERIOD);
  }

  clear(): void {
    clearInterval(this.#blinking);
    this.#blinking = undefined;
    if (this.#title !== undefined) document.title = this.#title;
    this.#title = undefined;
  }

  #tell(): void {
    for (const listener of this.clbks.values()) listener();
  }
}
