/** Parts with controls of their own: rows of pictures, films, links, and those that only other clients know. */
import type { Node } from "prosemirror-model";
import { NodeSelection, Selection } from "prosemirror-state";
import type { EditorView, NodeView, NodeViewConstructor } from "prosemirror-view";
import { safeUrl, typedAddress } from "../../../base/safe-url";
import { linkCard } from "../../../cards/article";
import { choosesWord } from "../../../page/inputs";
import type { RecordOf } from "../../../payloads/payload";
import { record, text } from "../../../payloads/reading";
import { focused } from "../../../ui/focus";
import { html, icon, nothing, render, type Template } from "../../../ui/html";
import type { IconName } from "../../../ui/icon-names";
import { writeAt } from "./acts";
import type { TextHost } from "./article-text";
import { filmAt } from "./films";
import { pictureView } from "./picture-view";
import { picturesOf, shownPicture } from "./schema";

type Constructor = new (host: TextHost, node: Node, view: EditorView, place: () => number | undefined) => Part;

export function partViews(host: TextHost): Record<string, NodeViewConstructor> {
  const kinds: Record<string, Constructor> = {
    row: PictureRow,
    film: Film,
    link: LinkCard,
    unknown: Unknown,
    divider: Divider,
  };
  const own: Record<string, NodeViewConstructor> = Object.fromEntries(
    Object.entries(kinds).map(([name, View]) => [
      name,
      (node: Node, view: EditorView, place: () => number | undefined) => {
        const part = new View(host, node, view, place);
        part.draw();
        return part;
      },
    ]),
  );
  return { ...own, picture: pictureView };
}

abstract class Part implements NodeView {
  readonly dom = document.createElement("div");
  protected readonly host: TextHost;
  protected readonly view: EditorView;
  readonly #drawnAt: () => number | undefined;
  #node: Node;

  constructor(host: TextHost, node: Node, view: EditorView, place: () => number | undefined) {
    this.host = host;
    this.view = view;
    this.#drawnAt = place;
    this.#node = node;
    this.dom.className = "article-part";
    this.dom.contentEditable = "false";
    // The tools then act on this part
    this.dom.addEventListener("focusin", () => this.#mark());
    this.dom.addEventListener("keydown", (event) => this.#leave(event));
  }

  protected abstract template(): Template;

  protected get data(): unknown {
    return this.#node.attrs["data"];
  }

  draw(): void {
    render(this.template(), this.dom);
  }

  /** One that was moved meanwhile has been drawn anew. What it waited for still comes. */
  #place(): number | undefined {
    let place = this.#drawnAt();
    if (place === undefined)
      this.view.state.doc.forEach((node, start) => {
        if (node === this.#node) place = start;
      });
    return place;
  }

  /** `isStep`: it can be taken back by itself. */
  protected change(data: unknown, isStep = true): void {
    const place = this.#place();
    if (place === undefined) return;
    const { tr } = this.view.state;
    this.view.dispatch(tr.setNodeAttribute(place, "data", data).setMeta("addToHistory", isStep));
    this.#node = this.view.state.doc.nodeAt(place) ?? this.#node;
  }

  #mark(): void {
    const place = this.#place();
    const { doc, selection, tr } = this.view.state;
    if (place === undefined || (selection instanceof NodeSelection && selection.from === place)) return;
    this.view.dispatch(tr.setSelection(NodeSelection.create(doc, place)));
  }

  /** Keys that lead out of a field. One in which nothing stands goes with them. */
  #leave(event: KeyboardEvent): void {
    const { key, target } = event;
    if (!(target instanceof HTMLInputElement) || choosesWord(event)) return;
    const isEmpty = Object.keys(Object(this.data) as object).length === 0;
    const { view } = this;
    const { doc, tr } = view.state;
    const place = this.#place();
    if (place === undefined) return;
    const end = place + this.#node.nodeSize;
    if (isEmpty && ["Backspace", "Delete", "Escape"].includes(key)) {
      view.focus();
      view.dispatch(writeAt(tr.delete(place, end), place));
    } else if (["ArrowDown", "ArrowUp", "Escape"].includes(key)) {
      const [from, way] = key === "ArrowUp" ? [place, -1] : [end, 1];
      const words = Selection.findFrom(doc.resolve(from), way, true);
      if (!words) return;
      view.focus();
      // The address has become a link as its field lost the focus
      const { state } = view;
      view.dispatch(state.tr.setSelection(Selection.near(state.doc.resolve(words.head))).scrollIntoView());
    } else return;
    event.preventDefault();
  }

