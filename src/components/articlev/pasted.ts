/**
 * Markup that is pasted or dropped into an article from other pages. The editor's package puts it into an element as it
 * is. There its pictures would begin to load, and call whatever their page wanted to be called.
 */
import type EditorJS from "@editorjs/editorjs";
import type { Scope } from "../../base/scope";
import { ricfbl } from "../../page/idle";
import { FORMATTING, superXSS, type AllowList } from "../../ui/sanitise";

/** What may stand in the editor's texts, wherever they come from. */
export const EDITABLE: AllowList = { ...FORMATTING, a: ["href"], img: ["src"] };

/** The article's own parts, as the package hands them to itself. */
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
    const markup = given?.getData("text/html");
    if (!given || !markup || own.has(event) || event.target instanceof HTMLInputElement) return;
    // The package takes only the files then, and no markup
    if (given.types.includes("Files")) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    const cleaned = new DataTransfer();
    for (const type of given.types)
      cleaned.setData(type, type === "text/html" ? readable(markup) : given.getData(type));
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
  scope.listen(holder, "paste", clean, { capture: true });
  scope.listen(holder, "drop", clean, { capture: true });
  for (const act of ["copy", "cut"] as const) scope.listen(document, act, keep, { capture: true });
}

/**
 * Whoever has pasted something goes on writing behind it. The package puts the caret into a new part before that has its
 * words: it would stand before them, or be lost.
 */
export function goOnBehindPasted(editor: EditorJS, holder: HTMLElement, scope: Scope): void {
  const present = () => editor.blocks.getBlockByIndex(editor.blocks.getCurrentBlockIndex());
  const hear = () => {
    const before = present()?.id;
    const put = () => {
      const part = scope.closed ? undefined : present();
      if (!part || part.id === before) return;
      // A picture would lose the words until it stands, and take them as its caption afterwards
      if (part.name === "image") editor.blocks.insert();
      editor.caret.setToBlock(editor.blocks.getCurrentBlockIndex(), "end");
    };
    // The words come by the same steps
    setTimeout(() => ricfbl(() => requestAnimationFrame(put)));
  };
  scope.listen(holder, "paste", hear, { capture: true });
}

/** Systems have line breaks of their own. */
function bare(words = ""): string {
  return words.replace(/\s/g, "");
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
