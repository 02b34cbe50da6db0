/** What the editor has drawn of a picture: copies to try things on, and in the end the picture itself. */
import { toDataURL } from "../../base/base64";
import { readPicture } from "../../ui/picture-conversion";
import type { FilterName } from "../../ui/picture-filters";
import { covering, fits, shrunk, sizeOf, type Size } from "../../ui/picture-sizes";
import { inWorker } from "../../ui/picture-work";
import type { Part } from "./crop-box";

/** A copy of a picture to try edits on. */
export interface Copy {
  readonly bitmap: ImageBitmap;
  /** Which part of the original it shows; all of it without. */
  readonly part: Part | undefined;
  /** The size of that part in the original. */
  readonly size: Size;
}

const SMALL = { width: 80, height: 80 };

/** A copy of the picture, as large as this page can show it at once. */
export async function copyOf(original: string, part?: Part): Promise<Copy> {
  const picture = await readPicture(original);
  const pixels = pixelsOf(picture, part);
  const side = Math.min(Math.max(innerWidth, innerHeight) * Math.min(devicePixelRatio, 2), 2048);
  const size = shrunk(pixels, { width: side, height: side });
  const bitmap = await inWorker<ImageBitmap>({ picture, part: pixels, ...sizeOf(size) }, [picture]);
  return { bitmap, part, size: sizeOf(pixels) };
}

export function filtered(picture: ImageBitmap, filter: FilterName): Promise<ImageBitmap> {
  return inWorker({ picture, filter, ...sizeOf(picture) });
}

/** A copy that just covers the square in which a filter is offered. */
export function smallCopy(picture: ImageBitmap): Promise<ImageBitmap> {
  return inWorker({ picture, ...sizeOf(fits(picture, SMALL) ? picture : covering(picture, SMALL)) });
}

/** The original with its edits, in its own size, as PNG. */
export async function edited(original: string, part: Part | undefined, filter: FilterName): Promise<string> {
  const picture = await readPicture(original);
  const pixels = pixelsOf(picture, part);
  const drawing = { picture, part: pixels, ...sizeOf(pixels), filter, type: "image/png" };
  return toDataURL(await inWorker<Blob>(drawing, [picture]));
}

/** The part in whole pixels, at least one. */
function pixelsOf({ width, height }: Size, { x, y, w, h }: Part = { x: 0, y: 0, w: 1, h: 1 }) {
  const along = (side: number, start: number, length: number): [number, number] => {
    const from = Math.min(Math.round(start * side), side - 1);
    return [from, Math.max(Math.round((start + length) * side) - from, 1)];
  };
  const [left, wide] = along(width, x, w);
  const [top, high] = along(height, y, h);
  return { x: left, y: top, width: wide, height: high };
}
