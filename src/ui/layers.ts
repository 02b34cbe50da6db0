/**
 * Whatever opened last stands on top, and keyboards and screen readers stay with it. A modal layer makes everything below
 * `inert`; closing it gives the focus back to where it was. Escape reaches the topmost layer only.
 */
import { Scope } from "../base/scope";
import { choosesWord, inputs } from "../page/inputs";
import { uncover } from "./deliberate";
import { focused } from "./focus";

export interface LayerOptions {
  /** Everything below rests while this is open. Else a press beside the layer closes it. */
  readonly modal: boolean;
  /** Closes the layer as the person would; nothing where only its owner can. */
  readonly escape?: (() => void) | undefined;
  /** What gets the focus, unless something asks for it with `autofocus`; false leaves it where it is. */
  readonly focus?: HTMLElement | false | undefined;
  /** The button that the layer belongs to; gets the focus when nothing else had it. */
  readonly anchor?: HTMLElement | undefined;
  /** The browser's history knows it, and closes it on the way back. */
  readonly hasPlace?: boolean | undefined;
}

interface Layer extends LayerOptions {
  readonly el: HTMLElement;
  readonly height: number;
  readonly scope: Scope;
  /** Had the focus first. */
  first?: HTMLElement;
  /** Gets the focus back. */
  before: HTMLElement | undefined;
  /** `before` was pressed, not reached by key. */
  readonly isPressed: boolean;
  /** Gets the focus when `before` has left the page, such as the card around a button. */
  readonly around: HTMLElement | null | undefined;
}

/** Milliseconds, as most systems have it. */
const DOUBLE_CLICK = 500;
/** Screen readers hear these whatever is open. */
const ALWAYS_HEARD = ".page-spinner, [role='status'], script, style";
export const FOCUSABLE =
  ":is(a[href], button, input, select, textarea, [tabindex]):not(:disabled, [tabindex='-1'], [type='hidden'])";

const layers: Layer[] = [];
const resting = new Set<HTMLElement>();
let watch = new Scope();

/** Puts an element that stands in the page on top. Answers what takes it away again. */
export function openLayer(el: HTMLElement, options: LayerOptions): () => void {
  const height = (layers.at(-1)?.height ?? 0) + 1;
  const present = focused();
  const before = present && !el.contains(present) ? present : options.anchor;
  const around = before?.parentElement?.closest<HTMLElement>("[tabindex]");
  const isPressed = before?.matches(":not(:focus-visible)") ?? false;
  const layer: Layer = { ...options, el, height, scope: new Scope(), before, isPressed, around };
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
    layer.first = el.querySelector<HTMLElement>("[autofocus]") ?? options.focus ?? el.querySelector(FOCUSABLE) ?? el;
    layer.first.focus({ preventScroll: true });
  }
  forgiveDoubleClick(layer);
  keepFieldInSight(layer);
  hearWayBack(layer);
  return () => closeLayer(layer);
}

/** Whether something stands over the page that people can answer. */
export function isCovered(): boolean {
  return layers.some(({ modal, escape }) => modal && escape);
}

/**
 * A step back in the browser's history leads out of a menu or a question first, not out of what lies below it. Closes
 * that, if it stands on top, and answers whether it did.
 */
export function stepOut(): boolean {
  const top = layers.at(-1);
  if (!top?.modal || !top.escape || top.hasPlace) return false;
  top.escape();
  return true;
}

/**
 * The other half of a double click on what opened the layer must not press what has come to lie under it, nor take the focus from the layer's first
 * field. Two quick presses in the layer count.
 */
function forgiveDoubleClick({ el, scope }: Layer): void {
  const opened = performance.now();
  let isPressed = false;
  const forgive = (event: MouseEvent) => {
    isPressed ||= event.detail < 2;
    if (isPressed || event.timeStamp - opened > DOUBLE_CLICK) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  scope.listen(el, "mousedown", forgive, { capture: true });
  scope.listen(el, "click", forgive, { capture: true });
}

/** A keyboard that comes up takes the layer's lower part, but not the field that it came for. */
function keepFieldInSight({ el, scope }: Layer): void {
  let arrived = false;
  const sizes = new ResizeObserver(() => {
    if (arrived && el.contains(inputs.focused ?? null)) inputs.focused?.scrollIntoView({ block: "nearest" });
    arrived = true;
  });
  sizes.observe(el);
  scope.own(() => sizes.disconnect());
}

/** Phones have a gesture or a button in the place of Escape. */
function hearWayBack(layer: Layer): void {
  const { escape, scope } = layer;
  if (!escape || !("CloseWatcher" in window)) return;
  new CloseWatcher({ signal: scope.signal }).addEventListener("close", () => {
    escape();
    if (!scope.closed) hearWayBack(layer);
  });
}

function closeLayer(layer: Layer): void {
  const index = layers.indexOf(layer);
  if (index < 0) return;
  layers.splice(index, 1);
  if (layers.length === 0) watch.close();
  const { el, before, isPressed, scope } = layer;
  scope.close();
  uncover(el);
  el.style.zIndex = "";
  // A layer that belongs to a button in this one closes with it
  for (const above of layers.slice(index)) if (!above.modal && el.contains(above.anchor ?? null)) above.escape?.();
  const present = focused();
  rest();
  // A question asked from a menu gives the focus back to where the menu had it from
  for (const above of layers) if (el.contains(above.before ?? null)) above.before = before;
  // What never took the focus has none to give back
  if (present ? !el.contains(present) : layer.focus === false) return;
  const home = [before, layer.around, layers.at(-1)?.first].find((place) => place?.isConnected);
  // After typing browsers would show a ring, also to people who only have a finger
  home?.focus({ preventScroll: true, ...(isPressed && home === before && { focusVisible: false }) });
}

/** The topmost layer that keys or a press beside it may close. One that only its owner closes lets them through, unless it is modal. */
function answering(): Layer | undefined {
  return layers.findLast(({ modal, escape }) => modal || escape);
}

function key(event: KeyboardEvent): void {
  const top = answering();
  if (!top || event.defaultPrevented || choosesWord(event)) return;
  if (event.key === "Escape") {
    event.preventDefault();
    top.escape?.();
  } else if (event.key === "Tab" && !top.modal) {
    moveOn(event, top);
  } else if (event.key === "Enter" && event.repeat && event.target instanceof HTMLButtonElement) {
    // Enter is still held from the press that has opened the question, so it is no answer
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
    escape?.();
  }
}

function press({ target }: Event): void {
  const top = answering();
  if (!top || top.modal || !(target instanceof Node)) return;
  if (!top.el.contains(target) && !top.anchor?.contains(target)) top.escape?.();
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
