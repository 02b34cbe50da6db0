/** Links among an article's words: the field for the address, and the mark that they get. */
import type { Mark, Node } from "prosemirror-model";
import { Selection, type EditorState } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { safeUrl, typedAddress } from "../../../base/safe-url";
import type { Translate } from "../../../localization/texts";
import { text } from "../../../payloads/reading";
import { takeFocus } from "../../../ui/focus";
import { html, icon, nothing, type Template } from "../../../ui/html";
import { schema } from "./schema";

const { anchor } = schema.marks;

/** The field for an address. It takes the place of the tools until the link is set, or somebody writes on. */
export class LinkField {
  isOpen = false;
  #isWrong = false;
  readonly #e: Translate;
  readonly #draw: () => void;

  constructor(e: Translate, draw: () => void) {
    this.#e = e;
    this.#draw = draw;
  }

  open(holder: Element): void {
    this.isOpen = true;
    this.#isWrong = false;
    this.#draw();
    const field = holder.querySelector("input");
    if (!field) return;
    takeFocus(field);
    // A new address takes the place of the former one
    field.select();
  }

  close(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.#draw();
  }

  template(view: EditorView): Template {
    const e = this.#e;
    const take = (event: Event) => {
      event.preventDefault();
      const { value } = (event.currentTarget as HTMLFormElement).elements.namedItem("address") as HTMLInputElement;
      this.#isWrong = !setLink(view, value.trim());
      if (this.#isWrong) this.#draw();
      else view.focus();
    };
    const leave = (event: KeyboardEvent) => {
      if (event.key !== "Escape") return;
      // Otherwise the window around the editor would close as well
      event.preventDefault();
      view.focus();
    };
    return html`<form class="row" @submit=${take} @keydown=${leave}>
      <input
        class="input"
        name="address"
        inputmode="url"
        autocapitalize="none"
        placeholder="${e("e13102")}"
        aria-label="${e("e13102")}"
        aria-invalid=${this.#isWrong ? "true" : nothing}
        .value=${meantIn(view.state).href}
      />
      <button class="icon-button" aria-label="${e("add")}">${icon("check")}</button>
      <button type="button" class="icon-button" aria-label="${e("close")}" @click=${() => view.focus()}>
        ${icon("x")}
      </button>
      ${this.#isWrong ? html`<span class="field-error" role="alert">${e("e13103")}</span>` : nothing}
    </form>`;
  }
}

/** In a real link browsers end a word that is composed where the link ends, and phones would write it twice. */
export function linkView({ attrs }: Mark): { readonly dom: HTMLElement } {
  const dom = document.createElement("a");
  dom.role = "link";
  dom.dataset["href"] = text(attrs["href"]);
  return { dom };
}

interface Meant {
  readonly from: number;
  readonly to: number;
  readonly href: string;
}

/** The marked words, or the whole link in which the caret stands. */
function meantIn({ doc, selection: { from, to, empty, $from } }: EditorState): Meant {
  const linkOf = (node: Node | null) => node && anchor.isInSet(node.marks);
  if (!empty) {
    let href = "";
    doc.nodesBetween(from, to, (node) => {
      href ||= text(linkOf(node)?.attrs["href"]);
    });
    return { from, to, href };
  }
  const link = linkOf($from.nodeBefore);
  if (!link || !linkOf($from.nodeAfter)?.eq(link)) return { from, to, href: "" };
  let [start, end] = [$from.start(), $from.end()];
  $from.parent.forEach((node, offset) => {
    const place = $from.start() + offset;
    if (link.isInSet(node.marks)) return;
    if (place < from) start = place + node.nodeSize;
    else end = Math.min(end, place);
  });
  return { from: start, to: end, href: text(link.attrs["href"]) };
}

/**
 * Links the words that are meant; without an address they have no link any more. Who types on does so behind it. Answers false if that is no address to
 * which links may lead.
 */
function setLink(view: EditorView, given: string): boolean {
  const href = safeUrl(typedAddress(given));
  if (given && !href) return false;
  const { tr } = view.state;
  const { from, to } = meantIn(view.state);
  const end = from === to ? to + given.length : to;
  if (from === to && given) tr.insertText(given, from);
  tr.removeMark(from, end, anchor);
  if (href) tr.addMark(from, end, anchor.create({ href }));
  view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(end), -1)).scrollIntoView());
  return true;
}
