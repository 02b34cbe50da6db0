/**
 * Parts of an article for which the editor's own makers have nothing that fits: quotes, breaks, rows of pictures,
 * films, links.
 */
import type { BlockTool, BlockToolConstructorOptions, ToolboxConfig } from "@editorjs/editorjs";
import { parseVideo } from "../../base/video-link";
import type { Translate } from "../../localization/texts";
import { record, text } from "../../payloads/reading";
import { html, icon, nothing, render, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";

export interface BlockHost {
  readonly e: Translate;
  /** A picture as a data URL, small enough for an article. */
  readonly takePicture: (file: File) => Promise<string>;
  /** Tells the writer that a file can't be read as a picture. */
  readonly refusePicture: (file: File) => void;
  /** What a linked page says of itself. */
  readonly preview: (
    link: string,
  ) => Promise<{ readonly title?: string; readonly description?: string; readonly image?: string } | null>;
}

type Options = BlockToolConstructorOptions<Record<string, unknown>, { readonly host: BlockHost }>;

/**
 * The button in the editor's list of parts. `editor-words.ts` has its title in other languages. The editor takes its
 * icon as markup only.
 */
function button(title: string, path: string): ToolboxConfig {
  return {
    title,
    icon: `<svg viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round"><path d="${path}"/></svg>`,
  };
}

abstract class Part implements BlockTool {
  protected readonly host: BlockHost;
  protected data: Record<string, unknown>;
  protected readonly el = document.createElement("div");
  readonly #api: Options["api"];
  readonly #block: Options["block"];

  constructor({ api, data, config, block }: Options) {
    if (!config) throw new TypeError("The editor has no host");
    this.host = config.host;
    // A row of pictures comes as a list: this makes a record of it
    this.data = { ...data };
    this.#api = api;
    this.#block = block;
    this.el.className = "cdx-block article-part";
  }

  static get isReadOnlySupported(): boolean {
    return true;
  }

  protected abstract template(): Template;

  render(): HTMLElement {
    render(this.template(), this.el);
    return this.el;
  }

  protected change(data: Record<string, unknown>): void {
    this.data = { ...this.data, ...data };
    this.render();
    this.#block.dispatchChange();
  }

  /** For parts without words: what is typed there would be lost. */
  protected goOnBelow(): void {
    const { blocks, caret } = this.#api;
    const place = blocks.getBlockIndex(this.#block.id) + 1;
    blocks.insert(undefined, undefined, undefined, place, true);
    caret.setToBlock(place, "start");
  }

  save(): unknown {
    return this.data;
  }
}

export class Delimiter extends Part {
  static get toolbox(): ToolboxConfig {
    return button("Delimiter", "M5 12h.01M12 12h.01M19 12h.01");
  }

  protected template(): Template {
    return html`<div class="article_delimiter">${[1, 2, 3].map(() => icon("asterisk-simple"))}</div>`;
  }

  override save(): object {
    return {};
  }
}

export class Quote extends Part {
  static get toolbox(): ToolboxConfig {
    return button("Quote", "M6 17c2 0 4-2 4-5V7H5v5h3M16 17c2 0 4-2 4-5V7h-5v5h3");
  }

  static get sanitize(): object {
    return { text: { br: true, b: true, i: true, a: { href: true } }, caption: { br: true, b: true, i: true } };
  }

  protected template(): Template {
    const { e } = this.host;
    return html`<blockquote class="article_quote">
      <div class="article_quote_text" contenteditable="true" data-placeholder="${e("articleQuoteWords")}"></div>
      <div class="article_quote_author" contenteditable="true" data-placeholder="${e("articleQuoteAuthor")}"></div>
    </blockquote>`;
  }

  override render(): HTMLElement {
    if (this.el.childElementCount > 0) return this.el;
    super.render();
    const [words, author] = this.el.querySelectorAll<HTMLElement>("[contenteditable]");
    // `documentOf` has cleaned these words, and the page's rules let no script in them run
    if (words) words.innerHTML = text(this.data["text"]);
    if (author) author.innerHTML = text(this.data["caption"]);
    return this.el;
  }

  override save(): object {
    const [words, author] = [...this.el.querySelectorAll<HTMLElement>("[contenteditable]")].map((el) => el.innerHTML);
    return { text: words ?? "", caption: author ?? "" };
  }
}

export class PictureRow extends Part {
  static get toolbox(): ToolboxConfig {
    return button("Row of pictures", "M3 7h5v10H3zM10 5h8v14h-8zM20 7h1v10h-1z");
  }

  get #pictures(): readonly { readonly url: string; readonly caption?: string }[] {
    return Object.values(this.data).flatMap((item) => {
      const { url, caption } = record(item);
      return text(url) ? { url: text(url), ...(text(caption) && { caption: text(caption) }) } : [];
    });
  }

  protected template(): Template {
    const { e } = this.host;
    const remove = (place: number) => () => this.#set(this.#pictures.toSpliced(place, 1));
    const add = async ({ currentTarget }: Event) => {
      const { files } = currentTarget as HTMLInputElement;
      // All are begun at once: a reload brings back only pictures that have been begun
      const pictures = [...(files ?? [])].map((file) =>
        this.host.takePicture(file).catch(() => this.host.refusePicture(file)),
      );
      for (const picture of pictures) {
        const url = await picture;
        if (url) this.#set([...this.#pictures, { url }]);
      }
    };
    return html`<div class="thumbs">
      ${this.#pictures.map(
        ({ url }, place) =>
          html`<div class="thumb">
            <img src="${url}" alt="${e("pictureNumber", place + 1)}" />
            <button
              type="button"
              class="icon-button"
              aria-label="${e("pictureRemove", place + 1)}"
              @click=${remove(place)}
            >
              ${icon("x")}
            </button>
          </div>`,
      )}
      <label class="drop">
        ${icon("plus")}<span class="visually-hidden">${e("picturesAdd")}</span>
        <input class="visually-hidden" type="file" accept="image/*" multiple @change=${add} />
      </label>
    </div>`;
  }

  #set(pictures: readonly object[]): void {
    this.data = {};
    this.change(Object.fromEntries(pictures.entries()));
  }

  override save(): unknown {
    return this.#pictures;
  }

  validate(): boolean {
    return this.#pictures.length > 0;
  }
}

