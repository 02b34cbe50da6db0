/** What has the focus, and what can have it. Apart from `layers.ts`, since the first screen asks for it, too. */
export const FOCUSABLE =
  ":is(a[href], button, input, select, textarea, [tabindex]):not(:disabled, [tabindex='-1'], [type='hidden'])";

export function focused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}
