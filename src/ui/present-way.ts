/**
 * Scrolls a line of links sideways, so that the link to what is shown stands in its middle. On narrow screens such
 * lines don't fit.
 */
export function showPresentWay(line: Element | null | undefined): void {
  const present = line?.querySelector("[aria-current]");
  if (!line || !present || line.scrollWidth <= line.clientWidth) return;
  const [around, inner] = [line, present].map((el) => el.getBoundingClientRect());
  // Only the line moves, not the page
  if (around && inner) line.scrollLeft += inner.left + inner.width / 2 - around.left - around.width / 2;
}
