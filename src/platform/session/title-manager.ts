/** The window's title: names the page, and blinks with a short notice until the person is back. */
import { decodeEntities } from "../../base/html-preview";
import type { SafeHtml } from "../../base/safe-html";

const PERIOD = 700;

export class TitleManager {
  readonly #productName: string;
  #title: string | undefined;
  #blinking: ReturnType<typeof setInterval> | undefined;

  constructor(productName: string) {
    this.#productName = productName;
  }

  /** A page without a name of its own has the product's. */
  page(name = ""): void {
    const title = name ? `${name} · ${this.#productName}` : this.#productName;
    if (this.#title === undefined) document.title = title;
    else this.#title = title;
  }

  /** Of markup only the words are shown. */
  add(text: string | SafeHtml): void {
    const notice = decodeEntities(text);
    clearInterval(this.#blinking);
    this.#title ??= document.title || this.#productName;
    let isNotice = false;
    this.#blinking = setInterval(() => {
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
}
