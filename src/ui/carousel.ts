/** Position markers for a row of pictures that scrolls sideways: they follow the row, and a press on one goes there. */
import type { Scope } from "../base/scope";
import { throttle } from "../page/pace";
import { rifticker } from "../page/ticker";
import { element, html } from "./html";
import "./kit/carousel.css";

/** Scrolling is answered at most this often, in milliseconds. */
const PACE = 50;

export interface Carousel {
  destroy(): void;
}

/** `items` and `container` are selectors inside the element. It ends with the scope, or earlier through `destroy`. */
export function carousel(el: HTMLElement, items: string, container: string, owner: Scope): Carousel {
  const scope = owner.child();
  const row = el.querySelector<HTMLElement>(container);
  if (row) follow(el, row, [...el.querySelectorAll<HTMLElement>(items)], scope);
  return { destroy: () => scope.close() };
}

function follow(el: HTMLElement, row: HTMLElement, items: readonly HTMLElement[], scope: Scope): void {
  const markers = element(
    html`<div class="carousel_markers">
      ${items.map(
        (_, index) =>
          html`<button type="button" index="${index}" aria-label="${index + 1} / ${items.length}"></button>`,
      )}
    </div>`,
  );
  const buttons = [...markers.children];
  let current = 0;

  /** Where the row stands when the item is at its beginning. */
  const offset = (item: HTMLElement) =>
    item.getBoundingClientRect().left - row.getBoundingClientRect().left - row.clientLeft + row.scrollLeft;

  const mark = () => {
    for (const [index, button] of buttons.entries()) {
      button.classList.toggle("active", index === current);
      button.ariaCurrent = String(index === current);
    }
  };

  const look = () => {
    const found = items.findIndex((item) => Math.abs(offset(item) - row.scrollLeft) <= 1);
    if (found === -1 || found === current) return;
    current = found;
    rifticker.add(mark);
  };

  mark();
  rifticker.add(() => {
    if (scope.closed) return;
    row.classList.add("carousel");
    for (const item of items) item.classList.add("carousel_item");
    el.append(markers);
  });
  scope.own(() => markers.remove());
  scope.listen(row, "scroll", throttle(look, PACE, scope), { passive: true });
  for (const [index, button] of buttons.entries())
    scope.listen(button, "click", () => {
      const item = items[index];
      if (!item) return;
      const left = offset(item);
      rifticker.add(() => (row.scrollLeft = left));
    });
}

const rows = new WeakMap<Element, { readonly count: number; readonly markers: Scope }>();

/** The pictures of posts: each row gets its markers once, unless the author has changed the pictures. `life` ends with the rows. */
export function markPictures(shown: Iterable<HTMLElement>, life: Scope): void {
  for (const row of shown) {
    const count = row.querySelectorAll(".picture").length;
    const known = rows.get(row);
    if (life.closed || known?.count === count) continue;
    known?.markers.close();
    const markers = life.child();
    rows.set(row, { count, markers });
    carousel(row, ".picture", ".carousel", markers);
  }
}
