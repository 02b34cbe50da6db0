/** A picture in an article that somebody writes, with its caption. */
import { DOMSerializer, type Node } from "prosemirror-model";
import type { EditorView, NodeView } from "prosemirror-view";
import { drawnPicture, LOOKS } from "./schema";

/**
 * It stays in the page when it gets another address or look: somebody may be writing below it. Each picture comes into sight once it has loaded, and
 * leaves the line that somebody writes where it is.
 */
export function pictureView(node: Node, view: EditorView): NodeView {
  const draw = (given: Node) => DOMSerializer.renderSpec(document, drawnPicture(given));
  const { dom, contentDOM = null } = draw(node);
  let shown = new Image();
  let awaited = shown;
  const load = (picture: HTMLImageElement | null) => {
    if (!picture || picture.src === awaited.src) return;
    awaited = picture;
    const show = () => {
      if (awaited !== picture) return;
      holdLine(view, () => shown.replaceWith(picture));
      shown = picture;
    };
    picture.addEventListener("load", show, { once: true });
  };
  const first = dom.querySelector("img");
  if (first && first.naturalWidth > 0) {
    // The browser still has it, since it was dragged here or comes back: who dropped it sees it in that place
    awaited = shown = first;
  } else {
    first?.replaceWith(shown);
    load(first);
  }
  return {
    dom,
    contentDOM,
    update: (next) => {
      if (next.type !== node.type) return false;
      const fresh = draw(next).dom;
      for (const look of LOOKS) dom.classList.toggle(look, fresh.classList.contains(look));
      load(fresh.querySelector("img"));
      return true;
    },
    ignoreMutation: ({ type, target }) => type !== "selection" && !contentDOM?.contains(target),
  };
}

/** Keeps the line in which somebody writes where they see it while something gets another height. */
export function holdLine(view: EditorView, change: () => void): void {
  const heightOf = () => view.coordsAtPos(view.state.selection.head).top;
  const before = view.hasFocus() ? heightOf() : -1;
  change();
  if (before > 0 && before < innerHeight)
    scrollerOf(view.dom).scrollBy({ top: heightOf() - before, behavior: "instant" });
}

/** What scrolls: a window's content, or the page. */
export function scrollerOf(text: Element): Element {
  return text.closest(".wndcontent") ?? document.documentElement;
}
