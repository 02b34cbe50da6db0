/**
 * Keeps keyboards and screen readers with what stands on top. A modal layer makes everything below `inert`; closing it gives
 * the focus back to where it was. Escape reaches the topmost layer only.
 */

export interface LayerOptions {
  /** Everything below rests while this is open. */
  readonly modal: boolean;
  readonly escape: () => void;
  /** What gets the focus; else the first thing that takes it. */
  readonly focus?: HTMLElement | undefined;
}

interface Layer extends LayerOptions {
  readonly el: HTMLElement;
  readonly before: Element | null;
}

/** These speak to the reader whatever is open. */
const ALWAYS_HEARD = ".toasts, .page-spinner, .top-progress, script, style";
export const FOCUSABLE =
  ":is(a[href], button, input, select, textarea, [tabindex]):not(:disabled, [tabindex='-1'], [type='hidden'])";

const layers: Layer[] = [];
const resting = new Set<HTMLElement>();

/** Puts an element that stands in the page on top. Answers what takes it away again. */
export function openLayer(el: HTMLElement, options: LayerOptions): () => void {
  const layer: Layer = { ...options, el, before: document.activeElement };
  if (layers.length === 0) document.addEventListener("keydown", escapeTop);
  layers.push(layer);
  rest();
  (options.focus ?? el.querySelector<HTMLElement>(`[autofocus], ${FOCUSABLE}`) ?? el).focus({ preventScroll: true });
  return () => {
    const index = layers.indexOf(layer);
    if (index < 0) return;
    layers.splice(index, 1);
    if (layers.length === 0) document.removeEventListener("keydown", escapeTop);
    const focused = document.activeElement;
    const mine = !focused || focused === document.body || el.contains(focused);
    rest();
    // Layers above may have been opened from this one; they keep the focus
    if (mine && layer.before instanceof HTMLElement) layer.before.focus({ preventScroll: true });
  };
}

function escapeTop(event: KeyboardEvent): void {
  if (event.key !== "Escape" || event.defaultPrevented || event.isComposing) return;
  event.preventDefault();
  layers.at(-1)?.escape();
}

/** Makes everything rest that is neither the topmost modal layer nor above it. */
function rest(): void {
  for (const element of resting) element.inert = false;
  resting.clear();
  const top = layers.findLastIndex(({ modal }) => modal);
  const above = layers.slice(top).map(({ el }) => el);
  for (let el: HTMLElement | null = layers[top]?.el ?? null; el && el !== document.body; el = el.parentElement) {
    for (const sibling of el.parentElement?.children ?? []) {
      if (!(sibling instanceof HTMLElement) || sibling === el || sibling.inert || sibling.matches(ALWAYS_HEARD))
        continue;
      if (above.some((open) => sibling.contains(open))) continue;
      sibling.inert = true;
      resting.add(sibling);
    }
  }
}
