/** Writes into a field for its writer: an emoji, a name, a link. */

type WordsField = HTMLInputElement | HTMLTextAreaElement;

/**
 * Writes words as if they had been typed, in place of what is selected or of the given part. The field gets the focus
 * and says `input`.
 */
export function insertWords(
  field: WordsField,
  words: string,
  from = field.selectionStart ?? field.value.length,
  to = field.selectionEnd ?? from,
): void {
  field.focus({ preventScroll: true });
  field.setSelectionRange(from, to);
  // Only this old command leaves the writer a way back with "undo"
  if (document.execCommand("insertText", false, words)) return;
  field.setRangeText(words, from, to, "end");
  field.dispatchEvent(new InputEvent("input", { bubbles: true, inputType: "insertText", data: words }));
}
