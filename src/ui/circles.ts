/** Circles of random size, colour and place as a quiet ground: author pages without a cover, the PIN lock, collections. */
import { randInt, randNum } from "../base/random";

export interface Range {
  readonly min: number;
  readonly max: number;
}

export interface CirclesOptions {
  readonly target?: HTMLElement | null;
  readonly quantity?: number;
  /** Diameters in pixels. */
  readonly radius?: Partial<Range>;
  readonly zIndex?: Partial<Range>;
  readonly hue?: Partial<Range>;
  /** Percent. */
  readonly saturation?: Partial<Range>;
  readonly light?: Partial<Range>;
  /** From 0 to 1. */
  readonly alpha?: Partial<Range>;
  readonly fillMode?: "rand" | "fill" | "ring";
}

/** Adds circles to the target, or to the element with the id `bg-screen`. */
export function Circles(options: CirclesOptions = {}): void {
  const { target = document.querySelector<HTMLElement>("#bg-screen"), fillMode = "rand" } = options;
  const radius = { min: 1, max: options.radius ? randInt(10, 50) : randInt(100, 300), ...options.radius };
  const zIndex = { min: 0, max: 20, ...options.zIndex };
  const hue = { min: randInt(0, 180), max: randInt(180, 359), ...options.hue };
  const saturation = { min: randInt(50, 70), max: randInt(70, 100), ...options.saturation };
  const light = { min: randInt(40, 50), max: randInt(50, 60), ...options.light };
  const alpha = { min: randNum(0.1, 0.3), max: randNum(0.7, 0.9), ...options.alpha };
  const { quantity = radius.max < 20 ? randInt(15, 45) : randInt(10, 25) } = options;

  const circles = Array.from({ length: quantity }, () => {
    const size = within(radius);
    const colour = `hsla(${within(hue)}, ${within(saturation)}%, ${within(light)}%, ${randNum(alpha.min, alpha.max)})`;
    const isRing = fillMode === "ring" || (fillMode !== "fill" && Math.random() > 0.49);
    const hole = isRing ? size - randInt(0, size) : size;
    const circle = document.createElement("div");
    circle.setAttribute("circle", "circle");
    Object.assign(circle.style, {
      display: "block",
      position: "absolute",
      top: `${randInt(0, 100)}%`,
      left: `${randInt(0, 100)}%`,
      transform: "translate(-50%, -50%)",
      zIndex: String(within(zIndex)),
      boxSizing: "content-box",
      width: `${hole}px`,
      height: `${hole}px`,
      borderRadius: `${size}px`,
      ...(isRing ? { border: `${size - hole}px solid ${colour}` } : { background: colour }),
    });
    return circle;
  });
  target?.append(...circles);
}

/** Lays soft cool and warm circles over a target, in place of what it held. Dark themes get stronger ones. */
export function lightCircles(
  target: HTMLElement | null | undefined,
  { quantity = 8, scale = 0.45 }: { readonly quantity?: number; readonly scale?: number } = {},
): void {
  if (!target) return;
  const strength = ["black", "gray"].includes(document.documentElement.getAttribute("theme") ?? "") ? 1.6 : 1;
  const largest = Math.round((Math.max(target.clientWidth, target.clientHeight) || 600) * scale);
  target.replaceChildren();
  Circles({
    target,
    quantity,
    radius: { min: 6, max: largest },
    hue: { min: 175, max: 215 },
    saturation: { min: 60, max: 95 },
    light: { min: 55, max: 72 },
    alpha: { min: 0.04 * strength, max: 0.14 * strength },
  });
  Circles({
    target,
    quantity: Math.ceil(quantity / 3),
    radius: { min: 6, max: Math.round(0.7 * largest) },
    hue: { min: 30, max: 48 },
    saturation: { min: 80, max: 100 },
    light: { min: 60, max: 72 },
    alpha: { min: 0.05 * strength, max: 0.16 * strength },
  });
}

function within({ min, max }: Range): number {
  return randInt(min, max);
}
