/** Puts the caret at an offset inside a child of an editable element, such as behind the name that a reply begins with. */
export function ecaretPosition(element: HTMLElement, child: number, offset: number): void {
  const node = element.childNodes[child];
  if (node) getSelection()?.collapse(node, offset);
}
