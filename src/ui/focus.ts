/** Who has the focus, and who gets it. Apart from `layers.ts`, since the first screen asks for it, too. */
export function focused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}

/** Keyboards and screen readers go on there: at a heading where other things stand now, without a jump of the page. */
export function takeFocus(el: HTMLElement): void {
  if (el.localName === "h1") el.tabIndex = -1;
  el.focus({ preventScroll: true });
}
