/** Where an enlarged picture stands, as plain arithmetic for the viewer's fingers, wheel and keys. */
import type { Size } from "../../ui/picture-sizes";

export interface Point {
  readonly x: number;
  readonly y: number;
}

/**
 * How far the picture's middle is from the middle of its frame, in pixels, and how many times larger than fitting it
 * is.
 */
export interface Place extends Point {
  readonly z: number;
}

export const HOME: Place = { x: 0, y: 0, z: 1 };
const LARGEST = 5;

export function isScale(z: number): boolean {
  return z >= HOME.z && z <= LARGEST;
}

/**
 * Changes the scale to `z`, while one point of the picture stays where it is. `size`: the picture's when it fits into
 * its frame.
 */
export function scaled(place: Place, z: number, about: Point, size: Size): Place {
  const shift = (side: number, part: number) => (part * side * (place.z - z)) / 2;
  return { x: place.x + shift(size.width, about.x), y: place.y + shift(size.height, about.y), z };
}

/** Where a point of the page lies on something shown: -1 and 1 are its edges, 0 is its middle. */
export function partOf(box: Pick<DOMRect, "left" | "top" | "width" | "height">, { x, y }: Point): Point {
  const part = (at: number, length: number) => (length > 0 ? (2 * at) / length - 1 : 0);
  return { x: part(x - box.left, box.width), y: part(y - box.top, box.height) };
}

/** Moves the picture back so that it covers its frame; one that fits into the frame stands in the middle. */
export function within(place: Place, size: Size, frame: Size): Place {
  const held = (at: number, length: number, room: number) => {
    const most = Math.max(0, (length * place.z - room) / 2);
    return Math.min(most, Math.max(-most, at));
  };
  return {
    x: held(place.x, size.width, frame.width),
    y: held(place.y, size.height, frame.height),
    z: place.z,
  };
}
