/** Copies texts: addresses, transaction ids, links, keys. */

/** Tells whether the text is on the clipboard now. */
export async function copycleartext(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    // The browser lacks this or refuses it, but may still copy what is selected
    return copySelected(text);
  }
}

/** Copies what the element stands for: its attribute `text`, else the words in it, else what was typed into it. */
export function copyText(el: Element): Promise<boolean> {
  const typed = "value" in el ? String(el.value) : "";
  return copycleartext((el.getAttribute("text") || el.textContent || typed).trim());
}

function copySelected(text: string): boolean {
  const focused = document.activeElement;
  const field = document.createElement("textarea");
  field.value = text;
  field.style.position = "fixed";
  document.body.append(field);
  try {
    field.select();
    return document.execCommand("copy");
  } catch {
    return false;
  } finally {
    field.remove();
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}
