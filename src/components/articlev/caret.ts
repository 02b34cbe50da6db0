/**
 * Where somebody writes in an article, told in letters, so that it can be found again once a part has been drawn anew.
 */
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
