/** Who has the focus, and who gets it. Apart from `layers.ts`, since the first screen asks for it, too. */
export function focused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}

/** Keyboards and screen readers go on there: at a heading where other things stand now, without a jump of the page. */
export function takeFocus(el: HTMLElement): void {
  if (/^h[12]$/.test(el.localName)) el.tabIndex = -1;
  el.focus({ preventScroll: true });
}

/** The field in which somebody writes just now. */
export function fieldInUse(): Element | undefined {
  const present = focused();
  return present?.matches("input, textarea, select, [contenteditable='true']") ? present : undefined;
}

/** For the first field of a window that has arrived a while ago: whoever writes in another one by now stays there. */
export function offerFocus(field: HTMLElement | undefined): void {
  const present = fieldInUse();
  if (present && field?.closest("[role$='dialog']")?.contains(present)) return;
  field?.focus();
}
