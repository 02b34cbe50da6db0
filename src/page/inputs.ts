/** Where people write. */
const INPUTS = 'select, textarea, input, [contenteditable="true"]';

/** The input that has the focus. The page keeps its layout while there is one, though the keyboard takes its room. */
export const inputs = {
  get focused(): Element | undefined {
    const focused = document.activeElement;
    return focused?.matches(INPUTS) ? focused : undefined;
  },
};
