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
