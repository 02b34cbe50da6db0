/**
 * Keys that the editor's package handles badly: typing over several marked parts, Escape in its menus, which closes the
 * whole window with them, Enter after searching there, and Ctrl+Z after parts were split or joined.
 */
import type EditorJS from "@editorjs/editorjs";
import type { Scope } from "../../base/scope";
import { choosesWord } from "../../page/inputs";
import type { WrittenBlocks } from "./written-blocks";

const MENU = ".ce-popover--opened";
const SEARCH = ".cdx-search-field__input";
const MARKED = ".ce-block--selected";

/** Hears them before the package does, which listens at the document. */
export function hearKeys(holder: HTMLElement, editor: EditorJS, blocks: WrittenBlocks, scope: Scope): void {
  const hear = (event: KeyboardEvent) => {
    const { key, target, isComposing } = event;
    // While a picture or whole parts are marked, the focus is on the page's body
    const isHere = target === document.body || (target instanceof Node && holder.contains(target));
    if (!isHere || holder.closest("[inert]")) return;
    // Otherwise each Chinese or Japanese word would begin a new part in Safari
    if (key === "Enter" && choosesWord(event)) return event.stopImmediatePropagation();
    if (isComposing) return;
    const marked = blocks.parts.flatMap((part, place) => (part.matches(MARKED) ? place : []));
    // Otherwise the window around the editor would close as well
    if (key === "Escape" && (marked.length > 0 || holder.querySelector(MENU))) return event.preventDefault();
    if (target instanceof HTMLInputElement) {
      if (key === "Enter" && target.value && target.matches(SEARCH)) takeFirst(event, target.closest(MENU));
      return;
    }
    const way = wayOf(event);
    if (way) {
      event.preventDefault();
      event.stopImmediatePropagation();
      void blocks.go(way).catch(reportError);
      return;
    }
    blocks.noteAct();
    if (marked.length > 0 && (event.ctrlKey || event.metaKey) && ["x", "v"].includes(letterOf(event)))
      giveCaret(holder);
    if (marked.length === 0 || !replaces(event)) return;
    // A letter then lands in the new part by itself
    if (key.length > 1) event.preventDefault();
    event.stopImmediatePropagation();
    putEmptyPart(editor, marked);
  };
  scope.listen(window, "keydown", hear, { capture: true });
  scope.listen(holder, "keydown", (event) => splitUnheard(event, editor, blocks.parts));
  for (const act of ["pointerdown", "drop"]) scope.listen(holder, act, () => blocks.noteAct(), { capture: true });
}

/** Takes what stands on top in a menu that is searched. The package waits for an arrow before. */
function takeFirst(event: KeyboardEvent, menu: Element | null): void {
  const first = menu?.querySelector<HTMLElement>(".ce-popover-item:not(.ce-popover-item--hidden)");
  if (!first || menu?.querySelector(".ce-popover-item--focused")) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  first.click();
}

/** Firefox cuts and pastes only where a caret stands, and marked parts have none. */
function giveCaret(holder: HTMLElement): void {
  const selection = getSelection();
  const words =
    holder.querySelector<HTMLElement>("[contenteditable]:focus") ??
    holder.querySelector<HTMLElement>(`${MARKED} [contenteditable="true"]`);
  if (!words || selection?.rangeCount !== 0) return;
  words.focus({ preventScroll: true });
  selection.collapse(words, 0);
}

/**
 * Splits a paragraph at Enter as long as the package doesn't: in a new part it hears keys only once the browser has had
 * time for that. Otherwise Enter would put a line break into the paragraph, which is lost when that is read.
 */
function splitUnheard(event: KeyboardEvent, { blocks, caret }: EditorJS, parts: readonly HTMLElement[]): void {
  const { key, target, defaultPrevented, shiftKey } = event;
  if (key !== "Enter" || defaultPrevented || shiftKey) return;
  const selection = getSelection();
  if (!(target instanceof HTMLElement) || !target.matches(".ce-paragraph") || !selection) return;
  event.preventDefault();
  selection.deleteFromDocument();
  const { focusNode, focusOffset } = selection;
  const rest = new Range();
  rest.selectNodeContents(target);
  if (focusNode) rest.setStart(focusNode, focusOffset);
  const words = document.createElement("div");
  words.append(rest.extractContents());
  const place = parts.findIndex((part) => part.contains(target)) + 1;
  blocks.insert(undefined, { text: words.innerHTML }, undefined, place, true);
  caret.setToBlock(place, "start");
}

function wayOf(event: KeyboardEvent): "back" | "forth" | undefined {
  const { ctrlKey, metaKey, altKey, shiftKey } = event;
  if (ctrlKey === metaKey || altKey) return undefined;
  const letter = letterOf(event);
  if (letter === "z") return shiftKey ? "forth" : "back";
  return letter === "y" && ctrlKey ? "forth" : undefined;
}

/** Other alphabets have their letters on the same keys. */
function letterOf({ key, code }: KeyboardEvent): string {
  return (/^[a-z]$/i.test(key) ? key : code.replace("Key", "")).toLowerCase();
}

function replaces({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  const isLetter = key.length === 1 && !metaKey && (!ctrlKey || altKey);
  return isLetter || ["Backspace", "Delete", "Enter"].includes(key);
}

function putEmptyPart({ blocks, caret }: EditorJS, marked: readonly number[]): void {
  const [place = 0] = marked;
  blocks.insert(undefined, undefined, undefined, place, true);
  for (const gone of marked.toReversed()) blocks.delete(gone + 1);
  caret.setToBlock(place, "start");
}
