/**
 * A field that looks for something while people write, with what it has found below it. What is found and how it looks is its owner's:
 *
 *     const box = new SearchBox(e, { label: e("searchbyapplications"), find: async (words) => html`<a class="list-row" …>` }, scope);
 *     html`<div class="bar-search">${box.el}</div>`
 *
 * The box draws itself; its owner may draw around it as often as it likes. On phones `search-window.ts` gives it a page of its own.
 */
import { latestOnly } from "../base/latest";
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import { isTablet } from "../page/device";
import { choosesWord } from "../page/inputs";
import { debounce } from "../page/pace";
import { html, icon, nothing, type Content, type Template } from "./html";
import { draw } from "./insert";
import "./kit/fields.css";
import "./kit/search.css";
import "./search-box.css";

export interface SearchOptions {
  /** What the empty field says; who hears the page knows the field by it. */
  readonly label: string;
  /** Milliseconds without a letter until it looks; 450 unless told otherwise. With 0 every letter counts. */
  readonly pause?: number;
  /** What is offered for these words, as links and buttons; nothing when nothing is. Late answers are dropped. */
  find?(words: string, search: Search): Promise<Content | undefined>;
  /** What the empty field offers. */
  recent?(search: Search): Promise<Content | undefined>;
  /** Enter or the glass. The list closes, and nothing is offered until this is done. */
  search?(words: string, search: Search): unknown;
  /** The glass, pressed beside an empty field. */
  blank?(): void;
  /** Takes the words as soon as this letter is written behind them; true empties the field. */
  take?(words: string, letter: string): boolean;
  /** The field has become empty. `words` are those that its button took away. */
  cleared?(words: string): void;
  /** Stands before the words, in place of the glass. */
  readonly start?: () => Content;
  /** What people press next, somewhere below the field: the list ends before it, or opens above the field where there is more room. */
  readonly next?: () => Element | null | undefined;
}

export interface Search {
  /** Aborted when nobody waits for the answer any more. */
  readonly signal: AbortSignal;
  /** What can be offered already, until the answer comes; should that fail, it stays. */
  offer(found: Content): void;
  /** Something was chosen: the list closes and the field is empty again. */
  done(): void;
  /** The list closes, the words stay. */
  close(): void;
}

const PAUSE = 450;
const LONGEST = 400;

export class SearchBox {
  readonly el = document.createElement("div");
  readonly #e: Translate;
  readonly #options: SearchOptions;
  readonly #ask: ReturnType<typeof latestOnly<Content | undefined>>;
  readonly #findSoon: () => void;
  readonly #closed: (() => void) | undefined;
  #found: Content | undefined;
  /** Offers are being looked for, or the search itself runs. */
  #state: "rests" | "finds" | "searches" = "rests";
  #isQuiet = false;
  /** What has become of the last words. */
  #news = "";
  /** Something was written since the last search, and its writer is still there. */
  #isDue = false;
  /** The words as they were when somebody last wrote here. */
  #noted = "";

