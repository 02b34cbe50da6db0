/** Where people write. */
const INPUTS = 'select, textarea, input, [contenteditable="true"]';

/**
 * The input that has the focus. While there is one, the page keeps its layout, though the phone's keyboard makes it
 * smaller.
 */
export const inputs = {
  get focused(): Element | undefined {
    const focused = document.activeElement;
    return focused?.matches(INPUTS) ? focused : undefined;
  },
};
