/** The small shapes that fly when something good happens: how each is born, moves, and fades. Times are in units of 1/600 second. */
import { randInt } from "../../base/random";

export type EffectName = "stars" | "hearts" | "fire";

/** Where in its box an effect begins or ends. */
export interface Corner {
  readonly x: "left" | "center" | "right";
  readonly y: "top" | "center" | "bottom";
}

export interface Box {
  readonly width: number;
  readonly height: number;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Look {
  /** Pixels. */
  readonly size: number;
  /** Hue in degrees, saturation and lightness in percent. */
  readonly color: readonly [hue: number, saturation: number, lightness: number];
  readonly opacity: number;
}

/** A flame in a box of 256 by 256. */
const FLAME = new Path2D(
  "M143.38 17.85a8 8 0 0 0-12.63 3.41l-22 60.41-24.16-23.41a8 8 0 0 0-11.93.89C51 87.53 40 116.08 40 144a88 88 0 0 0 176 0C216 84.55 165.21 36 143.38 17.85Z",
);
const TURN = (2 * Math.PI) / 360;

function draw(name: EffectName, { x, y }: Point, size: number, life: number): Path2D {
  const path = new Path2D();
  if (name === "fire") {
    path.addPath(FLAME, new DOMMatrix().translate(x, y).scale(size / 256));
  } else if (name === "stars") {
    // Half a turn in a life
    const turned = 180 * life;
    for (let step = 0; step < 10; step++) {
      const radius = step % 2 === 0 ? size / 2 : size / 3;
      const angle = (turned + 36 * step) * TURN;
      path.lineTo(x + radius * Math.cos(angle), y - radius * Math.sin(angle));
    }
  } else {
    const top = 0.3 * size;
    const middle = y + (size + top) / 2;
    const half = size / 2;
    path.moveTo(x, y + top);
    path.bezierCurveTo(x, y, x - half, y, x - half, y + top);
    path.bezierCurveTo(x - half, middle, x, middle, x, y + size);
    path.bezierCurveTo(x, middle, x + half, middle, x + half, y + top);
    path.bezierCurveTo(x + half, y, x, y, x, y + top);
  }
  path.closePath();
  return path;
}

export class Particle {
  readonly #name: EffectName;
  readonly #from: Point;
  readonly #bend: Point;
  readonly #to: Point;
  readonly #look: Look;
  readonly #lifetime: number;
  #age = 0;

  /** It aims at `target`, and bends away before it gets there. */
  constructor(name: EffectName, from: Point, target: Point, look: Look, lifetime: number) {
    const [x, y] = [(target.x - from.x) / 2, (target.y - from.y) / 2];
    const most = Math.round(2 * Math.max(x, y));
    this.#name = name;
    this.#from = from;
    this.#bend = target;
    this.#to = { x: x + within(most), y: y + within(most) };
    this.#look = { ...look, opacity: Math.min(Math.max(look.opacity, 0), 1) };
    this.#lifetime = lifetime;
  }

  /** False once its life is over. */
  update(step: number): boolean {
    this.#age += step;
    return this.#age <= this.#lifetime;
  }

  draw(canvas: CanvasRenderingContext2D): void {
    const life = this.#age / this.#lifetime;
    const { size, color, opacity } = this.#look;
    const [hue, saturation, lightness] = color;
    canvas.fillStyle = `hsl(${hue} ${saturation}% ${lightness * (1 - life)}% / ${opacity * (1 - life)})`;
    canvas.fill(draw(this.#name, this.#at(life), size, life));
  }

  #at(time: number): Point {
    const rest = 1 - time;
    const on = (from: number, bend: number, to: number) =>
      rest * rest * from + 2 * rest * time * bend + time * time * to;
    return { x: on(this.#from.x, this.#bend.x, this.#to.x), y: on(this.#from.y, this.#bend.y, this.#to.y) };
  }
}

/** Somewhere near a corner. */
export function placeAt({ x, y }: Corner, { width, height }: Box, scatter: number, size: number): Point {
  const along = (where: "start" | "center" | "end", length: number): number => {
    const inset = (edge: number) => edge / 2 + scatter / 2;
    if (where === "start") return inset(size) + within(scatter) / 2;
    if (where === "end") return length - inset(size) + within(scatter) / 2;
    return (length - inset(0) + within(scatter) / 2 - (inset(0) + within(scatter) / 2)) / 2;
  };
  return {
    x: along(x === "left" ? "start" : x === "right" ? "end" : "center", width),
    y: along(y === "top" ? "start" : y === "bottom" ? "end" : "center", height),
  };
}

/** A whole number from `-most` to `most`. */
function within(most: number): number {
  const far = Math.abs(Math.round(most));
  return randInt(-far, far + 1);
}