  /** `closed` is told when the list has closed because the person has what they came for. */
  constructor(e: Translate, options: SearchOptions, scope: Scope, closed?: () => void) {
    this.#e = e;
    this.#options = options;
    this.#closed = closed;
    this.#ask = latestOnly(scope);
    const { pause = PAUSE } = options;
    const find = () => this.#isDue && this.#find();
    this.#findSoon = pause > 0 ? debounce(find, pause, scope) : find;
    this.el.className = "search-box";
    this.#draw();
    scope.listen(this.el, "keydown", (event) => this.#press(event));
    scope.listen(this.el, "focusout", ({ relatedTarget }) => {
      // Safari doesn't give buttons the focus that are pressed: then it goes nowhere, and the press is still to come
      if (relatedTarget instanceof Node && !this.el.contains(relatedTarget)) this.close();
    });
    scope.listen(document, "pointerdown", ({ target }) => {
      if (target instanceof Node && !this.el.contains(target)) this.close();
    });
  }

  get words(): string {
    return this.#field?.value ?? "";
  }

  /** Writes words into the field without searching for them. */
  set words(words: string) {
    if (this.#field) this.#field.value = words;
    this.#noted = words;
    this.#draw();
  }

  get #field(): HTMLInputElement | null {
    return this.el.querySelector("input");
  }

  focus(): void {
    this.#field?.focus();
  }

  /** Draws again what stands before the words, and says all in the present language. */
  refresh(): void {
    this.#draw();
  }

  close(): void {
    this.#isDue = false;
    if (this.#state === "finds") this.#rest();
    if (this.#found === undefined) return;
    this.#found = undefined;
    this.#draw();
  }

  #rest(): void {
    this.#ask.cancel();
    if (this.#state === "finds") this.#state = "rests";
    this.#draw();
  }

  #done(): void {
    this.#empty();
    if (this.#closed) this.#closed();
    else this.focusQuietly();
  }

  #empty(): void {
    this.words = "";
    this.#rest();
    this.close();
  }

  /**
   * Gives the field the focus without opening the list: the person has just left it, or has to see what stands below.
   */
  focusQuietly(): void {
    this.#isQuiet = true;
    this.focus();
    this.#isQuiet = false;
  }

  /** Tells who hears the page what has become of their words. */
  say(news: string): void {
    this.#news = news;
    this.#tell();
  }

  #hands(signal: AbortSignal): Search {
    return {
      signal,
      offer: (found) => {
        if (signal.aborted || this.#state !== "finds") return;
        this.#found = found;
        this.#draw();
      },
      done: () => this.#done(),
      close: () => {
        this.close();
        this.#closed?.();
      },
    };
  }

  /** What the words offer now, or what the empty field does. */
  #find(): void {
    const { find, recent } = this.#options;
    if (this.#state === "searches") return;
    const words = this.words.trim();
    const look = words ? find && ((hands: Search) => find(words, hands)) : recent;
    if (!look) return this.close();
    this.#state = "finds";
    this.#draw();
    const before = this.#found;
    const show = (found: Content | undefined) => {
      this.#state = "rests";
      this.#found = found;
      this.#draw();
    };
    this.#ask((signal) => look(this.#hands(signal)), show).catch(() => {
      const offered = this.#found === before ? nothing : this.#found;
      show(
        html`${offered}
          <p class="search-failed">${icon("warning-circle")}${this.#e("searchFailed")}</p>`,
      );
    });
  }

  async #search(): Promise<void> {
    const { search, blank } = this.#options;
    const words = this.words.trim();
    this.#rest();
    this.close();
    if (!words) return blank?.();
    if (!search) return;
    // Else a phone's keyboard would hide what is found
    if (isTablet()) this.#field?.blur();
    this.#state = "searches";
    this.#draw();
    try {
      await search(words, this.#hands(new AbortController().signal));
    } finally {
      this.#state = "rests";
      this.#draw();
    }
    this.#closed?.();
  }

  #type(event: Event): void {
    const { take, cleared } = this.#options;
    // Letters that a keyboard is still composing may change yet: nobody takes them from the writer
    const isTyped =
      event instanceof InputEvent && /^insert(Composition)?Text$/.test(event.inputType) && !event.isComposing;
    const written = isTyped || event instanceof CompositionEvent ? event.data : undefined;
    if (written && take?.(this.words, written.slice(-1))) return this.#empty();
    // Phones finish a word after Enter, too: the list would open again over what was found
    if (this.words === this.#noted) return;
    this.#noted = this.words;
    this.#news = "";
    this.#draw();
    this.#isDue = true;
    if (this.words) return this.#findSoon();
    this.#rest();
    cleared?.("");
    this.#find();
  }

