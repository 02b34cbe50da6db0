/** What has the focus. Apart from `layers.ts`, since the first screen asks for it, too. */
export function focused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}
