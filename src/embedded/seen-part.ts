/** Which part of the frame the reader sees: it is as tall as its content, and the page around it scrolls. Pictures open there. */

/** Pixels. */
const LEAST = 320;
let seen: DOMRectReadOnly | undefined;

/** Windows follow the reader. */
export function followReader(windows: HTMLElement): void {
  const steps = Array.from({ length: 101 }, (_, step) => step / 100);
  const observer = new IntersectionObserver(
    (entries) => {
      const { isIntersecting = false, intersectionRect } = entries.at(-1) ?? {};
      if (!isIntersecting || !intersectionRect) return;
      seen = intersectionRect;
      windows.style.setProperty("--seen-from", `${seen.top}px`);
      windows.style.setProperty("--seen-height", `${seen.height}px`);
    },
    { threshold: steps },
  );
  observer.observe(document.documentElement);
}

/** A window can be read there. */
export function hasRoom(): boolean {
  return seen !== undefined && seen.height >= LEAST;
}
