/**
 * Markup that is pasted or dropped into an article from other pages. The editor's package puts it into an element as it
 * is. There its pictures would begin to load, and call whatever their page wanted to be called.
 */
import type { Scope } from "../../base/scope";
import { FORMATTING, superXSS, type AllowList } from "../../ui/sanitise";

/** What may stand in the editor's texts, wherever they come from. */
export const EDITABLE: AllowList = { ...FORMATTING, a: ["href"], img: ["src"] };

/** Has to be called before the package begins to listen. */
export function cleanPasted(holder: HTMLElement, scope: Scope): void {
  const own = new WeakSet<Event>();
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
    const options = { bubbles: true, cancelable: true };
    const again =
      event instanceof DragEvent
        ? new DragEvent(event.type, { ...options, dataTransfer: cleaned })
        : new ClipboardEvent(event.type, { ...options, clipboardData: cleaned });
    own.add(again);
    event.target?.dispatchEvent(again);
  };
  scope.listen(holder, "paste", clean, { capture: true });
  scope.listen(holder, "drop", clean, { capture: true });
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
