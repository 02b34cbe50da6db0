/** Lets people drag the cards of a list into another order, with a mouse or a finger. */
import SortableList from "sortablejs";
import type { Scope } from "../base/scope";

/** Milliseconds that a finger rests on a card before it moves it; a shorter touch scrolls. */
const REST = 180;

interface Sorted {
  /** Selector of the cards that are moved. */
  readonly cards?: string;
  /** Selector of the part by which a card is held. Without it the whole card can be dragged, too. */
  readonly grip?: string;
}

/** Call the answer after each drawing, with the list as it stands. `changed` gets the ids of the cards in their new order. */
export function sortable(
  scope: Scope,
  changed: (ids: readonly string[]) => void,
  sorted: Sorted = {},
): (list: HTMLElement | null) => void {
  let life: Scope | undefined;
  let bound: HTMLElement | null = null;
  return (list) => {
    if (list === bound || scope.closed) return;
    life?.close();
    bound = list;
    life = scope.child();
    if (list) bind(list, life, changed, sorted);
  };
}

function bind(
  list: HTMLElement,
  scope: Scope,
  changed: (ids: readonly string[]) => void,
  { cards = ".sort-card", grip }: Sorted,
): void {
  let next: Node | null = null;
  const sorting = SortableList.create(list, {
    animation: matchMedia("(prefers-reduced-motion: reduce)").matches ? 0 : 150,
    swapThreshold: 0.5,
    draggable: cards,
    ...(grip && { handle: grip }),
    forceFallback: true,
    // A press on a button that moves a little is still a press
    fallbackTolerance: 5,
    delay: REST,
    delayOnTouchOnly: true,
    touchStartThreshold: 5,
    ghostClass: "sort-ghost",
    fallbackClass: "sort-dragged",
    onStart: ({ item }) => {
      next = item.nextSibling;
    },
    onEnd: ({ item, oldIndex, newIndex }) => {
      const ids = sorting.toArray();
      // The template moves its cards itself; it has to find them where it left them
      list.insertBefore(item, next);
      if (oldIndex !== newIndex) changed(ids);
    },
  });
  scope.own(() => sorting.destroy());
  // A finger on a grip never wants to scroll, so it needn't rest there first
  const isGrip = ({ target }: Event) => target instanceof Element && target.closest(grip ?? ".sort-grip") !== null;
  scope.listen(list, "pointerdown", (event) => sorting.option("delay", isGrip(event) ? 0 : REST), {
    capture: true,
  });
}
