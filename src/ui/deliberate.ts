/**
 * Controls that spend coins, publish or delete take only a press that was meant for them: not the second half of a
 * double one, no held key, and none that began before the page had the focus. Buttons of the kinds `accent` and
 * `danger` and the main buttons of windows and questions are such controls by themselves, unless they only open
 * something (`aria-pressed`). Anything else becomes one with the attribute `deliberate`. While a press wouldn't count,
 * they have `aria-disabled`.
 *
 * Where a press has closed a window, a question or a menu, no control at all takes the second half of a double press:
 * nobody has seen what lay below. And what appears without a press, because a mini-app has opened it, takes none before
 * people have paused: see `holdPresses`.
 */
import { focused } from "./focus";

/** `kit/buttons.css` has the same list. An animation there tells that one of them has appeared, whoever drew it. */
const DELIBERATE = ".button-accent:not([aria-pressed]), .button-danger, [deliberate]";
const APPEARS = "deliberate-appears";
/** What stands around a control. A press also agrees to the sums in it. */
const SURROUNDINGS = "form, section, [role$='dialog']";
/** Milliseconds that a control has to stand before it takes a press, where the styles don't say it (`--heed`). */
const USUAL = 700;
/** Pixels. A control that has moved less is still under the finger that was meant for it. */
const NEAR = 8;
/**
 * Milliseconds. People who doubt that a press has done anything press again. So a control that has appeared since waits
 * this much longer, and longest where the next press would land without a look: at the same spot or by the key.
 */
const DOUBT = { elsewhere: 300, here: 800 };
/** Milliseconds within which the page is drawn anew after the letter that has changed it. */
const DRAWN = 100;
/** Milliseconds between presses that belong together. */
const QUICK = 400;
/** Pixels around a press within which the second one of a double press may land. */
const FINGER = 24;

interface Standing {
  readonly since: number;
  /**
   * Where the control is on the screen, and on the page however far that is scrolled. It has moved only when both have
   * changed: whoever scrolls knows what they press, and a bar at the edge of the screen stays there.
   */
  readonly places: readonly (readonly [x: number, y: number])[];
  /** Its words and the sums beside it. */
  readonly about: string;
}

interface Press {
  readonly time: number;
  readonly place?: readonly [x: number, y: number];
  /** What was pressed, with all that was around it. */
  readonly path?: readonly EventTarget[];
  /** What the first of several quick presses was meant for. */
  readonly aim?: EventTarget | undefined;
}

const controls = new Map<HTMLElement, Standing>();
const waiting = new WeakSet<HTMLElement>();
const changes = typeof MutationObserver === "undefined" ? undefined : new MutationObserver(() => wake());
let isGuarding = false;
let isAway = false;
/** When the page was last shown or got the focus. */
let back = -Infinity;
let isHeld = false;
/** What had the focus when the present key went down. */
let heldOn: EventTarget | null = null;
/** The last press on anything. One by a key has no place. */
let pressed: Press = { time: -Infinity };
/** The press that has closed what stood over the page, and when that has gone. */
let uncovered: { readonly since: number; readonly place: NonNullable<Press["place"]> } | undefined;
/**
 * On which control the pointer went down, and whether a press counted then. By the end of the press it may have moved
 * the control itself.
 */
let begun: { readonly control: HTMLElement; readonly counts: boolean } | undefined;
/** When something has appeared without a press, or when the last press came too soon after it. */
let startled = -Infinity;
/** The pointer went down too soon after that. */
let isStartled = false;
/** Where and when somebody has typed last. `isNews`: since then nobody has looked what the letter has moved. */
let typed: { readonly time: number; readonly target?: EventTarget | null; isNews: boolean } = {
  time: -Infinity,
  isNews: false,
};
let frame: number | undefined;
let awakeUntil = 0;

/** Begins to watch all presses on the page. Further calls do nothing. */
export function guardPresses(): void {
  if (isGuarding) return;
  isGuarding = true;
  const hear = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, listener, { capture: true });
  hear("animationstart", ({ animationName, target }) => {
    if (animationName === APPEARS && target instanceof HTMLElement) watch(target);
  });
  hear("pointerdown", begin);
  hear("pointercancel", () => {
    begun = undefined;
    isStartled = false;
  });
  // Else a field would get the focus, and on phones the keyboard would open
  hear("mousedown", (event) => (isStartled || isBlind(event) || isUnaimed(event)) && event.preventDefault());
  hear("input", ({ target, timeStamp: time }) => {
    typed = { time, target, isNews: true };
    // A field that grows by itself changes nothing that is observed. But it moves the button below, where the next
    // press lands
    wake();
  });
  hear("keydown", (event) => {
    comeBack();
    const { key, repeat, target } = event;
    if (key === "Enter" && isTooSoon(event)) return refuseStartled(event);
    isHeld = repeat;
    if (!repeat) heldOn = target;
    // The held key has opened something that has the focus now. It must not write or press there
    else if (target !== heldOn && (key === "Enter" || key === " ")) event.preventDefault();
  });
  hear("keyup", () => (isHeld = false));
  hear("click", judge);
  hear("resize", wake);
  // Pictures push away what stands below them
  hear("load", wake);
  isAway = !document.hasFocus();
  hear("focus", comeBack);
  // The focus may only have gone into a frame of this page
  hear("blur", () => {
    // The page doesn't hear when the key is let go elsewhere
    isHeld = false;
    setTimeout(() => (isAway ||= !document.hasFocus()));
  });
  document.addEventListener("visibilitychange", () => {
    isAway = true;
    if (document.hasFocus()) comeBack();
  });
  for (const control of document.querySelectorAll<HTMLElement>(DELIBERATE)) watch(control);
}

