/**
 * A line to search with: results come up under it while somebody types, what was looked for last while it is empty, and Enter searches in
 * earnest. The top bar, the tag input, pages of authors and the store of mini-apps use it:
 *
 *     readonly #search = new SearchBox(
 *       {
 *         label: e("searchbyapplications"),
 *         fastsearch: async (words) => drawFound(await sdk.apps.find(words)),
 *         search: (words) => this.#show(words),
 *       },
 *       { e, draw: () => this.#draw() },
 *       scope,
 *     );
 *
 *     html`<header>${this.#search.draw()}</header>`
 */
import { latestOnly } from "../base/async";
import type { Scope } from "../base/scope";
import type { Translate } from "../localization/texts";
import { html, type Template } from "./html";
import { drawSearchBox } from "./search-box-template";

export interface SearchBoxOptions {
  /** Name of the line, and what stands in it while it is empty. */
  readonly label: string;
  /** Milliseconds between the last letter and the first results; 0 searches at every letter. */
  readonly time?: number;
  /** The box is busy until it has ended. */
  search?(words: string): Promise<unknown>;
  /** What shall come up under the line. */
  fastsearch?(words: string, signal: AbortSignal): Promise<Template | undefined>;
  /** What was looked for last. */
  last?(): Template | undefined;
  /** The line is empty now. Gets the words that a press took out, and nothing when somebody deleted them by hand. */
  clear?(words?: string): void;
  /** The magnifying glass was pressed with nothing in the line. */
  blank?(): void;
  /** Somebody has gone into the line. */
  active?(): void;
  /** Opens a window to search in, where a line would be too small. In its place stands a button. */
  mobile?(): void;
}

export interface SearchBoxHost {
  readonly e: Translate;
  draw(): void;
}

const PAUSE = 450;
let boxes = 0;

export class SearchBox {
  readonly options: SearchBoxOptions;
  readonly host: SearchBoxHost;
  readonly id = `search${++boxes}`;
  readonly #scope: Scope;
  readonly #fast: ReturnType<typeof latestOnly<Template | undefined>>;
  #stopWaiting = () => {};
  /** Counts searches in earnest, so that the end of an earlier one doesn't end the present one. */
  #searches = 0;
  #isSearching = false;
  #isFast = false;
  words = "";
  /** What the panel shows; it is open while there is something. */
  panel: Template | undefined;

  constructor(options: SearchBoxOptions, host: SearchBoxHost, scope: Scope) {
    this.options = options;
    this.host = host;
    this.#scope = scope;
    this.#fast = latestOnly(scope);
    scope.listen(document, "pointerdown", ({ target }) => {
      const box = document.getElementById(this.id);
      if (this.panel && target instanceof Node && !box?.contains(target)) this.close();
    });
  }

  get isBusy(): boolean {
    return this.#isSearching || this.#isFast;
  }

  draw(): Template {
    return drawSearchBox(this);
  }

  /** Writes into the line without searching. */
  setvalue(words: string): void {
    this.words = words;
    this.host.draw();
  }

  /** Somebody has written. */
  readonly type = (event: Event): void => {
    this.words = (event.target as HTMLInputElement).value;
    this.#stopWaiting();
    const { time = PAUSE } = this.options;
    if (this.words === "") {
      this.#dropFast();
      this.panel = undefined;
      this.showlast();
      this.options.clear?.();
    } else if (time === 0) void this.#fastsearch();
    else this.#stopWaiting = this.#scope.timeout(() => void this.#fastsearch(), time);
    this.host.draw();
  };

  readonly enter = (): void => {
    this.options.active?.();
    if (this.panel) return;
    if (this.words) void this.#fastsearch();
    else this.showlast();
  };

  /** Searches in earnest, by Enter or the magnifying glass. */
  readonly search = async (): Promise<void> => {
    const { search, blank } = this.options;
    this.#stopWaiting();
    this.#dropFast();
    this.close();
    if (this.words === "") return blank?.();
    if (!search) return;
    const mine = ++this.#searches;
    this.#isSearching = true;
    this.host.draw();
    try {
      await search(this.words);
    } catch {
      if (mine === this.#searches) this.#fail();
    }
    if (mine !== this.#searches || this.#scope.closed) return;
    this.#isSearching = false;
    this.host.draw();
  };

  /** Takes the words out. */
  readonly clear = (): void => {
    const { words } = this;
    this.#stopWaiting();
    this.#dropFast();
    this.words = "";
    this.close();
    this.options.clear?.(words);
    this.focus();
  };

  showlast(): void {
    const last = this.words === "" ? this.options.last?.() : undefined;
    if (!last) return;
    this.panel = last;
    this.host.draw();
  }

  close(): void {
    this.panel = undefined;
    this.host.draw();
  }

  focus(): void {
    document.getElementById(`${this.id}-line`)?.focus();
  }

  async #fastsearch(): Promise<void> {
    const { fastsearch } = this.options;
    if (!fastsearch || this.#isSearching || this.words === "") return;
    this.#isFast = true;
    this.host.draw();
    try {
      await this.#fast(
        (signal) => fastsearch(this.words, signal),
        (found) => this.#showFound(found),
      );
    } catch {
      this.#fail();
    }
  }

  #showFound(found: Template | undefined): void {
    this.#isFast = false;
    this.panel = found;
    this.host.draw();
  }

  #fail(): void {
    this.#showFound(html`<p class="note" role="alert">${this.host.e("searchFailed")}</p>`);
  }

  #dropFast(): void {
    this.#fast.cancel();
    this.#isFast = false;
  }
}
