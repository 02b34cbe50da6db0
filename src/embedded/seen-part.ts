/**
 * Finds out which part of the frame the reader sees, since the frame is as tall as its content and the page around it
 * scrolls. Pictures open in that part.
 */

/** Pixels that have to be seen of the frame before a window opens there. */
const LEAST = 320;
/** Milliseconds between two looks while a window is open. */
const AGAIN = 250;
let seen: DOMRectReadOnly | undefined;
let look = async () => {};

/** Keeps windows in the part that the reader sees. */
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
  // If the frame is taller than the browser's window, the seen part moves without growing, and the observer doesn't
  // tell. So it is started anew for each look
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
