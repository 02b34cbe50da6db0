/** Who has the focus, and who gets it. Apart from `layers.ts`, since the first screen asks for it, too. */
export function focused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}

/**
 * Gives an element the focus, without a jump of the page. Keyboards and screen readers go on there, such as at the
 * heading of something new.
 */
export function takeFocus(el: HTMLElement): void {
  if (/^h[12]$/.test(el.localName)) el.tabIndex = -1;
  el.focus({ preventScroll: true });
}

/** The field in which somebody writes just now. */
export function fieldInUse(): Element | undefined {
  const present = focused();
  return present?.matches("input, textarea, select, [contenteditable='true']") ? present : undefined;
}

/**
 * Gives the focus to the first field of a window that opened a while ago. People who write in another field there by
 * now keep it.
 */
export function offerFocus(field: HTMLElement | undefined): void {
  const present = fieldInUse();
  if (present && field?.closest("[role$='dialog']")?.contains(present)) return;
  field?.focus();
}

/** Controls that are one stop for the Tab key, such as stars and toolbars: arrows lead from one to the other. */
export function stepAside(event: KeyboardEvent): void {
  const way = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 }[event.key];
  const { target } = event;
  if (!way || !(target instanceof HTMLElement)) return;
  event.preventDefault();
  const next = way > 0 ? target.nextElementSibling : target.previousElementSibling;
  if (!(next instanceof HTMLElement)) return;
  target.tabIndex = -1;
  next.tabIndex = 0;
  next.focus();
}
