/** Which part of the frame the reader sees: it is as tall as its content, and the page around it scrolls. Pictures open there. */

/** Pixels. */
const LEAST = 320;
/** Milliseconds between two looks while a window is open. */
const AGAIN = 250;
let seen: DOMRectReadOnly | undefined;
let look = async () => {};

/** Windows follow the reader. */
export function followReader(windows: HTMLElement): void {
  const { documentElement: page } = document;
  const steps = Array.from({ length: 101 }, (_, step) => step / 100);
  const waiting = new Set<() => void>();
  const observer = new IntersectionObserver(
    (entries) => {
      const { isIntersecting = false, intersectionRect } = entries.at(-1) ?? {};
      if (isIntersecting && intersectionRect) {
        seen = intersectionRect;
        windows.style.setProperty("--seen-from", `${seen.top}px`);
        windows.style.setProperty("--seen-height", `${seen.height}px`);
      }
      for (const answer of waiting) answer();
      waiting.clear();
    },
    { threshold: steps },
  );
  // In a frame taller than the window the part that is seen moves without growing, and nobody tells
  look = () =>
    new Promise((resolve) => {
      waiting.add(resolve);
      observer.unobserve(page);
      observer.observe(page);
    });
  observer.observe(page);
  setInterval(() => {
    if (windows.childElementCount > 0) void look();
  }, AGAIN);
}

/** Whether a window can be read where the reader looks now. */
export async function hasRoom(): Promise<boolean> {
  await look();
  return seen !== undefined && seen.height >= LEAST;
}
