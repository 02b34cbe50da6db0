/**
 * Markup that is pasted or dropped into an article from other pages. The editor's package puts it into an element as it
 * is. There its pictures would begin to load, and call whatever their page wanted to be called.
 */
import type EditorJS from "@editorjs/editorjs";
import type { BlockAPI } from "@editorjs/editorjs";
import type { Scope } from "../../base/scope";
import { ricfbl } from "../../page/idle";
import { parsed, record, text } from "../../payloads/reading";
import { superXSS } from "../../ui/sanitise";
import { EDITABLE, harmless } from "./written-blocks";

/**
 * A net below all cleaning: strangers' frames or styles could lie over the page and ask for keys. The editor has none of its
 * own there. Has to be called before it begins.
 */
export function refuseCovering(holder: HTMLElement, scope: Scope): void {
  const net = new MutationObserver(() => {
    for (const covering of holder.querySelectorAll("iframe, style")) covering.remove();
  });
  net.observe(holder, { childList: true, subtree: true });
  scope.own(() => net.disconnect());
}

/** An article's parts, as the package hands them to itself. Any page can hand it some, too. */
const PARTS = "application/x-editor-js";

/** Has to be called before the package begins to listen. */
export function cleanPasted(holder: HTMLElement, scope: Scope): void {
  const own = new WeakSet<Event>();
  const copied = new Map<string, string>();
  // The package adds the parts when Firefox has closed its clipboard already, which then has their markup only
  const keep = ({ clipboardData }: ClipboardEvent) => {
    if (!clipboardData) return;
    const put = clipboardData.setData.bind(clipboardData);
    clipboardData.setData = (type, words) => {
      copied.set(type, words);
      put(type, words);
    };
  };
  const clean = (event: ClipboardEvent | DragEvent) => {
    const given = event instanceof DragEvent ? event.dataTransfer : event.clipboardData;
    const markup = given?.getData("text/html") ?? "";
    const isPlain = !markup && !given?.types.includes(PARTS);
    if (!given || isPlain || own.has(event) || event.target instanceof HTMLInputElement) return;
    // The package takes only the files then, and no markup
    if (given.types.includes("Files")) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    const cleaned = new DataTransfer();
    for (const type of given.types) {
      // Firefox hands these over, but takes them from no page
      if (type.startsWith("application/x-moz-")) continue;
      const words = given.getData(type);
      cleaned.setData(type, type === "text/html" ? readable(words) : type === PARTS ? harmlessParts(words) : words);
    }
    const parts = copied.get(PARTS);
    // A divider's markup is an empty paragraph, which other pages have, too
    const isOwn =
      markup.includes(copied.get("text/html") ?? "") &&
      bare(given.getData("text/plain")) === bare(copied.get("text/plain"));
    if (parts && isOwn && !given.types.includes(PARTS)) cleaned.setData(PARTS, parts);
    const options = { bubbles: true, cancelable: true };
    const again =
      event instanceof DragEvent
        ? new DragEvent(event.type, { ...options, dataTransfer: cleaned })
        : new ClipboardEvent(event.type, options);
    // Firefox doesn't take it from the options
    if (again instanceof ClipboardEvent) Object.defineProperty(again, "clipboardData", { value: cleaned });
    own.add(again);
    event.target?.dispatchEvent(again);
  };
  // Words that are dropped into a field belong there. The package would make parts of them, without any cleaning
  const leave = (event: DragEvent) => {
    const isFile = event.dataTransfer?.types.includes("Files");
    if (event.target instanceof HTMLInputElement && !isFile) event.stopImmediatePropagation();
  };
  for (const act of ["dragover", "drop"] as const) scope.listen(holder, act, leave, { capture: true });
  scope.listen(holder, "paste", clean, { capture: true });
  scope.listen(holder, "drop", clean, { capture: true });
  for (const act of ["copy", "cut"] as const) scope.listen(document, act, keep, { capture: true });
}

