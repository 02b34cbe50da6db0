/** The phone's own keyboard: how much of the page it covers, and its colours. */
import { isTablet } from "../device";
import { inputs } from "../inputs";
import type { Shell } from "../shell";
import { rifticker } from "../ticker";

export interface KeyboardHost {
  theme(): string | undefined;
  /** Tells the mini-apps how high the keyboard stands. */
  keyboardChanged(height: number): void;
}

/** Some Android keyboards report their height before they have grown to it. */
const USUAL_HEIGHT = 303;
/** Pixels from the middle of a line that somebody writes to where the next one is. */
const LINE = 24;

export class Keyboard {
  readonly #shell: Shell;
  readonly #host: KeyboardHost;
  /** Height in pixels: now, with 0 for a closed keyboard, and when it was open last. */
  height = 0;
  lastheight = 0;

  constructor(shell: Shell, host: KeyboardHost) {
    this.#shell = shell;
    this.#host = host;
  }

  init(): void {
    if (this.#shell.kind === "phone") this.#followPlugin();
    else if (isTablet()) this.#followBrowser();
  }

  /** Makes the keyboard light or dark like the theme; runs at the start and after each change of theme. */
  style(): void {
    this.#shell.plugins.keyboard?.style(this.#host.theme() === "white" ? "light" : "dark");
  }

  #followPlugin(): void {
    const { keyboard } = this.#shell.plugins;
    keyboard?.panAdjust();
    keyboard?.onShow((reported) => {
      const least = this.#shell.ios ? 0 : Math.min(USUAL_HEIGHT, innerHeight / 2);
      this.height = this.lastheight = Math.max(reported, least);
      this.#tell(this.height);
    });
    keyboard?.onHide(() => {
      this.height = 0;
      this.#tell(0);
    });
  }

  #followBrowser(): void {
    const { virtualKeyboard } = navigator as Navigator & { readonly virtualKeyboard?: VirtualKeyboard };
    if (!virtualKeyboard) return;
    virtualKeyboard.overlaysContent = true;
    let pressed: Pressed | undefined;
    addEventListener("click", ({ target, clientY }) => {
      const field = inputs.focused;
      if (target instanceof Node && field?.contains(target))
        pressed = { field, y: clientY - field.getBoundingClientRect().top };
    });
    // Who writes may be elsewhere by now, and keyboards change their height meanwhile
    addEventListener("input", () => (pressed = undefined));
    virtualKeyboard.addEventListener("geometrychange", () => {
      const { height } = virtualKeyboard.boundingRect;
      this.#tell(height);
      keepFieldInSight(height, pressed);
    });
  }

  #tell(height: number): void {
    rifticker.add(() => {
      const { style, classList } = document.documentElement;
      style.setProperty("--keyboardheight", `${height}px`);
      classList.toggle("keyboard", height > 0);
    });
    this.#host.keyboardChanged(height);
  }
}

/** The field that somebody has pressed last, and how many pixels below its upper edge. */
interface Pressed {
  readonly field: Element;
  readonly y: number;
}

/** Where the keyboard lies over the page, the browser no longer scrolls to what somebody writes. */
function keepFieldInSight(height: number, pressed: Pressed | undefined): void {
  rifticker.add(() => {
    document.documentElement.style.setProperty("--covered", `${height}px`);
    const field = inputs.focused;
    if (height === 0 || !(field instanceof HTMLElement)) return;
    const whole = field.offsetHeight;
    // Of a long text only one line has room
    const line = caretIn(field) ?? (pressed?.field === field ? pressed.y : undefined);
    const isLong = line !== undefined && whole > (innerHeight - height) / 2;
    if (isLong) field.style.scrollMarginBlock = `${LINE - line}px ${line + LINE - whole}px`;
    field.scrollIntoView({ block: "nearest" });
    field.style.scrollMarginBlock = "";
  });
}

/** How many pixels below the field's upper edge the caret stands. Of plain fields browsers don't tell it. */
function caretIn(field: HTMLElement): number | undefined {
  const selection = getSelection();
  if (!field.isContentEditable || !selection || selection.rangeCount === 0) return undefined;
  const range = selection.getRangeAt(0);
  const { startContainer, startOffset } = range;
  // In an empty line the caret has no place of its own
  const inside = startContainer.childNodes[startOffset];
  const { top, height } =
    range.getClientRects()[0] ?? (inside instanceof Element ? inside : field).getBoundingClientRect();
  return top + height / 2 - field.getBoundingClientRect().top;
}

interface VirtualKeyboard extends EventTarget {
  overlaysContent: boolean;
  readonly boundingRect: DOMRect;
}
