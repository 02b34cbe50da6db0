/** The room that the system's bars take from the page, as style properties and for notes that place themselves. */
import type { Shell } from "../shell";

const USUAL_TOP = 25;

export class SafeArea {
  readonly #shell: Shell;
  /** Pixels under the status bar. */
  margintop = 0;
  /** The sizes that the system reported. */
  barinsets: { readonly top: number; readonly bottom: number } | undefined;

  constructor(shell: Shell) {
    this.#shell = shell;
  }

  init(): void {
    const covered = this.#shell.kind === "phone" && !this.#shell.television;
    this.#setTop(covered ? USUAL_TOP : 0);
    if (covered) this.#followPlugin();
  }

  /** Older Android web views say 0 for their own insets, so the plugin's numbers count there. */
  #followPlugin(): void {
    if (this.#shell.ios) return;
    this.#shell.plugins.statusBar?.insets?.((reported) => {
      if (typeof reported !== "object" || reported === null) return;
      const { top, bottom } = reported as { readonly top?: unknown; readonly bottom?: unknown };
      const insets = { top: pixels(top), bottom: pixels(bottom) };
      this.barinsets = insets;
      if (insets.top > 0) this.#setTop(insets.top);
      setMargin("bottom", insets.bottom);
    });
  }

  #setTop(height: number): void {
    this.margintop = height;
    setMargin("top", height);
  }
}

function pixels(value: unknown): number {
  return Number.isFinite(Number(value)) ? Number(value) : 0;
}

function setMargin(side: "top" | "bottom", height: number): void {
  document.documentElement.style.setProperty(`--app-margin-${side}-default`, `${height}px`);
}