/**
 * For code that spends, whatever has called it: whether the press that is being handled came too soon to be meant.
 * `known`: since when people could read what they agree to, by `performance.now()`.
 */
export function isHurried(known: number): boolean {
  const { event } = globalThis;
  const isPress = typeof UIEvent !== "undefined" && (event instanceof UIEvent || event instanceof SubmitEvent);
  return isPress && event.isTrusted && (isHeld || !wasSeen(known, event.timeStamp));
}

/**
 * Called when something appears that nobody has pressed for on this page. People may be pressing quickly in an app's
 * frame, where the page doesn't see it. So no press and no Enter counts before they have paused for a second; each one
 * that comes sooner begins that second anew.
 */
export function holdPresses(): void {
  startled = performance.now();
  wake();
}

/** For a key that does the same as a control: whether the control would take a press now. */
export function takesKey(control: HTMLElement, { isTrusted, repeat, timeStamp: time }: KeyboardEvent): boolean {
  const { time: before } = pressed;
  pressed = { time };
  return !isTrusted || counts(control, !repeat && isReady(control, time), time, before);
}

/**
 * Called when something that stood over the page closes. If the last press was in it, the second one of a double press
 * may still follow.
 */
export function uncover(layer: HTMLElement): void {
  const { path, place } = pressed;
  if (place && path?.includes(layer)) uncovered = { since: performance.now(), place };
}

// ---------- Presses ----------

function begin(event: PointerEvent): void {
  const { target, timeStamp } = event;
  comeBack();
  isHeld = false;
  isStartled = isTooSoon(event);
  // Some controls act as soon as the pointer goes down
  if (isStartled) event.stopImmediatePropagation();
  const control = controlAt(target);
  begun = control && { control, counts: isReady(control, timeStamp) };
}

/** All presses end as clicks, those of keys and screen readers, too, and Enter in a form's field. */
function judge(event: MouseEvent): void {
  if (!event.isTrusted) return;
  const { detail, timeStamp: time, clientX, clientY } = event;
  const { time: before } = pressed;
  const path = event.composedPath();
  const aim = isUnaimed(event) && !isBlind(event) ? pressed.aim : path[0];
  pressed = detail > 0 ? { time, place: [clientX, clientY], path, aim } : { time };
  if (isTooSoon(event) || (detail > 0 && isStartled)) return refuseStartled(event);
  if (isBlind(event)) return refuse(event);
  const control = controlAt(event.target);
  if (!control) return;
  const isByPointer = detail > 0 && begun?.control === control;
  const isMeant = isByPointer ? begun?.counts === true : !isHeld && isReady(control, time);
  begun = undefined;
  if (!counts(control, isMeant, time, before)) refuse(event);
}

function counts(control: HTMLElement, isMeant: boolean, time: number, before: number): boolean {
  // People who press quickly aren't reading: with each press the control's time begins anew
  const standing = controls.get(control);
  if (!isMeant && standing && time - before < QUICK) {
    controls.set(control, { ...standing, since: Math.max(standing.since, time) });
    wake();
  }
  return isMeant;
}

function isTooSoon({ isTrusted, timeStamp }: UIEvent): boolean {
  return isTrusted && !hasPaused(timeStamp);
}

function hasPaused(time: number): boolean {
  if (startled < 0) return true;
  const pause = pauseNow();
  return pause === 0 || time - startled >= pause + DOUBT.elsewhere;
}

function refuseStartled(event: UIEvent): void {
  startled = event.timeStamp;
  isStartled = false;
  wake();
  refuse(event);
}

