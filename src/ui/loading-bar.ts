/** A progress bar that a click pauses and resumes: the download of a post that is saved for later. */
import type { Scope } from "../base/scope";
import "./kit/loading-bar.css";

export interface BarStyles {
  readonly barColor?: string;
  readonly lineColor?: string;
}

export interface BarState {
  readonly stopped: boolean;
  readonly value: number;
}

export interface BarWarning {
  readonly type: "warning";
  readonly text: string;
}

/** The look is the style sheet's: it reads `--percent` (0 to 100), `--barColor`, `--lineColor` and `data-loading`. */
export class LoadingBar {
  value = 0;
  stopped = false;
  /** Takes the listener for clicks away. */
  readonly clearListenStateChange: () => void;
  #changed: ((state: BarState) => void) | undefined;
  #warned: ((warning: BarWarning) => void) | undefined;

  constructor(
    readonly elem: HTMLElement,
    scope: Scope,
    styles: BarStyles = {},
  ) {
    this.setStyles(styles);
    this.clearListenStateChange = scope.listen(elem, "click", () => {
      if (this.stopped) this.setLoading();
      else this.setPaused();
      this.#changed?.({ stopped: this.stopped, value: this.value });
    });
  }

  setValue(percentage: number): void {
    if (this.stopped) this.#warn("A value was set while the bar is paused");
    if (percentage > 100) this.#warn("A value above 100 % was set");
    this.value = Math.min(percentage, 100);
    this.elem.style.setProperty("--percent", String(this.value));
  }

  setStyles({ barColor, lineColor }: BarStyles): void {
    if (barColor) this.elem.style.setProperty("--barColor", barColor);
    if (lineColor) this.elem.style.setProperty("--lineColor", lineColor);
  }

  setPaused(): void {
    this.stopped = true;
    this.elem.dataset["loading"] = "false";
  }

  setLoading(): void {
    this.stopped = false;
    this.elem.dataset["loading"] = "true";
  }

  listenStateChange(changed: (state: BarState) => void): void {
    this.#changed = changed;
  }

  listenErrors(warned: (warning: BarWarning) => void): void {
    this.#warned = warned;
  }

  #warn(text: string): void {
    this.#warned?.({ type: "warning", text });
  }
}
