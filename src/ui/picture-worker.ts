/** Draws and encodes pictures beside the page, so that nothing on it stands still meanwhile. `picture-work.ts` gives it its orders. */
import { dataURLtoFile, toDataURL } from "../base/base64";
import { CodedError, codeOf } from "../base/coded-error";
import { cleanPicture } from "../base/picture-traces";
import { canDraw, NOISE } from "./canvas-noise";
import { filterPixels, type FilterName } from "./picture-filters";
import { covering, fits, shrunk, sizeOf, type Size } from "./picture-sizes";

/** Answers a bitmap, to be shown on the page. */
export interface Painting extends Size {
  readonly picture: ImageBitmap;
  /** Which part of it is wanted, in its pixels; all of it without. */
  readonly part?: Size & { readonly x: number; readonly y: number };
  readonly filter?: FilterName;
  readonly gray?: boolean;
}

/** Answers a file. */
export interface Drawing extends Painting {
  readonly type: string;
  readonly quality?: number;
}

/** A picture as a person's device has it: a file or a data URL. */
export interface Photo {
  readonly photo: Blob | string;
  readonly box: Size;
}

/** A picture whose bytes are wanted, with nothing in them but itself. */
export interface Upload {
  readonly upload: Blob | string;
}

/** Upright, within its box, and without a word on where or by whom it was taken. */
export interface TakenPicture {
  /** As a data URL, to be kept. */
  readonly data: string;
  /** The same bytes, to be sent. */
  readonly file: Blob;
  /** The same, large enough for a row of small pictures. */
  readonly preview: string;
}

export type Order = Painting | Drawing | Photo | Upload;
/** What becomes of an order. */
export type Made = { readonly made: unknown } | { readonly code: string | number };

const PREVIEW = { width: 256, height: 256 };
const SMALLER = 0.85;
const SAME_SIZE = 0.95;

addEventListener("message", ({ data: { id, order } }: MessageEvent<{ readonly id: number; readonly order: Order }>) => {
  const answer = (made: Made, transfer: Transferable[] = []) => postMessage({ id, ...made }, { transfer });
  work(order).then(
    (made) => answer({ made }, made instanceof ImageBitmap ? [made] : []),
    (error: unknown) => answer({ code: codeOf(error, "picture") }),
  );
});

async function work(order: Order): Promise<unknown> {
  if ("upload" in order) return clean(fileOf(order.upload));
  if ("photo" in order) return take(order);
  const made = "type" in order ? await draw(order) : paint(order).transferToImageBitmap();
  // A large picture needs too much memory to wait until the browser clears up
  order.picture.close();
  return made;
}

async function clean(file: Blob): Promise<Blob> {
  const found = cleanPicture(new Uint8Array(await file.arrayBuffer()));
  if (found) return new Blob([found.bytes], { type: found.type });
  // Other formats are drawn anew: then nothing is left of the file but its pixels
  const picture = await createImageBitmap(file);
  return drawInto(picture, picture, SAME_SIZE);
}

async function take({ photo: given, box }: Photo): Promise<TakenPicture> {
  const photo = fileOf(given);
  if (!canDraw()) return takeUndrawn(photo);
  // Browsers turn it upright as they read it
  let picture = await createImageBitmap(photo);
  try {
    let file = await asItIs(photo, picture, box);
    if (!file) {
      const quality = fits(picture, box) ? SAME_SIZE : SMALLER;
      const canvas = paint({ picture, ...sizeOf(shrunk(picture, box)) }, "white");
      picture.close();
      file = await canvas.convertToBlob({ type: "image/jpeg", quality });
      // To go on from the small copy costs much less than to go through all pixels of the photograph again
      picture = canvas.transferToImageBitmap();
    }
    const preview = await drawInto(picture, covering(picture, PREVIEW), SMALLER);
    return { data: await toDataURL(file), file, preview: await toDataURL(preview) };
  } finally {
    picture.close();
  }
}

/** In its own size and way up. */
async function takeUndrawn(photo: Blob): Promise<TakenPicture> {
  const file = await clean(photo);
  const data = await toDataURL(file);
  return { data, file, preview: data };
}

/** Its own bytes, where nothing has to be drawn anew: it fits and stands upright, or it moves. */
async function asItIs(photo: Blob, picture: ImageBitmap, box: Size): Promise<Blob | undefined> {
  const found = cleanPicture(new Uint8Array(await photo.arrayBuffer()));
  const stays = found?.type === "image/gif" || (found?.orientation === 1 && fits(picture, box));
  return found && stays ? new Blob([found.bytes], { type: found.type }) : undefined;
}

function fileOf(picture: Blob | string): Blob {
  return typeof picture === "string" ? dataURLtoFile(picture, "") : picture;
}

function drawInto(picture: ImageBitmap, { width, height }: Size, quality: number): Promise<Blob> {
  return draw({ picture, width, height, type: "image/jpeg", quality });
}

async function draw({ type, quality, ...painting }: Drawing): Promise<Blob> {
  if (!canDraw()) throw new CodedError(NOISE);
  // JPEG knows no transparency and would make it black
  return paint(painting, type === "image/jpeg" ? "white" : undefined).convertToBlob({ type, quality });
}

function paint({ picture, part, filter, gray = false, ...size }: Painting, ground?: string): OffscreenCanvas {
  const [width, height] = [size.width, size.height].map((side) => Math.max(Math.trunc(side), 1)) as [number, number];
  const canvas = new OffscreenCanvas(width, height);
  // With this the picture stays away from the graphics processor, which has the page to draw
  const context = canvas.getContext("2d", { willReadFrequently: true });
  if (!context) throw new TypeError("No canvas");
  if (ground) {
    context.fillStyle = ground;
    context.fillRect(0, 0, width, height);
  }
  context.imageSmoothingQuality = "high";
  const { x, y, width: partWidth, height: partHeight } = part ?? { x: 0, y: 0, ...sizeOf(picture) };
  context.drawImage(picture, x, y, partWidth, partHeight, 0, 0, width, height);
  if (gray) context.putImageData(grayOf(context.getImageData(0, 0, width, height)), 0, 0);
  if (filter) context.putImageData(filterPixels(context.getImageData(0, 0, width, height), filter), 0, 0);
  return canvas;
}

/** Red counts three times as much as green and blue. */
function grayOf(pixels: ImageData): ImageData {
  const { data } = pixels;
  for (let index = 0; index < data.length; index += 4) {
    const gray = (3 * (data[index] ?? 0) + (data[index + 1] ?? 0) + (data[index + 2] ?? 0)) / 3;
    data[index] = data[index + 1] = data[index + 2] = gray;
  }
  return pixels;
}