/**
 * Whoever has pasted something goes on writing behind it. The package puts the caret into a new part long before that has
 * its words: what is typed there would be lost. So it lands in one more part, which goes again if nothing was typed.
 * Answers a function whose promise settles once all that was pasted has its words.
 */
export function goOnBehindPasted(editor: EditorJS, holder: HTMLElement, scope: Scope): () => Promise<void> {
  let arriving = Promise.resolve();
  const present = () => editor.blocks.getBlockByIndex(editor.blocks.getCurrentBlockIndex());
  const hear = () => {
    const before = present()?.id;
    let pasted: BlockAPI | undefined;
    let next: BlockAPI | undefined;
    const show = hideNewParts(holder);
    const goOn = () => {
      show();
      const part = scope.closed ? undefined : present();
      if (next || !part || part.id === before) return;
      pasted = part;
      // The package fills one part after the other, each when the page is idle, however long that takes
      arriving = new Promise((resolve) => requestIdleCallback(() => requestAnimationFrame(() => resolve())));
      next = editor.blocks.insert();
      editor.caret.setToBlock(editor.blocks.getCurrentBlockIndex(), "end");
    };
    const settle = () => {
      // Files come later
      goOn();
      // A picture would take the words as its caption, a divider would go for them, and a part that still waits for its own
      // would lose them
      const takesWords = pasted?.focusable && pasted.name !== "image" && !pasted.isEmpty;
      if (scope.closed || !takesWords || !next?.isEmpty || next.id !== present()?.id) return;
      editor.blocks.delete(editor.blocks.getCurrentBlockIndex());
      // Safari has put the caret before the words of a part that wasn't drawn yet. Now it is
      const { focusNode, focusOffset } = getSelection() ?? {};
      if (focusNode instanceof Text) getSelection()?.collapse(focusNode, focusOffset);
    };
    // Added only now, it is called after the package
    holder.addEventListener("paste", goOn, { once: true });
    // The words come by the same steps
    setTimeout(() => ricfbl(() => requestAnimationFrame(settle)));
  };
  scope.listen(holder, "paste", hear, { capture: true });
  return () => arriving;
}

/**
 * The package puts the caret into each part that it adds, and the browser would draw all others anew each time: a long
 * text would hold the page. So nothing is drawn from the first of them on, until the function that this answers is called.
 */
function hideNewParts(holder: HTMLElement): () => void {
  const parts = holder.querySelector<HTMLElement>(".codex-editor__redactor");
  const hide = () => {
    // Otherwise the page would become short, and stand elsewhere afterwards
    holder.style.minHeight = `${holder.offsetHeight}px`;
    parts?.style.setProperty("display", "none");
  };
  holder.addEventListener("focusin", hide, { once: true });
  return () => {
    holder.removeEventListener("focusin", hide);
    holder.style.removeProperty("min-height");
    parts?.style.removeProperty("display");
  };
}

/** Systems have line breaks of their own. */
function bare(words = ""): string {
  return words.replace(/\s/g, "");
}

/** Nothing when they can't be read: then the package takes the markup or the words. */
function harmlessParts(written: string): string {
  const parts = parsed(written);
  if (!Array.isArray(parts)) return "";
  const cleaned = parts.map(record).map((part) => {
    const { data } = harmless({ type: text(part["tool"]), data: part["data"] });
    return { ...part, data };
  });
  return JSON.stringify(cleaned);
}

/** Articles have no tables: each row becomes a paragraph, with blanks between its cells. */
function readable(markup: string): string {
  // Without a limit, since a whole page has many tags
  return superXSS(markup, EDITABLE, Number.POSITIVE_INFINITY)
    .toString()
    .replace(/<(\/?)tr>/g, "<$1p>")
    .replace(/<\/t[dh]>/g, " ")
    .replace(/<\/?(?:table|caption|thead|tbody|tfoot|t[dh])>/g, "");
}