/** A part that is made from an address: a film or a link. */
abstract class Linked extends Part {
  #problem = "";
  /** What stands in the field. `half-links.ts` keeps it. */
  #typed = text(this.data["typed"]);
  protected abstract readonly sign: IconName;
  protected abstract readonly hint: string;
  /** The name under which the address is saved. */
  protected abstract readonly key: string;
  /** What is saved for an address, or why it can't be. */
  protected abstract read(link: string): Record<string, unknown> | string;

  protected template(): Template {
    const link = text(this.data["source"]) || text(this.data[this.key]);
    if (link)
      return html`<p class="inset">
        ${icon(this.sign)} <strong dir="auto">${text(record(this.data["meta"])["title"]) || link}</strong>
      </p>`;
    const type = ({ currentTarget }: Event) => (this.#typed = (currentTarget as HTMLInputElement).value);
    const take = () => this.#take(this.#typed.trim());
    const enter = (event: KeyboardEvent) => {
      if (event.key !== "Enter") return;
      event.preventDefault();
      event.stopPropagation();
      take();
      if (this.#isFinished) this.goOnBelow();
    };
    return html`<div class="field">
      <span class="input">
        ${icon(this.sign)}
        <input
          type="url"
          placeholder="${this.hint}"
          aria-label="${this.hint}"
          .value=${this.#typed}
          @input=${type}
          @change=${take}
          @keydown=${enter}
        />
      </span>
      ${this.#problem ? html`<span class="field-error" role="alert">${this.#problem}</span>` : nothing}
    </div>`;
  }

  #take(link: string): void {
    // Leaving the field after Enter calls this once more
    if (!link || this.#isFinished) return;
    const found = this.read(link);
    this.#problem = typeof found === "string" ? found : "";
    if (typeof found === "string") return void this.render();
    this.data = {};
    this.change(found);
  }

  get #isFinished(): boolean {
    return text(this.data[this.key]) !== "";
  }

  override save(): unknown {
    return this.#isFinished ? this.data : { typed: this.#typed };
  }

  validate(): boolean {
    return this.#isFinished || this.#typed.trim() !== "";
  }
}

export class Film extends Linked {
  static get toolbox(): ToolboxConfig {
    return button("Video", "M3 6h12v12H3zM15 10l6-3v10l-6-3");
  }

  protected readonly sign = "video-camera";
  protected readonly hint = this.host.e("e13016");
  protected readonly key = "embed";

  protected read(link: string): Record<string, unknown> | string {
    const { type, id } = parseVideo(link);
    if ((type !== "youtube" && type !== "vimeo") || !id) return this.host.e("e13165");
    const embed = type === "youtube" ? `https://www.youtube.com/embed/${id}` : `https://player.vimeo.com/video/${id}`;
    return { service: type, source: link, embed, caption: "" };
  }
}

export class LinkCard extends Linked {
  static get toolbox(): ToolboxConfig {
    return button("Link", "M9 15l6-6M8 8l3-3a4 4 0 0 1 6 6l-3 3M16 16l-3 3a4 4 0 0 1-6-6l3-3");
  }

  protected readonly sign = "link-simple";
  protected readonly hint = this.host.e("e13102");
  protected readonly key = "link";

  protected read(link: string): Record<string, unknown> | string {
    if (!/^https?:\/\//i.test(link) || !URL.canParse(link)) return this.host.e("e13103");
    void this.#preview(link);
    return { link };
  }

  /** The link stands already; what its page says of itself may come late, or never. */
  async #preview(link: string): Promise<void> {
    const page = await this.host.preview(link).catch(() => null);
    if (!page) return;
    const { title = "", description = "", image = "" } = page;
    this.change({ meta: { title, description, image: { url: image } } });
  }
}
