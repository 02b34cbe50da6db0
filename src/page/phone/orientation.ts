/** Which way the phone's screen may turn. Phones keep the orientation that they started in, except for videos. */
import { tell } from "../listeners";
import type { Orientation, Shell } from "../shell";

export class ScreenOrientationLock {
  readonly #shell: Shell;
  readonly #base: () => Orientation | undefined;
  #following = false;
  /** Called with the new type each time the screen has turned. */
  readonly clbks = new Map<string, (type: string) => void>();

  /** `base` answers nothing on tablets, which turn freely. */
  constructor(shell: Shell, base: () => Orientation | undefined) {
    this.#shell = shell;
    this.#base = base;
  }

  lock(orientation = this.#base()): void {
    if (orientation) this.#shell.plugins.orientation?.lock(orientation);
  }

  unlock(): void {
    this.#shell.plugins.orientation?.unlock();
  }

  init(): void {
    this.clbks.clear();
    if (this.#following) return;
    this.#following = true;
    this.#shell.plugins.orientation?.onChange((type) => tell(this.clbks, type));
  }

  destroy(): void {
    this.clbks.clear();
  }
}

/** How the device is held when its screen is not turned. */
export function getbaseorientation(
  { angle, type }: Pick<ScreenOrientation, "angle"> & { readonly type: string } = screen.orientation ?? UNKNOWN,
): Orientation {
  const held = type.split("-")[0];
  const turned = Math.round(angle / 90) % 2 !== 0;
  if (held === "landscape") return turned ? "portrait" : "landscape";
  return held === "portrait" && turned ? "landscape" : "portrait";
}

const UNKNOWN = { angle: 0, type: "portrait-primary" };