function refuse(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * Whether a pointer presses where something has just closed. Not every browser counts the taps of a finger, so a tap
 * that is said to be the first one may be the second, too.
 */
function isBlind({ clientX, clientY, detail, isTrusted, timeStamp }: MouseEvent): boolean {
  if (!uncovered || !isTrusted || detail === 0 || timeStamp - uncovered.since > QUICK) return false;
  const [x, y] = uncovered.place;
  return Math.hypot(clientX - x, clientY - y) < FINGER && (detail > 1 || pauseNow() > 0);
}

/**
 * Whether a quick click lands on what the first one has put there, such as a form in the place of its button. It would
 * take the focus from the form's field, and mark words.
 */
function isUnaimed(event: MouseEvent): boolean {
  const { aim } = pressed;
  const [target] = event.composedPath();
  if (event.detail < 2 || !aim || target === aim) return false;
  return !(target instanceof Node && focused()?.contains(target));
}

function controlAt(target: EventTarget | null): HTMLElement | undefined {
  return (target instanceof Element && target.closest<HTMLElement>(DELIBERATE)) || undefined;
}

function isReady(control: HTMLElement, time: number): boolean {
  if (!controls.has(control)) watch(control);
  look();
  return wasSeen(controls.get(control)?.since ?? time, time);
}

/** Whether something has stood long enough to be read, in a page that people had before them. */
function wasSeen(since: number, time: number): boolean {
  const pause = pauseNow();
  return pause === 0 || (time - Math.max(since, back) >= pause && hasPaused(time));
}

function pauseNow(): number {
  const words = getComputedStyle(document.documentElement).getPropertyValue("--heed");
  // Browsers may write it in seconds
  const [, length = USUAL, unit] = /([\d.]+)(m?s)/.exec(words) ?? [];
  return Number(length) * (unit === "s" ? 1000 : 1);
}

function comeBack(): void {
  if (!isAway) return;
  isAway = false;
  back = performance.now();
  wake();
}

// ---------- What stands still ----------

function watch(control: HTMLElement): void {
  controls.set(control, { since: sinceNow(control), ...see(control) });
  changes?.observe(document, { subtree: true, childList: true, characterData: true, attributes: true });
  look();
  wake();
}

function sinceNow(control: HTMLElement): number {
  const { time, place: [x, y] = [] } = pressed;
  const { left, right, top, bottom } = control.getBoundingClientRect();
  const isBeside = (at: number | undefined, from: number, to: number) =>
    at === undefined || (at > from - FINGER && at < to + FINGER);
  const doubt = isBeside(x, left, right) && isBeside(y, top, bottom) ? DOUBT.here : DOUBT.elsewhere;
  return Math.max(performance.now(), time + doubt);
}

/**
 * Looks at the controls for a while, frame by frame: whatever has changed on the page may move them, perhaps slowly.
 */
function wake(): void {
  if (controls.size === 0) return;
  awakeUntil = performance.now() + pauseNow();
  frame ??= requestAnimationFrame(next);
}

function next(): void {
  frame = undefined;
  look();
}

function look(): void {
  const now = performance.now();
  let goesOn = now < awakeUntil;
  for (const [control, before] of controls) {
    if (!control.isConnected) {
      controls.delete(control);
      continue;
    }
    const present = see(control);
    const isMoved = present.places.every(([x, y], index) => {
      const [beforeX = x, beforeY = y] = before.places[index] ?? [];
      return Math.hypot(x - beforeX, y - beforeY) > NEAR;
    });
    const hasChanged = (isMoved && !isByLetter(control, now)) || present.about !== before.about;
    const since = hasChanged ? sinceNow(control) : before.since;
    if (hasChanged || isMoved) controls.set(control, { since, ...present });
    const isSeen = wasSeen(since, now);
    tell(control, isSeen);
    goesOn ||= !isSeen;
  }
  typed.isNews = false;
  if (controls.size === 0) return changes?.disconnect();
  // The marks that were just set are no news
  changes?.takeRecords();
  if (goesOn) frame ??= requestAnimationFrame(next);
}

/**
 * Whether a letter has moved the control. A field that grows with its words pushes away the button below it, but
 * whoever writes there knows what the button says.
 */
function isByLetter(control: HTMLElement, now: number): boolean {
  const { isNews, time, target } = typed;
  const isFresh = isNews || now - time < DRAWN;
  return isFresh && target instanceof Node && control.closest(SURROUNDINGS)?.contains(target) === true;
}

/**
 * Marks whether the control takes a press. With `aria-disabled` it keeps the focus, which `disabled` would take away.
 */
function tell(control: HTMLElement, isSeen: boolean): void {
  if (isSeen === !waiting.has(control)) return;
  if (isSeen) waiting.delete(control);
  else waiting.add(control);
  control.ariaDisabled = isSeen ? null : "true";
}

function see(control: HTMLElement): Pick<Standing, "places" | "about"> {
  const { x, y } = control.getBoundingClientRect();
  let [pageX, pageY] = [x, y];
  for (let around = control.parentElement; around; around = around.parentElement) {
    pageX += around.scrollLeft;
    pageY += around.scrollTop;
  }
  const sums = control.closest(SURROUNDINGS)?.querySelectorAll(".amount") ?? [];
  const words = [control, ...sums].map(({ textContent }) => textContent.trim());
  return {
    places: [
      [x, y],
      [pageX, pageY],
    ],
    about: [control.matches(":disabled, [aria-busy='true']"), ...words].join("\n"),
  };
}
