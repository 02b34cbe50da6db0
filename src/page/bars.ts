/**
 * The phone's bars, as the rest of the application asks for them. Browsers and desktops have none, so `status-bar.ts`
 * is loaded on phones only. What was asked for before that is told to it then.
 */
import type { Shell } from "./shell";
import type { BarMode, StatusBar } from "./status-bar";

export class Bars {
  readonly #shell: Shell;
  readonly #theme: () => string | undefined;
  #bars: StatusBar | undefined;
  readonly #wishes: ((bars: StatusBar) => void)[] = [];

  /** `theme` answers nothing until the platform knows the person's choice. */
  constructor(shell: Shell, theme: () => string | undefined) {
    this.#shell = shell;
    this.#theme = theme;
  }

  /** Opens a layer, or changes its mode and moves it above the others of its priority. */
  push = (id: string, mode: BarMode): void => this.#tell((bars) => bars.push(id, mode));
  pop = (id: string): void => this.#tell((bars) => bars.pop(id));
  /** `push` with a mode, `pop` without. */
  set = (id: string, mode: BarMode | undefined): void => this.#tell((bars) => bars.set(id, mode));
  /** Draws the bars if that changes anything; the theme's service calls it after each change. */
  apply = (): void => this.#tell((bars) => bars.apply());
  /** Draws the bars anew after the system has changed them. */
  restore = (): void => this.#tell((bars) => bars.restore());

  /** Runs once the phone's shell is ready. */
  async initial(): Promise<void> {
    const { StatusBar: Late } = await import("./status-bar");
    this.#bars = new Late(this.#shell, this.#theme);
    for (const wish of this.#wishes.splice(0)) wish(this.#bars);
    this.#bars.initial();
  }

  #tell(wish: (bars: StatusBar) => void): void {
    if (this.#bars) wish(this.#bars);
    else if (this.#shell.kind === "phone") this.#wishes.push(wish);
  }
}
