/** How large everything is in the desktop's window, whose start brings it. Elsewhere the browser or the phone decides. */
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly uiScale: UiScale;
  }
}

type App = Pick<Application, "deviceStorage" | "localization" | "sdk" | "shell">;

export const SCALES = { small: 75, normal: 100, large: 125, extraLarge: 150 } as const;
export type ScaleKey = keyof typeof SCALES;

const STORED = "uiscale";
const KEYS = Object.keys(SCALES) as readonly ScaleKey[];
/** What stands on the key, wherever it lies; plus shares its own with "=" on many keyboards. */
const SMALLER = new Set(["-", "_"]);
const LARGER = new Set(["+", "="]);

export class UiScale {
  readonly #app: App;
  readonly default = "normal";
  current: string = "normal";

  constructor(app: App) {
    this.#app = app;
  }

  get all(): Readonly<Record<ScaleKey, { readonly name: string; readonly scale: number }>> {
    const { e } = this.#app.localization;
    return {
      small: { name: e("uiSmallSetting"), scale: SCALES.small },
      normal: { name: e("uiNormalSetting"), scale: SCALES.normal },
      large: { name: e("uiLargeSetting"), scale: SCALES.large },
      extraLarge: { name: e("uiXLargeSetting"), scale: SCALES.extraLarge },
    };
  }

  /** Applies the stored size and follows what the application's other windows choose. */
  load(): void {
    this.current = this.#app.deviceStorage.getItem(STORED) ?? this.default;
    this.set();
    for (const change of ["create", "change"] as const)
      this.#app.sdk.syncStorage.on(change, STORED, ({ newValue }) => this.set(newValue ?? this.default));
  }

  set(value = this.current): void {
    const { zoom } = this.#app.shell.plugins;
    if (!zoom || !isScale(value)) return;
    zoom(SCALES[value] / 100);
    this.current = value;
    this.#app.deviceStorage.setItem(STORED, value);
  }

  /** Ctrl or Cmd with plus, minus or the wheel. */
  listenScalingEvents(scope: Scope): void {
    if (!this.#app.shell.plugins.zoom) return;
    scope.listen(window, "keydown", ({ ctrlKey, metaKey, key }) => {
      if (!ctrlKey && !metaKey) return;
      if (SMALLER.has(key)) this.#step(-1);
      if (LARGER.has(key)) this.#step(1);
    });
    const wheel = ({ ctrlKey, metaKey, deltaY }: WheelEvent) => {
      if (ctrlKey || metaKey) this.#step(deltaY < 0 ? 1 : -1);
    };
    scope.listen(window, "wheel", wheel, { passive: true });
  }

  #step(by: 1 | -1): void {
    const next = KEYS[KEYS.findIndex((key) => key === this.current) + by];
    if (next) this.set(next);
  }
}

function isScale(value: string): value is ScaleKey {
  return Object.hasOwn(SCALES, value);
}
