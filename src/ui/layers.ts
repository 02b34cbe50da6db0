/**
 * Whatever opened last stands on top, and keyboards and screen readers stay with it. A modal layer makes everything below
 * `inert`; closing it gives the focus back to where it was. Escape reaches the topmost layer only.
 */
import { Scope } from "../base/scope";

export interface LayerOptions {
  /** Everything below rests while this is open. Else a press beside the layer closes it. */
  readonly modal: boolean;
  /** Closes the layer as the person would. */
  readonly escape: () => void;
  /** What gets the focus, unless something asks for it with `autofocus`; false leaves it where it is. */
  readonly focus?: HTMLElement | false | undefined;
  /** The button that the layer belongs to. */
  readonly anchor?: HTMLElement | undefined;
}

interface Layer extends LayerOptions {
  readonly el: HTMLElement;
  readonly height: number;
  /** Gets the focus back. */
  before: HTMLElement | undefined;
}

/** These speak to the reader whatever is open. */
const ALWAYS_HEARD = ".toasts, .page-spinner, .top-progress-place, script, style";
export const FOCUSABLE =
  ":is(a[href], button, input, select, textarea, [tabindex]):not(:disabled, [tabindex='-1'], [type='hidden'])";

const layers: Layer[] = [];
const resting = new Set<HTMLElement>();
let watch = new Scope();

/** Puts an element that stands in the page on top. Answers what takes it away again. */
export function openLayer(el: HTMLElement, options: LayerOptions): () => void {
  const height = (layers.at(-1)?.height ?? 0) + 1;
  const layer: Layer = { ...options, el, height, before: focused() ?? options.anchor };
  // A window opened from a menu stands over the menu, and a menu opened from that window over both
  el.style.zIndex = `calc(var(--z-window) + ${height})`;
  if (layers.length === 0) {
    watch = new Scope();
    watch.listen(document, "keydown", key);
    watch.listen(document, "pointerdown", press, { capture: true });
  }
  layers.push(layer);
  rest();
  if (options.focus !== false) {
    const wanted = el.querySelector<HTMLElement>("[autofocus]") ?? options.focus ?? el.querySelector(FOCUSABLE) ?? el;
    wanted.focus({ preventScroll: true });
  }
  return () => closeLayer(layer);
}

function closeLayer(layer: Layer): void {
  const index = layers.indexOf(layer);
  if (index < 0) return;
  layers.splice(index, 1);
  if (layers.length === 0) watch.close();
  const { el, before } = layer;
  el.style.zIndex = "";
  const present = focused();
  rest();
  // A question asked from a menu gives the focus back to where the menu had it from
  for (const above of layers) if (el.contains(above.before ?? null)) above.before = before;
  // What never took the focus has none to give back
  if (present ? !el.contains(present) : layer.focus === false) return;
  const home = before?.isConnected ? before : layers.at(-1)?.el.querySelector<HTMLElement>("[tabindex='-1']");
  home?.focus({ preventScroll: true });
}

function focused(): HTMLElement | undefined {
  const { activeElement, body } = document;
  return activeElement instanceof HTMLElement && activeElement !== body ? activeElement : undefined;
}

function key(event: KeyboardEvent): void {
  const top = layers.at(-1);
  if (!top || event.defaultPrevented || event.isComposing) return;
  if (event.key === "Escape") {
    event.preventDefault();
    top.escape();
  } else if (event.key === "Tab" && !top.modal) {
    moveOn(event, top);
  } else if (event.key === "Enter" && event.repeat && event.target instanceof HTMLButtonElement) {
    // Still held from opening the question, it is no answer
    event.preventDefault();
  }
}

/** Tab leads from a button into what stands at it, and on from the button after that, wherever in the page it was put. */
function moveOn(event: KeyboardEvent, layer: Layer): void {
  const { el, anchor, escape } = layer;
  const stops = [...el.querySelectorAll<HTMLElement>(FOCUSABLE)].filter((stop) => stop.checkVisibility());
  const present = focused();
  const back = event.shiftKey;
  if (present && present === anchor && !back && stops[0]) {
    event.preventDefault();
    layer.before = anchor;
    stops[0].focus();
  } else if (present && (back ? [el, stops[0]] : [stops.at(-1) ?? el]).includes(present)) {
    if (back) event.preventDefault();
    escape();
  }
}

function press({ target }: Event): void {
  const top = layers.at(-1);
  if (!top || top.modal || !(target instanceof Node)) return;
  if (!top.el.contains(target) && !top.anchor?.contains(target)) top.escape();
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
