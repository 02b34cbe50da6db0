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

/**
 * Whether a key belongs to the keyboard's list of words, as Enter does that chooses a Chinese or Japanese one. `isComposing` doesn't tell:
 * phones compose every word, and their Enter counts; Safari has ended the word before it tells of the key.
 */
export function choosesWord({ keyCode }: KeyboardEvent): boolean {
  return keyCode === 229;
}