  #clear(): void {
    const { words } = this;
    this.#empty();
    this.focusQuietly();
    this.#options.cleared?.(words);
  }

  #press(event: KeyboardEvent): void {
    if (choosesWord(event)) return;
    const isField = event.target === this.#field;
    if (event.key === "Enter" && isField) {
      // Else Enter would send the form around the field
      event.preventDefault();
      void this.#search().catch((error: unknown) => reportError(error));
    } else if (event.key === "Escape" && this.#found !== undefined) {
      event.preventDefault();
      this.focusQuietly();
      this.close();
    } else if (event.key === "ArrowDown" || event.key === "ArrowUp") this.#move(event, isField);
  }

  /** The arrows lead from the field through all that was found, and back. */
  #move(event: KeyboardEvent, isField: boolean): void {
    const stops = this.#stops;
    const present = stops.findIndex((stop) => stop === document.activeElement);
    if (!isField && present < 0) return;
    event.preventDefault();
    if (isField && this.#found === undefined) return this.#find();
    const next = event.key === "ArrowDown" ? present + 1 : isField ? stops.length - 1 : present - 1;
    if (next < 0) this.focusQuietly();
    else stops[Math.min(next, stops.length - 1)]?.focus();
  }

  #draw(): void {
    const { label, start } = this.#options;
    this.el.classList.toggle("active", this.#found !== undefined);
    const glass = html`<button
      class="search-glass"
      type="button"
      tabindex="-1"
      aria-hidden="true"
      @click=${() => void this.#search().catch((error: unknown) => reportError(error))}
    >
      ${icon("magnifying-glass")}
    </button>`;
    draw(
      this.el,
      html`<div
          class="input ${start ? "input-tags" : "input-quiet"}"
          aria-busy=${String(this.#state !== "rests")}
          @click=${({ target, currentTarget }: Event) => target === currentTarget && this.focus()}
        >
          ${start ? start() : glass}
          <input
            type="text"
            role="searchbox"
            dir="auto"
            enterkeyhint="search"
            placeholder=${label}
            aria-label=${label}
            maxlength=${LONGEST}
            autocomplete="off"
            autocorrect="off"
            autocapitalize="none"
            spellcheck="false"
            @input=${(event: Event) => this.#type(event)}
            @compositionend=${(event: Event) => this.#type(event)}
            @focus=${() => !this.#isQuiet && this.#find()}
            @click=${() => this.#state === "rests" && this.#found === undefined && this.#find()}
          />
          <span class="spinner" aria-hidden="true"></span>
          ${this.words ? this.#emptyButton() : nothing}
        </div>
        ${this.#found === undefined ? nothing : html`<div class="search-panel customscroll" tabindex="-1">${this.#found}</div>`}
        <span class="visually-hidden" role="status"></span>`,
    );
    this.#place();
    this.#tell();
  }

  #place(): void {
    const panel = this.el.querySelector<HTMLElement>(".search-panel");
    const next = panel && this.#options.next?.();
    if (!panel || !next) return;
    const { top, bottom } = this.el.getBoundingClientRect();
    const frame = this.el.closest(".wndcontent")?.getBoundingClientRect().top;
    const above = top - (frame ?? document.querySelector(".top-bar")?.getBoundingClientRect().bottom ?? 0);
    const below = next.getBoundingClientRect().top - bottom;
    panel.classList.toggle("search-above", above > below);
    panel.style.setProperty("--room", `${Math.max(above, below)}px`);
  }

  #emptyButton(): Template {
    return html`<button
      class="icon-button"
      type="button"
      aria-label=${this.#e("searchEmpty")}
      @click=${() => this.#clear()}
    >
      ${icon("x-circle")}
    </button>`;
  }

  /** Who hears the page is told that something has appeared below the field. */
  #tell(): void {
    const status = this.el.querySelector("[role=status]");
    const text = this.#found === undefined ? this.#news : this.#e("searchFound", this.#stops.length);
    if (status && status.textContent !== text) status.textContent = text;
  }

  /** All links and buttons in the list. Tab may pass a long list by; the arrows reach each of them. */
  get #stops(): HTMLElement[] {
    return [...this.el.querySelectorAll<HTMLElement>(".search-panel :is(a[href], button:enabled)")];
  }
}
