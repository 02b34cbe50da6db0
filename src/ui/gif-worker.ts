/** Makes moving pictures smaller, frame by frame. `gif-resizing.ts` starts it; it ends with its answer. */
import { applyPalette, GIFEncoder, quantize } from "gifenc";
import { decompressFrames, parseGIF, type ParsedFrame } from "gifuct-js";
import { toDataURL } from "../base/base64";
import { canDraw } from "./canvas-noise";
import type { Size } from "./picture-sizes";

/** Colours of a frame. One more place is for "nothing here". */
const COLOURS = 255;
/** What shows through more than this is not there at all: GIF knows no half. */
const VISIBLE = 127;

addEventListener("message", ({ data: { gif, size } }: MessageEvent<{ readonly gif: Blob; readonly size: Size }>) => {
  resize(gif, size).then(
    (made) => postMessage(made),
    () => postMessage(null),
  );
});

async function resize(gif: Blob, { width, height }: Size): Promise<string> {
  if (!canDraw()) return toDataURL(gif);
  const read = parseGIF(await gif.arrayBuffer());
  const whole = contextOf(read.lsd.width, read.lsd.height);
  const small = contextOf(width, height);
  small.imageSmoothingQuality = "high";
  const side = Math.min(read.lsd.width, read.lsd.height);
  const [left, top] = [(read.lsd.width - side) / 2, (read.lsd.height - side) / 2];
  const encoder = GIFEncoder();
  for (const frame of decompressFrames(read, true)) {
    const clear = drawFrame(whole, frame);
    small.clearRect(0, 0, width, height);
    small.drawImage(whole.canvas, left, top, side, side, 0, 0, width, height);
    clear();
    writeFrame(encoder, small.getImageData(0, 0, width, height), frame.delay);
  }
  encoder.finish();
  return toDataURL(new Blob([encoder.bytes()], { type: "image/gif" }));
}

/**
 * Draws a frame over the ones before: it holds only what has changed. The function that it answers leaves the picture
 * as the next frame expects it.
 */
function drawFrame(whole: OffscreenCanvasRenderingContext2D, { patch, dims, disposalType }: ParsedFrame): () => void {
  const { left, top, width, height } = dims;
  const before = disposalType === 3 ? whole.getImageData(left, top, width, height) : undefined;
  const part = contextOf(width, height);
  part.putImageData(new ImageData(new Uint8ClampedArray(patch), width, height), 0, 0);
  whole.drawImage(part.canvas, left, top);
  return () => {
    if (before) whole.putImageData(before, left, top);
    else if (disposalType === 2) whole.clearRect(left, top, width, height);
  };
}

function writeFrame(encoder: ReturnType<typeof GIFEncoder>, { data, width, height }: ImageData, delay: number): void {
  const palette = quantize(data, COLOURS);
  const places = applyPalette(data, palette);
  const transparentIndex = palette.length;
  let transparent = false;
  for (let pixel = 0; pixel < places.length; pixel++)
    if ((data[pixel * 4 + 3] ?? 0) <= VISIBLE) {
      places[pixel] = transparentIndex;
      transparent = true;
    }
  const colours = transparent ? [...palette, [0, 0, 0]] : palette;
  encoder.writeFrame(places, width, height, { palette: colours, delay, transparent, transparentIndex, dispose: 2 });
}

function contextOf(width: number, height: number): OffscreenCanvasRenderingContext2D {
  const context = new OffscreenCanvas(width, height).getContext("2d", { willReadFrequently: true });
  if (!context) throw new TypeError("No canvas");
  return context;
}
