/**
 * The frame around the part of a picture that stays. All measures are fractions of the picture, so they hold in any
 * size of it.
 */

export interface Part {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

/** Which edges a grip moves: -1 the left or upper one, 1 the right or lower one. */
export interface Grip {
  readonly x: -1 | 0 | 1;
  readonly y: -1 | 0 | 1;
}

/** Width by height, both as fractions; free without it. */
type Ratio = number | undefined;

/** The first frame: in the middle, as large as its ratio allows, made smaller by `area`. */
export function firstBox(area: number, ratio: Ratio): Part {
  const w = Math.min(1, ratio ?? 1) * area;
  const h = ratio === undefined ? area : w / ratio;
  return { x: (1 - w) / 2, y: (1 - h) / 2, w, h };
}

export function moved(box: Part, right: number, down: number): Part {
  return { ...box, x: between(0, box.x + right, 1 - box.w), y: between(0, box.y + down, 1 - box.h) };
}

/**
 * The frame after a grip was moved: never smaller than `least`, nor beyond the picture. The opposite edges stay where
 * they are.
 */
export function resized(
  box: Part,
  grip: Grip,
  { right, down }: { readonly right: number; readonly down: number },
  { ratio, least }: { readonly ratio: Ratio; readonly least: Pick<Part, "w" | "h"> },
): Part {
  const roomX = grip.x < 0 ? box.x + box.w : 1 - box.x;
  const roomY = grip.y < 0 ? box.y + box.h : 1 - box.y;
  let w = between(least.w, box.w + grip.x * right, roomX);
  let h = between(least.h, box.h + grip.y * down, roomY);
  if (ratio !== undefined) {
    // The frame follows the way on which the hand has gone further
    const isWider = Math.abs(w - box.w) >= Math.abs(h - box.h) * ratio;
    const smallest = Math.max(least.w, least.h * ratio);
    w = between(smallest, isWider ? w : h * ratio, Math.min(roomX, roomY * ratio));
    h = w / ratio;
  }
  return { x: grip.x < 0 ? roomX - w : box.x, y: grip.y < 0 ? roomY - h : box.y, w, h };
}

/** Which part of the whole picture a part of `outer` is. */
export function within(outer: Part | undefined, inner: Part): Part {
  if (!outer) return inner;
  const { x, y, w, h } = outer;
  return { x: x + inner.x * w, y: y + inner.y * h, w: inner.w * w, h: inner.h * h };
}

/** The upper limit wins where there is less room than asked for. */
function between(least: number, value: number, most: number): number {
  return Math.min(Math.max(value, least), most);
}
