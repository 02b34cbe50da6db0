/**
 * Where somebody writes in an article, told in letters, so that it can be found again once a part has been drawn anew.
 */
import type { Scope } from "../../base/scope";
import type { Caret } from "./steps";

export function caretIn(parts: readonly HTMLElement[]): Caret | undefined {
  const { focusNode, focusOffset } = getSelection() ?? {};
  const place = parts.findIndex((part) => part.contains(focusNode ?? null));
  const part = parts[place];
  if (!part || !focusNode) return undefined;
  const before = new Range();
  before.setStart(part, 0);
  before.setEnd(focusNode, focusOffset ?? 0);
  return { place, letters: before.toString().length };
}

export function putCaret(part: HTMLElement, letters: number): void {
  const texts = document.createTreeWalker(part, NodeFilter.SHOW_TEXT);
  let left = letters;
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const { length } = node.nodeValue ?? "";
    if (left <= length) {
      const field = node.parentElement?.closest<HTMLElement>("[contenteditable=true]");
      field?.focus({ preventScroll: true });
      if (field) getSelection()?.collapse(node, left);
      return;
    }
    left -= length;
  }
}

/**
 * Whoever has chosen a picture goes on with its caption. The package puts the caret there before the caption can be seen:
 * it gets no focus, and what is typed would be lost.
 */
export function goOnInCaption(holder: HTMLElement, scope: Scope): void {
  const hear = ({ target }: Event) => {
    const part = target instanceof Element ? target.closest(".image-tool") : undefined;
    const caption = part?.querySelector<HTMLElement>(".image-tool__caption");
    // The package shows it by the same event
    if (caption?.contains(getSelection()?.anchorNode ?? null)) setTimeout(() => caption.focus());
  };
  scope.listen(holder, "load", hear, { capture: true });
}
