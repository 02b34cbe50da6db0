/** Whether somebody would lose something if an element went. Long lists ask before they empty what is far away. */

const FIELDS = "textarea, input:not([type=hidden])";

/** It plays, or has words that weren't sent. */
export function isInUse(el: Element): boolean {
  return (
    [...el.querySelectorAll<HTMLMediaElement>("video, audio")].some(({ paused, ended }) => !paused && !ended) ||
    [...el.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(FIELDS)].some(
      (field) => field === document.activeElement || field.value !== field.defaultValue,
    ) ||
    hasWrittenText(el)
  );
}

/** Of texts that are written in the page itself, such as articles. */
export function hasWrittenText(el: ParentNode): boolean {
  return [...el.querySelectorAll<HTMLElement>("[contenteditable]")].some(
    (text) => text.isContentEditable && text.textContent.trim() !== "",
  );
}
