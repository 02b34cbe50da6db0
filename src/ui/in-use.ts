/** Whether somebody would lose something if an element went. Long lists ask before they empty what is far away. */

const FIELDS = "textarea, input:not([type=hidden])";

/** It plays, or has words that weren't sent. */
export function isInUse(el: Element): boolean {
  return (
    [...el.querySelectorAll<HTMLMediaElement>("video, audio")].some(({ paused, ended }) => !paused && !ended) ||
    [...el.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(FIELDS)].some(
      (field) => field === document.activeElement || field.value !== field.defaultValue,
    ) ||
    [...el.querySelectorAll<HTMLElement>("[contenteditable]")].some(
      (field) => field.isContentEditable && field.textContent.trim() !== "",
    )
  );
}