  protected goOnBelow(): void {
    const place = this.#place();
    if (place === undefined) return;
    // It scrolls to the caret only while it has the focus
    this.view.focus();
    this.view.dispatch(writeAt(this.view.state.tr, place + this.#node.nodeSize));
  }

  update(node: Node): boolean {
    if (node.type !== this.#node.type) return false;
    this.#node = node;
    this.draw();
    return true;
  }

  stopEvent({ target }: Event): boolean {
    return target instanceof Element && target.closest("input, button, label") !== null;
  }

  ignoreMutation(): boolean {
    return true;
  }
}

class Unknown extends Part {
  protected template(): Template {
    return html`<p class="inset note">${this.host.e("articlePartUnknown")}</p>`;
  }
}

class Divider extends Part {
  protected template(): Template {
    return html`<div class="article_delimiter">${[1, 2, 3].map(() => icon("asterisk-simple"))}</div>`;
  }
}

class PictureRow extends Part {
  get #pictures() {
    return picturesOf(this.data);
  }

  protected template(): Template {
    const { e, takePicture, refusePicture } = this.host;
    const add = async ({ currentTarget }: Event) => {
      const { files } = currentTarget as HTMLInputElement;
      // All are begun at once: a reload brings back only pictures that have been begun
      const pictures = [...(files ?? [])].map((file) => takePicture(file).catch(() => refusePicture(file.name)));
      // The field for files would take no letters
      if (this.#pictures.length === 0) this.goOnBelow();
      for (const picture of pictures) {
        const url = await picture;
        if (url) this.change([...this.#pictures, { url }]);
      }
    };
    return html`<div class="thumbs">
      ${this.#pictures.map(
        ({ url }, place) =>
          html`<div class="thumb">
            <img src="${shownPicture(url)}" alt="${e("pictureNumber", place + 1)}" />
            <button
              type="button"
              class="icon-button"
              aria-label="${e("pictureRemove", place + 1)}"
              @click=${() => this.change(this.#pictures.toSpliced(place, 1))}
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
}

/** A part that is made from an address. Until then the draft holds what stands in its field. */
abstract class Linked extends Part {
  #problem = "";
  protected abstract readonly sign: IconName;
  protected abstract readonly hint: string;
  /** The name under which the address is saved. */
  protected abstract readonly key: string;
  /** What is saved for an address, or why it can't be. */
  protected abstract read(link: string): RecordOf | string;

  protected show(link: string): Template {
    return html`<p class="inset">${icon(this.sign)} <strong>${link}</strong></p>`;
  }

  protected template(): Template {
    const data = record(this.data);
    const link = text(data["source"]) || text(data[this.key]);
    if (link) return this.show(link);
    const type = ({ currentTarget }: Event) => {
      const { value: typed } = currentTarget as HTMLInputElement;
      this.change(typed ? { typed } : {}, false);
    };
    const take = ({ currentTarget }: Event) => {
      const typed = (currentTarget as HTMLInputElement).value.trim();
      this.#take(typedAddress(typed) || typed);
    };
    // Who only looks something up in another window types on afterwards
    const leave = (event: Event) => event.currentTarget !== focused() && take(event);
    const enter = (event: KeyboardEvent) => {
      if (event.key !== "Enter") return;
      event.preventDefault();
      take(event);
      if (this.#isFinished) this.goOnBelow();
    };
    return html`<div class="field">
      <span class="input">
        ${icon(this.sign)}
        <input
          type="url"
          placeholder="${this.hint}"
          aria-label="${this.hint}"
          aria-invalid=${this.#problem ? "true" : nothing}
          .value=${text(data["typed"])}
          @input=${type}
          @blur=${leave}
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
    if (typeof found === "string") this.draw();
    else this.change(found);
  }

  get #isFinished(): boolean {
    return text(record(this.data)[this.key]) !== "";
  }
}

class Film extends Linked {
  protected readonly sign = "video-camera";
  protected readonly hint = this.host.e("e13016");
  protected readonly key = "embed";

  protected read(link: string): RecordOf | string {
    return filmAt(link) ?? this.host.e("e13165");
  }
}

class LinkCard extends Linked {
  protected readonly sign = "link-simple";
  protected readonly hint = this.host.e("e13102");
  protected readonly key = "link";

  protected override show(link: string): Template {
    return URL.canParse(link) ? linkCard(link, record(this.data)["meta"]) : super.show(link);
  }

  protected read(link: string): RecordOf | string {
    if (!safeUrl(link, "frame") || !URL.canParse(link)) return this.host.e("e13103");
    void this.#preview(link);
    return { link };
  }

  /** The link stands already; what its page says of itself may come late, or never. */
  async #preview(link: string): Promise<void> {
    const page = await this.host.preview(link).catch(() => null);
    if (!page || text(record(this.data)["link"]) !== link) return;
    const { title = "", description = "", image = "" } = page;
    this.change({ link, meta: { title, description, image: { url: image } } }, false);
  }
}
