/**
 * The phone's status bar above the page and its navigation bar below. Screens open and close layers with their wishes, in
 * any order; the bars show what the open layers make together.
 */
import { developerNote } from "./phone/developer-note";
import type { Shell } from "./shell";

interface Mode {
  readonly icons?: "light" | "dark" | "theme";
  /** A colour, or "theme" for the theme's own. */
  readonly navbar?: string;
  readonly hidden?: boolean;
}

/** What a mode leaves out comes from the layers below it. */
const modes = {
  theme: { icons: "theme", navbar: "theme", hidden: false },
  topfade: { icons: "light", navbar: "theme", hidden: false },
  gallery: { icons: "light", navbar: "#030F1B", hidden: false },
  fullscreen: { hidden: true },
  sheet: { icons: "light", navbar: "theme" },
} as const satisfies Record<string, Mode>;

export type BarMode = keyof typeof modes;

/** By the kind of a layer, which is its id up to the first colon. */
const priorities: Readonly<Record<string, number>> = {
  page: 1,
  camerapreview: 2,
  lentafullscreen: 2,
  dialog: 2,
  chat: 3,
  imagegallery: 3,
  sheet: 3,
  video: 4,
  call: 4,
  pinlock: 5,
};

const themecolors: { readonly white: string; readonly [theme: string]: string } = {
  white: "#FFF",
  black: "#121621",
  gray: "#1e1d1a",
};

interface Layer {
  readonly id: string;
  readonly priority: number;
  mode: BarMode;
  order: number;
}

type BarState =
  | { readonly hidden: true }
  | {
      readonly icons: "light" | "dark";
      readonly navbar: string;
      /** The buttons in the navigation bar have to be dark. */
      readonly navbarlight: boolean;
    };

export class StatusBar {
  readonly #shell: Shell;
  readonly #theme: () => string | undefined;
  #layers: Layer[] = [];
  #order = 0;
  #applied: string | undefined;
  #hidden = false;

  /** `theme` answers nothing until the platform knows the person's choice. */
  constructor(shell: Shell, theme: () => string | undefined) {
    this.#shell = shell;
    this.#theme = theme;
  }

  /** Opens a layer, or changes its mode and moves it above the others of its priority. */
  push(id: string, mode: BarMode): void {
    if (!(mode in modes)) return;
    this.#order++;
    const layer = this.#layers.find((open) => open.id === id);
    if (layer) Object.assign(layer, { mode, order: this.#order });
    else this.#layers.push({ id, priority: this.priority(id), mode, order: this.#order });
    this.apply();
  }

  pop(id: string): void {
    const left = this.#layers.filter((layer) => layer.id !== id);
    if (left.length === this.#layers.length) return;
    this.#layers = left;
    this.apply();
  }

  /** `push` with a mode, `pop` without. */
  set(id: string, mode: BarMode | undefined): void {
    if (mode) this.push(id, mode);
    else this.pop(id);
  }

  priority(id: string): number {
    const [kind = ""] = id.split(":");
    return priorities[kind] ?? 2;
  }

  /** The open layers, the one that decides first. */
  sorted(): readonly Readonly<Layer>[] {
    return this.#layers.toSorted((a, b) => b.priority - a.priority || b.order - a.order);
  }

  /** All modes laid over each other, with the theme's below. */
  current(): Mode {
    return Object.assign(
      {},
      modes.theme,
      ...this.sorted()
        .toReversed()
        .map((layer) => modes[layer.mode]),
    );
  }

  resolve({ hidden, icons = "theme", navbar = "theme" }: Mode): BarState {
    if (hidden) return { hidden };
    const colour = themecolors[this.#theme() ?? "white"] ?? themecolors.white;
    const white = colour === themecolors.white;
    return {
      icons: icons !== "theme" ? icons : white ? "dark" : "light",
      navbar: navbar === "theme" ? colour : navbar,
      navbarlight: navbar === "theme" && white,
    };
  }

  /** Draws the bars if that changes anything; the theme's service calls it after each change. */
  apply(force = false): void {
    const state = this.resolve(this.current());
    const key = JSON.stringify(state);
    if (key === this.#applied && !force) return;
    this.#applied = key;
    this.draw(state);
  }

  /** Draws the bars anew after the system has changed them. */
  restore(): void {
    this.apply(true);
  }

  draw(state: BarState): void {
    const { statusBar, navigationBar } = this.#shell.plugins;
    if ("hidden" in state) {
      this.#hidden = true;
      statusBar?.hide();
      navigationBar?.hide();
      return;
    }
    if (this.#hidden) {
      this.#hidden = false;
      statusBar?.show();
      navigationBar?.show();
    }
    statusBar?.overlay("#00000000");
    statusBar?.icons(state.icons);
    navigationBar?.background(state.navbar, state.navbarlight);
  }

  /** Runs once the phone's shell is ready. */
  initial(): void {
    this.restore();
    if (this.#shell.ios) return;
    // The system's dialogs and a change of apps bring hidden bars back
    this.#shell.plugins.onResume?.(() => {
      if (this.#hidden) this.restore();
    });
  }

  debug(): void {
    developerNote("Bars", this.current(), this.#applied, this.sorted());
  }
}
