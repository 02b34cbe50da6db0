/** The event `dragout`: a file that is dragged over the page has left an element. Browsers tell that of every child, too. */
import { Scope } from "../base/scope";

interface Entry {
  readonly element: Element;
  readonly listener: () => void;
}

const entries = new Set<Entry>();
let watch: Scope | undefined;
let under: Element | undefined;

/** Listens until the scope closes; the answer stops earlier. */
export function dragout(element: Element, listener: () => void, scope: Scope): () => void {
  const entry = { element, listener };
  entries.add(entry);
  watch ??= start();
  return scope.own(() => {
    entries.delete(entry);
    if (entries.size > 0) return;
    watch?.close();
    watch = undefined;
  });
}

function start(): Scope {
  const scope = new Scope();
  under = undefined;
  scope.listen(document.body, "dragover", (event) => {
    if (!(event.target instanceof Element) || event.target === under) return;
    enter(event.target);
    event.stopPropagation();
  });
  // When the file leaves the page, there is no next element
  scope.listen(document.body, "dragleave", (event) => {
    if (event.relatedTarget === null) enter(undefined);
  });
  return scope;
}

function enter(element: Element | undefined): void {
  const left = under;
  under = element;
  if (!left) return;
  for (const entry of entries)
    if (entry.element.contains(left) && !(element && entry.element.contains(element))) entry.listener();
}
